namespace Outpost;

/// <summary>Replaces the main screen with a panel, its heading and a Back button.</summary>
public sealed class PanelScreen : StageBehaviour
{
    private SceneObject? behind;

    /// <summary>The row with the Back button and the title. It doesn't scroll.</summary>
    internal Stack Heading { get; private set; } = null!;

    internal static PanelScreen Open(PanelEntry entry, SceneObject inPlaceOf)
    {
        inPlaceOf.Active = false;
        var screen = inPlaceOf.Transform.Parent!.Fill<PanelScreen>(entry.Title);
        screen.behind = inPlaceOf;
        screen.Fill<Cover>("Backdrop").Texture = Library.Backdrop;
        Stack page = screen.Column(padding: Look.Margin);
        Stack heading = screen.Heading = page.Row();
        heading.Button("Back", () => Destroy(screen.SceneObject)).Sized(180, 0);
        heading.Text(entry.Title, Look.HeadSize).Growing();
        Stack body = page.Page();
        ((Panel)body.SceneObject.Add(entry.Kind)).Build(body);
        return screen;
    }

    protected override void OnDestroyed()
    {
        if (behind != null)
            behind.Active = true;
    }
}
