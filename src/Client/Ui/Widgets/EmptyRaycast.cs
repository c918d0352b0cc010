using Engine.Ui;

/// <summary>An invisible graphic that still receives pointer input.</summary>
public class EmptyRaycast : UiGraphic
{
    protected override void BuildMesh(VertexBuffer buffer) { }
}
