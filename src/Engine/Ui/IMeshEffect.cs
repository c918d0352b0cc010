namespace Engine.Ui;

/// <summary>
/// A component that modifies the mesh of the graphic on the same object after each rebuild. When it changes, call <see cref="UiGraphic.MarkVerticesDirty"/>.
/// </summary>
public interface IMeshEffect
{
    /// <summary>Modifies the mesh in place. The buffer is shared: don't keep it after the call.</summary>
    void AdjustMesh(VertexBuffer buffer);
}
