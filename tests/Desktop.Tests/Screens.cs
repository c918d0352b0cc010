using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Desktop.Tests;

/// <summary>Helpers that operate the UI as a player would.</summary>
internal static class Screens
{
    /// <summary>Clicks the label that shows this text.</summary>
    public static void Click(this HeadlessHost host, string text)
    {
        Label label = SceneObject.FindAll<Label>().Single(label => label.Text == text);
        Vector3[] corners = Corners(label);
        Vector3 middle = (corners[0] + corners[2]) / 2;
        host.MoveMouse(new(middle.X, middle.Y));
        host.PressMouse();
        host.Step();
        host.ReleaseMouse();
        host.Step();
    }

    /// <summary>Returns a graphic's corners, which are in screen pixels on an overlay canvas.</summary>
    public static Vector3[] Corners(UiGraphic graphic)
    {
        var four = new Vector3[4];
        graphic.Rectangle.GetCorners(four);
        return four;
    }
}
