using Engine.Ui;

/// <summary>Takes the pointer and shows nothing.</summary>
public class EmptyRaycast : UiGraphic
{
    protected override void BuildMesh(VertexBuffer buffer) { }
}
