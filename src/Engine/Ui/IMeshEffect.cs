namespace Engine.Ui;

/// <summary>A component beside a graphic that changes its mesh after each build.</summary>
public interface IMeshEffect
{
    /// <summary>Changes what was built.</summary>
    void AdjustMesh(VertexBuffer buffer);
}
