/*
 * Builds a canvas fitted to a 1080 by 1920 reference size and puts a single large label below it
 * as the title.
 */
using Engine.Scene;
using Engine.Ui;

namespace Desktop;

/// <summary>What the player sees first.</summary>
internal static class FirstScene
{
    public static void Open()
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        canvas.SceneObject.Add<CanvasFitter>().Reference = new(1080, 1920);
        var title = new SceneObject("Title", canvas.Transform).Add<Label>();
        title.FontSize = 96;
        title.Text = "Quon";
    }
}
