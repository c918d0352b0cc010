using System.Numerics;
using CustomScrollR;
using Engine.Scene;
using Engine.Ui;

namespace ClientKit.Tests.MailScenes;

/// <summary>Controls without a look, for the scenes of the tests.</summary>
internal static class TestControls
{
    /// <summary>Creates the objects of a path that are missing, each with a rectangle.</summary>
    public static SceneObject At(this SceneObject parent, string path)
    {
        foreach (string name in path.Split('/'))
        {
            if (parent.Transform.Find(name) is null)
                new SceneObject(name, parent.Transform).Add<UiRectangle>();
            parent = parent.Transform.Find(name)!.SceneObject;
        }

        return parent;
    }

    public static SceneObject Hidden(this SceneObject parent, string path)
    {
        SceneObject hidden = parent.At(path);
        hidden.Active = false;
        return hidden;
    }

    public static TextField Input(this SceneObject parent, string path)
    {
        var field = parent.At(path).Add<TextField>();
        field.Placeholder = field.SceneObject.At("Placeholder").Add<Label>();
        return field;
    }

    public static void Click(this Button button) => ((IPointerClick)button).PointerClicked(new());

    public static T RecyclingList<T>(SceneObject parent, SceneObject template, Vector2 viewSize) where T : HVLayout
    {
        SceneObject view = parent.At(typeof(T).Name);
        view.Get<UiRectangle>()!.Pivot = Vector2.UnitY;
        view.Get<UiRectangle>()!.SizeDifference = viewSize;
        T layout = view.At("Content").Add<T>();
        layout.mScrollVerticalStyle = true;
        layout.ItemTemplate = template;
        layout._scroll = view.Add<ScrollView>();
        layout._scroll.Content = layout.SceneObject.Get<UiRectangle>();
        return layout;
    }
}
