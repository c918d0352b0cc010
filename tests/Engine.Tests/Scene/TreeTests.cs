using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class TreeTests
{
    [Fact]
    public void SetParent_keeps_the_world_pose_and_rejects_cycles()
    {
        using var host = new HeadlessHost();
        var parent = new SceneObject("parent").Transform;
        var child = new SceneObject("child", parent).Transform;
        parent.LocalScale = new(-2, -2, -2);
        child.LocalPosition = new(1, 0, 0);
        Assert.Equal((-2f, -2f), (child.Position.X, child.WorldScale.X));
        child.SetParent(null, keepWorld: true);
        Assert.Equal((-2f, -2f), (child.Position.X, child.LocalScale.X));
        Assert.Throws<ArgumentException>(() => parent.SetParent(parent, keepWorld: false));
    }

    [Fact]
    public void A_move_sets_Changed_on_all_descendants()
    {
        using var host = new HeadlessHost();
        var top = new SceneObject("top").Transform;
        var middle = new SceneObject("middle", top).Transform;
        var low = new SceneObject("low", middle).Transform;
        top.LocalPosition = Vector3.One;
        low.Changed = middle.Changed = false;
        top.LocalPosition = Vector3.Zero;
        Assert.True(low.Changed && middle.Changed);
        low.Changed = false;
        Assert.Equal(Vector3.Zero, low.Position);
        middle.LocalPosition = Vector3.UnitX;
        Assert.True(low.Changed);
        Assert.Equal(Vector3.UnitX, low.Position);
    }

    [Theory]
    [InlineData("", "top")]
    [InlineData("a", "a")]
    [InlineData("a/b", "b")]
    [InlineData("a/c", null)]
    [InlineData("b", null)]
    public void Find_follows_a_path_of_child_names(string path, string? found)
    {
        using var host = new HeadlessHost();
        var top = new SceneObject("top").Transform;
        var a = new SceneObject("a", top) { Active = false };
        new SceneObject("b", a.Transform);
        Assert.Equal(found, top.Find(path)?.Name);
    }

    [Fact]
    public void Call_reaches_inactive_components_and_chooses_the_overload()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o") { Active = false };
        var child = new SceneObject("child", o.Transform) { Active = false };
        var first = o.Add<Called>();
        var second = child.Add<Called>();
        object[] argument = [1, 2];
        Assert.Equal(2, o.Call("SetArg", argument, below: true));
        Assert.Same(argument, first.Got);
        Assert.Same(argument, second.Got);
        Assert.Equal("", first.Taken());

        o.Call("Take", 1);
        Assert.Equal(DayOfWeek.Monday, first.Got);
        o.Call("Take", "text");
        Assert.Equal("text", first.Got);
        o.Call("Take", 1.5f);
        Assert.Null(first.Got);
        Assert.Equal(0, o.Call("Unknown") + o.Call("End") + o.Call("Remove"));
        Assert.Equal(1, o.Call("Fails"));
        Assert.Equal("FormatException: wrong", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Add_refuses_a_second_transform_and_abstract_classes()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o");
        Assert.Null(o.Add<Transform>());
        Assert.Null(o.Add(typeof(StageBehaviour)));
        Assert.Equal(2, host.Entries.Count);
    }

    private sealed class Called : Recorder
    {
        public object? Got;

        private void SetArg(object[] values) => Got = values;
        private void Take(DayOfWeek value) => Got = value;
        private void Take(string value) => Got = value;
        private void Take() => Got = null;
        private void Fails() => throw new FormatException("wrong");
    }
}
