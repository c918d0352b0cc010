using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

namespace Client.Tests.Foundation;

public sealed class ObjectCommonTests
{
    [Fact]
    public void Children_are_found_by_path()
    {
        using var host = new HeadlessHost();
        SceneObject root = Tree("root", "a", "a/b", "a/b/root");
        SceneObject b = root.Transform.Find("a/b")!.SceneObject;
        Assert.Same(b, ObjectCommon.GetChild(root, "a/b"));
        Assert.Same(root, ObjectCommon.GetChild(root, ""));
        Assert.Same(root, ObjectCommon.GetChild(root, "root", includeSelf: true));
        Assert.Null(ObjectCommon.GetTransChild(root.Transform, ""));
        Assert.Null(ObjectCommon.GetDirectChild(root, "b"));
        Assert.Same(root, ObjectCommon.GetParentSceneObject(b, "root"));
        Assert.Equal(("root/a/b", "tran is null"), (ObjectCommon.GetTransFullName(b.Transform), ObjectCommon.GetTransFullName(null)));

        Assert.Null(ObjectCommon.GetChildToggle(root, "a"));
        Toggle toggle = ObjectCommon.AddChildComponent<Toggle>(root, "a")!;
        Assert.Same(toggle, ObjectCommon.GetChildToggle(root, "a"));
        Assert.Same(toggle, ObjectCommon.GetChildComponentAddIfNotExist<Toggle>(root, "a"));
        Assert.Null(ObjectCommon.AddChildComponent<Toggle>(root, ""));
        Assert.Same(root, ObjectCommon.GetChildComponentAddIfNotExist<Toggle>(root, "")!.SceneObject);
        Assert.Equal([toggle], ObjectCommon.GetComponents<Toggle>(root.Transform, "a")!);

        EngineObject.Destroy(root);
        Assert.Null(ObjectCommon.GetChildToggle(root, "a"));
        Assert.Equal("tran is null", ObjectCommon.GetTransFullName(root.Transform));
    }

    [Fact]
    public void FindActive_skips_inactive_siblings_of_the_same_name()
    {
        using var host = new HeadlessHost();
        SceneObject root = Tree("root", "a", "a/b");
        SceneObject second = Tree("a", "b");
        second.Transform.SetParent(root.Transform, false);
        root.Transform.Child(0).SceneObject.Active = false;
        Assert.Same(second.Transform.Child(0).SceneObject, ObjectCommon.FindActive(root, "a/b"));
        second.Active = false;
        Assert.Null(ObjectCommon.FindActive(root, "a/b"));
    }

    [Fact]
    public void Children_are_activated_by_name_and_layers_are_set_recursively()
    {
        using var host = new HeadlessHost();
        SceneObject root = Tree("root", "a", "b", "c", "b/d");
        ObjectCommon.SetChildActive(root, "b", true);
        Assert.Equal([false, true, false], Children(root).Select(child => child.Active));
        ObjectCommon.SetChildActive(root, "b", false);
        Assert.Equal([true, false, true], Children(root).Select(child => child.Active));

        Assert.True(ObjectCommon.SetObjAllChildLayer(root, LayerUtils.UILayer));
        Assert.False(ObjectCommon.SetObjAllChildLayer(null, 1));
        Assert.Equal("UI", Layers.Name(root.Transform.Find("b/d")!.SceneObject.Layer));
        Assert.Equal("Occluder", Layers.Name(LayerUtils.OccluderLayer));
    }

    [Fact]
    public void Copies_are_active_and_of_scale_one()
    {
        using var host = new HeadlessHost();
        SceneObject parent = Tree("parent", "template");
        SceneObject template = parent.Transform.Child(0).SceneObject;
        template.Active = false;
        template.Transform.LocalPosition = new(1, 2, 3);
        template.Transform.LocalScale = new(5);
        parent.Transform.Position = new(10, 0, 0);
        SceneObject copy = ObjectCommon.Instantiate(template, parent)!;
        Assert.Equal((true, new Vector3(1, 2, 3), Vector3.One), (copy.Active, copy.Transform.LocalPosition, copy.Transform.LocalScale));
        Assert.Same(parent, ObjectCommon.Instantiate(template.Transform, parent)!.Parent!.SceneObject);
        Assert.True(ObjectCommon.InScene(copy));

        ObjectCommon.DestoryChildren(parent);
        Assert.True(parent.Transform.ChildCount == 0 && copy == null && template == null);
    }

    [Fact]
    public void Renderers_with_material_are_collected()
    {
        using var host = new HeadlessHost();
        SceneObject root = Tree("root", "a");
        root.Transform.Child(0).SceneObject.Add<DrawnMesh>();
        List<Renderer>? found = null;
        ObjectCommon.GetRenderComponent(null, ref found);
        Assert.Null(found);
        ObjectCommon.GetRenderComponent(root, ref found);
        Assert.Empty(found);
    }

    [Theory]
    [InlineData(1023, "1023B")]
    [InlineData(1024, "1.00KB")]
    [InlineData(1600, "1.56KB")]
    [InlineData(1048576, "1.00MB")]
    [InlineData(1_099_511_627_775, "1,024.00GB")]
    [InlineData(1_099_511_627_776, "1.00TB")]
    public void Byte_counts_are_formatted(long sum, string text) => Assert.Equal(text, ClientCommon.BytesFormatString(sum));

    [Theory]
    [InlineData(EAttachMode.Spawn, 1 + 10, true, false)]
    [InlineData(EAttachMode.Follow, 2 + 10, false, false)]
    [InlineData(EAttachMode.UseBonePos, 2 + 10, false, false)]
    [InlineData(EAttachMode.UseBone, 0, false, true)]
    [InlineData(EAttachMode.None, 0, false, false)]
    public void Each_attach_mode_places_a_transform_on_the_model(EAttachMode mode, float x, bool turned, bool attached)
    {
        using var host = new HeadlessHost();
        var model = new Model();
        Transform thing = new SceneObject("thing").Transform;
        Quaternion turn = Rotations.FromEuler(new(0, 90, 0));
        ClientCommon.Attach(model, thing, mode, EStickBone.Chest, new(10, 0, 0), turn);
        Assert.Equal((x, turned, attached), (thing.Position.X, thing.Rotation == turn, model.Attached));
        ClientCommon.Attach(null, thing, mode, EStickBone.Chest, default, turn);
        ClientCommon.Attach(model, null, mode, EStickBone.Chest, default, turn);
    }

    [Fact]
    public void Initialising_a_tab_notifies_even_without_a_change()
    {
        using var host = new HeadlessHost();
        var group = new SceneObject("group").Add<ExTabGroup>();
        var calls = new List<string>();
        group.onTabGroupClick = index => calls.Add("group " + index);
        ExTab[] tabs = [.. Enumerable.Range(0, 2).Select(i =>
        {
            var tab = new SceneObject("tab").Add<ExTab>();
            tab.group = group;
            tab.onValueChanged.Add(on => calls.Add($"{i} {on}"));
            return tab;
        })];

        ObjectCommon.InitTabIsOn(tabs[0], true);
        ObjectCommon.InitTabIsOn(tabs[0], true);
        Assert.Equal(["group 0", "0 True", "group 0", "0 True"], calls);
        calls.Clear();
        // Initialising a tab to off doesn't affect the others.
        ObjectCommon.InitTabIsOn(tabs[1], false);
        Assert.Equal(["1 False"], calls);
        Assert.True(tabs[0].isOn);
    }

    [Fact]
    public void Initialising_a_toggle_notifies_even_without_a_change()
    {
        using var host = new HeadlessHost();
        var toggle = new SceneObject("toggle").Add<Toggle>();
        ObjectCommon.InitToggleIsOn(toggle, true);
        Assert.True(toggle.IsOn);
        var changes = new List<bool>();
        toggle.Changed.Add(changes.Add);
        ObjectCommon.InitToggleIsOn(toggle.SceneObject, true);
        Assert.Equal([true], changes);
        ObjectCommon.InitToggleIsOn((SceneObject?)null, true);
    }

    private static SceneObject Tree(string name, params string[] paths)
    {
        var root = new SceneObject(name);
        foreach (string path in paths)
        {
            int end = path.LastIndexOf('/');
            _ = new SceneObject(path[(end + 1)..], root.Transform.Find(path[..Math.Max(0, end)]));
        }

        return root;
    }

    private static IEnumerable<SceneObject> Children(SceneObject parent) =>
        Enumerable.Range(0, parent.Transform.ChildCount).Select(i => parent.Transform.Child(i).SceneObject);

    private sealed class Model : IModelCommonBase
    {
        private readonly Transform root = new SceneObject("root").Transform;
        private readonly Transform chest = new SceneObject("chest").Transform;

        public Model()
        {
            root.Position = new(1, 0, 0);
            chest.Position = new(2, 0, 0);
        }

        public bool Attached { get; private set; }

        public Transform GetTran() => root;

        public Transform GetBoneByIndex(int index, bool canEmpty) => index == (int)EStickBone.Chest ? chest : root;

        public int AttachingSth(Transform? trans, int attachedPointIndex, Vector3 offSet)
        {
            Attached = attachedPointIndex == (int)EStickBone.Chest;
            return 1;
        }

        public CharacterAnimator? GetAnimator() => null;

        public void UnAttachSth(Transform? attachTran) { }
    }
}
