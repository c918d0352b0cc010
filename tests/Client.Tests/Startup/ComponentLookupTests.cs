using Engine.Hosting;
using Engine.Scene;

namespace Client.Tests.Startup;

public sealed class ComponentLookupTests
{
    [Fact]
    public void A_component_is_found_by_the_end_of_its_name()
    {
        using var host = new HeadlessHost();
        var parent = new SceneObject("Parent");
        var child = new SceneObject("Child", parent.Transform);
        Wanted wanted = child.Add<Wanted>();
        Assert.Same(wanted, ComponentTypeResover.GetComponentTypesByName(wanted, "LookupTests+Wanted"));
        Assert.Same(wanted, ComponentTypeResover.GetComponentTypesInChildrenByName(parent.Transform, "Wanted"));
        Assert.Same(parent.Transform, ComponentTypeResover.GetComponentTypesByName(parent, "Transform"));
        Assert.Empty(host.Entries);

        Assert.Null(ComponentTypeResover.GetComponentTypesByName(parent, "Wanted"));
        Assert.Null(ComponentTypeResover.GetComponentTypesInChildrenByName(parent.Transform, "Nothing"));
        Assert.Equal(["GetComponentTypesByName，component isNull Parent,typeName:Wanted",
            "GetComponentTypesInChildrenByName，component isNull Parent,typeName:Nothing"],
            host.Entries.Select(entry => entry.Text));
        // The engine's types come before those of others.
        Assert.Equal(typeof(Component).Assembly, AssemblyUtils.GetSubClasses(typeof(Component))[0].Assembly);
    }

    public sealed class Wanted : StageBehaviour;
}
