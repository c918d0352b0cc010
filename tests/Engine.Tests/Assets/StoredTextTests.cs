using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Physics;
using Engine.Scene;

namespace Engine.Tests.Assets;

public sealed class StoredTextTests
{
    [Fact]
    public void A_data_object_has_values_of_every_stored_type()
    {
        using var host = new HeadlessHost();
        Everything e = StoredText.Read<Everything>($$"""
            { "type": "{{typeof(Everything).FullName}}", "fields": {
              "Fraction": 0.5, "Kind": "Round", "Place": [1, 2, 3], "Tint": [255, 0, 128, 64], "Shows": ["UI", "Default"],
              "Matrix": [1,0,0,5, 0,1,0,6, 0,0,1,7, 0,0,0,1], "Curve": [[0, 1], [1, 2, 0, "Infinity"]], "Gradient": [[0, [1, 0, 0, 1]]],
              "Numbers": [1, 2], "Words": ["a", null], "Part": { "Label": "x" }, "Parts": [{ "Weight": 9 }], "Maybe": 2, "Price": "3.05", "hidden": "set" } }
            """)!;
        Assert.Equal((7, 0.5f, "", Kind.Round, "set"), (e.Whole, e.Fraction, e.Text, e.Kind, e.Hidden));
        Assert.Equal(new Vector3(1, 2, 3), e.Place);
        Assert.Equal(new Color32(255, 0, 128, 64), e.Tint);
        Assert.Equal(0b11, e.Shows.Bits);
        Assert.Equal(new Vector3(5, 6, 7), e.Matrix.Position);
        Assert.Equal((2, float.PositiveInfinity), (e.Curve.Count, e.Curve[1].Out));
        Assert.Equal(new Color(1, 0, 0, 1), Assert.Single(e.Gradient.Keys).Color);
        Assert.Equal([1, 2], e.Numbers);
        Assert.Equal(["a", ""], e.Words);
        Assert.Equal((3, "x", Vector2.One), (e.Part.Weight, e.Part.Label, e.Part.Size));
        Assert.Equal((9, ""), (e.Parts[0].Weight, e.Parts[0].Label));
        Assert.Equal((2, 305), (e.Maybe, e.Price.Cents));
        Assert.Equal("7  3", e.Summary);
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Each_invalid_value_logs_one_error_and_the_rest_is_read()
    {
        using var host = new HeadlessHost();
        Everything read = StoredText.Read<Everything>($$"""
            { "type": "{{typeof(Everything).FullName}}", "Text": "outside",
              "fields": { "Place": [1, 2], "Unknown": 1, "Whole": 1.5, "Kind": "Square", "Other": "#nobody", "Fraction": 2 } }
            """)!;
        Assert.Equal((default, 7, Kind.None, 2f), (read.Place, read.Whole, read.Kind, read.Fraction));
        Assert.Equal(6, host.Entries.Count);
        Assert.All(host.Entries, static entry => Assert.Empty(entry.StackTrace));
        Assert.Null(StoredText.Read<Everything>("{ \"type\": "));
        Assert.Null(StoredText.Read<SceneObject>("[]"));
        Assert.Equal(8, host.Entries.Count);
        SceneObject tree = StoredText.Read<SceneObject>("""
            { "name": "a", "layer": "Nowhere", "components": [{ "id": "x" }, 3, { "type": "Transform" }], "children": [1, { "name": "b" }] }
            """)!;
        Assert.Equal("b", tree.Transform.Child(0).Name);
        Assert.Equal(13, host.Entries.Count);
    }

    [Fact]
    public void References_can_name_bundled_and_built_in_assets()
    {
        using var host = new HeadlessHost();
        Bundle bundle = Bundle.Open(Content.Write(Folders.Temporary, "a.bundle", ("Assets/a.txt", "a")))!;
        Everything data = StoredText.Read<Everything>($$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "File": "@a.txt" } }""")!;
        Assert.Same(bundle.Load<TextAsset>("a.txt"), data.File);
        SceneObject shape = StoredText.Read<SceneObject>("""{ "components": [{ "type": "Shape3D", "fields": { "Mesh": "!Cube" } }] }""")!;
        Assert.Same(BuiltIn.Load<Mesh>("Cube"), shape.Get<Shape3D>()!.Mesh);
        Assert.Empty(host.Entries);
        StoredText.Read<Everything>($$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "Other": "@a.txt" } }""");
        Assert.Contains("it is a TextAsset, not a ", Assert.Single(host.Entries).Text);
    }

    [Theory]
    [InlineData("Sumary", "has no field \"Sumary\"")]
    [InlineData("Hidden", "Everything.Hidden isn't stored: make it a public field or mark it [Stored]")]
    public void A_member_that_can_not_be_set_is_reported_with_the_reason(string member, string reason)
    {
        using var host = new HeadlessHost();
        StoredText.Read<Everything>($$"""{ "type": "{{typeof(Everything).FullName}}", "fields": { "{{member}}": "a" } }""");
        Assert.Contains(reason, Assert.Single(host.Entries).Text);
    }

    [Theory]
    [InlineData("""{ "id": "a", "children": [{ "id": "a" }] }""", "\"a\"")]
    [InlineData("""{ "id": "a", "components": [{ "type": "Engine.Tests.Assets.Panel", "id": "a" }] }""", "\"a\"")]
    [InlineData("""{ "id": "a", "components": [{ "type": "Engine.Tests.Assets.Panel", "fields": { "Opened": [{ "target": "#a", "method": "Shwo" }] } }] }""", "\"Shwo\"")]
    [InlineData("""{ "components": [{ "type": "Engine.Tests.Assets.Panel", "id": "a", "fields": { "Opened": [{ "target": "#a", "method": "Shwo" }] } }] }""", "\"Shwo\"")]
    public void An_ambiguous_id_or_a_signal_without_its_method_is_reported_when_the_file_loads(string tree, string part)
    {
        using var host = new HeadlessHost();
        Assert.NotNull(StoredText.Read<SceneObject>(tree));
        Assert.Contains(part, Assert.Single(host.Entries).Text);
    }

    private const string Tree = """
        { "name": "Panel", "id": "panel", "layer": "UI", "tag": "Head", "position": [1, 0, 0], "rotation": [0, 90, 0], "scale": [2, 2, 2],
          "components": [ { "type": "Engine.Tests.Assets.Panel", "id": "tab",
                            "fields": { "Group": "#lower", "Next": "#lower", "Place": "#panel", "Opened": [{ "target": "#lower", "method": "Show" }] } },
            { "type": "Gone.Class", "id": "gone", "fields": { "A": 1 } } ],
          "children": [ { "name": "Lower", "id": "lower", "active": false,
                          "components": [ { "type": "Engine.Tests.Assets.Panel", "enabled": false, "fields": { "Next": "#tab" } } ] } ] }
        """;

    [Fact]
    public void A_template_is_fully_loaded_but_inactive_until_cloned()
    {
        using var host = new HeadlessHost();
        SceneObject template = StoredText.Read<SceneObject>(Tree)!;
        Assert.Contains("Gone.Class", Assert.Single(host.Entries).Text);
        host.Step();
        Assert.Equal("", template.Get<Panel>()!.Seen);
        Assert.True(template.IsTemplate);

        SceneObject clone = EngineObject.Clone(template);
        Panel panel = clone.Get<Panel>()!, lower = clone.GetBelow<Panel>(inactive: true)!.Next;
        Assert.Equal("created 0 Lower;", panel.Seen);
        Assert.Equal((1, "Head"), (clone.Layer, clone.Tag));
        Assert.True((clone.Transform.Forward - Vector3.UnitX).Length() < 0.001f);
        Assert.Same(clone.Transform, panel.Place);
        Assert.Same(panel, lower.Next);
        Assert.False(lower.Enabled || lower.SceneObject.Active);
        panel.Opened.Invoke();
        Assert.Equal("shown;", lower.Seen);

        Assert.Single(host.Entries);
    }

    [Fact]
    public void A_scene_with_invalid_parts_still_loads()
    {
        using var host = new HeadlessHost();
        Bundle.Open(Content.Write(Folders.Temporary, "a.bundle", ("a.scene", """
            [ { "id": null, "components": [ { "type": null }, { "type": "Engine.Tests.Assets.Panel", "enabled": 5,
              "fields": { "Opened": [{ "target": "#x" }] } } ] },
              5, { "name": "whole", "children": {} } ]
            """)));
        Loading<string> loading = Scenes.Load("a");
        host.WaitUntil(() => loading.IsDone);
        Assert.Equal("", loading.Error);
        Assert.NotNull(SceneObject.Find("whole"));
        Assert.Equal("created 0 ;", SceneObject.FindFirst<Panel>()!.Seen.Replace("started;", ""));
        Assert.Equal(6, host.Entries.Count);
    }

    [Theory]
    [InlineData("start", "Road")]
    [InlineData("forest/start", "Tree")]
    [InlineData("Scene/Desert/start.scene", "Dune")]
    public void A_scene_is_found_by_the_end_of_its_path(string name, string content)
    {
        using var host = new HeadlessHost();
        foreach (var (folder, found) in new[] { ("desert/", "Dune"), ("", "Road"), ("forest/", "Tree") })
            Bundle.Open(Content.Write(Folders.Temporary, found + ".bundle", ($"Assets/Scene/{folder}start.scene", $$"""[{ "name": "{{found}}" }]""")));
        Loading<string> loading = Scenes.Load(name);
        host.WaitUntil(() => loading.IsDone);
        Assert.Equal("start", loading.Result);
        Assert.NotNull(SceneObject.Find(content));
    }

    [Fact]
    public void Loading_a_scene_destroys_the_objects_that_are_not_kept()
    {
        using var host = new HeadlessHost();
        Bundle.Open(Content.Write(Folders.Temporary, "a.bundle", ("Assets/Scenes/Lobby.scene",
            $"[{Tree.Replace("Gone.Class", typeof(Panel).FullName)}, {{ \"name\": \"Second\" }}]".Replace("\"A\": 1", ""))));
        var old = new SceneObject("old");
        var kept = new SceneObject("kept");
        kept.KeepAcrossScenes();
        var changes = new List<string>();
        Scenes.Changed += changes.Add;
        Assert.Equal("Start", Scenes.Current);
        Assert.Contains("None", Scenes.Load("None").Error);

        Loading<string> loading = null!;
        MainThread.Post(() =>
        {
            loading = Scenes.Load("Assets/Scenes/Lobby");
            SpinWait.SpinUntil(() => loading.Progress >= 0.5f, 5000);
        });
        host.Step();
        Assert.True(old != null);
        host.WaitUntil(() => loading.IsDone);
        Assert.Equal(("Lobby", "Lobby"), (loading.Result, Scenes.Current));
        Assert.Equal(["Lobby"], changes);
        Assert.True(old == null && kept != null);
        Assert.Equal("Lobby", SceneObject.Find("Second")!.SceneName);
        Assert.Equal("created 0 Lower;started;", SceneObject.Find("Panel")!.Get<Panel>()!.Seen);
        Assert.Empty(host.Entries);
    }
}
