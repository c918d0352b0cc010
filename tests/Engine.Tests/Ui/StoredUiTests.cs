using Engine.Assets;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class StoredUiTests
{
    [Fact]
    public void A_stored_panel_is_cloned_with_its_sizes_and_references()
    {
        using var ui = new UiScene();
        var panel = StoredText.Read<SceneObject>("""
            { "name": "Panel", "position": [50, 60, 7], "components": [
                { "type": "UiRectangle", "fields": { "AnchorMin": [0, 0], "AnchorMax": [1, 1], "SizeDifference": [-100, 0] } } ],
              "children": [
                { "name": "Switch", "components": [
                    { "type": "Toggle", "id": "toggle",
                      "fields": { "IsOn": true, "Mark": "#text", "Set": "#set", "Changed": [{ "target": "#text", "method": "SetNativeSize" }] } } ] },
                { "name": "Text", "components": [
                    { "type": "Label", "id": "text",
                      "fields": { "Text": "中文", "FontSize": 20, "Anchor": "MiddleCenter", "Markup": false, "Color": [1, 0, 0, 1], "TakesPointer": false } },
                    { "type": "UiRectangle", "fields": { "AnchorMin": [0.5, 0], "AnchorMax": [0.5, 1], "SizeDifference": [80, -10] } } ] },
                { "name": "Set", "components": [{ "type": "ToggleSet", "id": "set", "fields": { "AllowNone": true } }] } ] }
            """)!;
        Assert.True(panel.IsTemplate);
        var copy = EngineObject.Clone(panel, ui.Canvas.Transform);
        var label = copy.GetBelow<Label>()!;
        var toggle = copy.GetBelow<Toggle>()!;
        Assert.Equal((new Rect(-150, -150, 300, 300), new Vector3(0, 0, 7)), (copy.Get<UiRectangle>()!.Rect, copy.Transform.LocalPosition));
        Assert.Equal(new Rect(-40, -145, 80, 290), label.Rectangle.Rect);
        Assert.Equal(("中文", 20, TextAnchor.MiddleCenter, false, new Color(1, 0, 0), false),
            (label.Text, label.FontSize, label.Anchor, label.Markup, label.Color, label.TakesPointer));
        Assert.Same(label, toggle.Mark);
        Assert.Same(copy.GetBelow<ToggleSet>(), toggle.Set);
        toggle.IsOn = false;
        ui.Host.Step();
        Assert.Equal((0, 2), (label.DrawnAlpha, label.Generator.Characters.Count));
        Assert.Empty(ui.Host.Entries);
    }
}
