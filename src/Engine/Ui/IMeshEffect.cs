namespace Engine.Ui;

/// <summary>A component that modifies the mesh of the graphic on the same object after each rebuild.</summary>
public interface IMeshEffect
{
    /// <summary>Modifies the mesh in place. The buffer is shared: don't keep it after the call.</summary>
    void AdjustMesh(VertexBuffer buffer);
}
