namespace Outpost;

/// <summary>Keeps the end of a growing list in view. While the player has scrolled up to read, the list stands still instead.</summary>
public sealed class EndFollower : StageBehaviour
{
    private const float Tolerance = 4;

    private ScrollView view = null!;

    /// <summary>Whether the player sees the end, so that lines at the top can be dropped unnoticed.</summary>
    public bool IsAtEnd => view.Content!.AnchoredPosition.Y - view.Content.Pivot.Y * view.Content.Rect.Height > -Tolerance;

    /// <summary>Scrolls to the end, for what the player has added.</summary>
    public void GoToEnd()
    {
        view.Position = Vector2.Zero;
        KeepInPlace(edge: 0);
    }

    protected override void OnCreated() => view = SceneObject.Get<ScrollView>()!;

    protected override void OnLateFrame() => KeepInPlace(IsAtEnd ? 0 : 1);

    /// <summary>Makes the content grow away from its bottom edge (0) or its top edge (1).</summary>
    private void KeepInPlace(float edge)
    {
        UiRectangle content = view.Content!;
        float change = edge - content.Pivot.Y;
        if (change == 0)
            return;
        content.AnchoredPosition += new Vector2(0, change * content.Rect.Height);
        content.Pivot = content.Pivot with { Y = edge };
    }
}
