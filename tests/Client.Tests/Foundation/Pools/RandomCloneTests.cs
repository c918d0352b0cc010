using System.Collections;
using System.Reflection;
using Engine.Animation;
using Engine.Audio;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Particles;
using Engine.Physics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using QUON.NewPool;
using QUON.Resource;

namespace Client.Tests.Foundation.Pools;

/// <summary>Owners change whatever they can reach on their clones; the next owner's clone must equal a new one.</summary>
public sealed class RandomCloneTests
{
    private const int Rounds = 150, MaxChanges = 12;

    private static readonly Dictionary<Type, PropertyInfo[]> settable = [];

    private HeadlessHost host = null!;
    private Random random = null!;
    private SceneObject template = null!;
    private int strangeCalls;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void What_comes_out_of_a_pool_equals_a_new_clone(int seed)
    {
        random = new Random(seed);
        using (host = new HeadlessHost())
        {
            template = MakeTemplate();
            SceneObjectPool plain = ObjectPoolManager.instance.CreatePool(template, "plain")!;
            ParticleResMgr effects = ParticleResMgr.instance;
            effects.AddTemplete("effect", template);
            PoolGroup group = PoolManager.instance.common;
            (Func<SceneObject> Rent, Action<SceneObject> Return)[] pools =
            [
                (() => plain.NextAvailableObject()!, plain.ReturnObjectToPool),
                (() => effects.GetParticleObj("effect")!, clone => effects.AddCache("effect", clone)),
                (() => group.Spawn(template.Transform)!.SceneObject, clone => group.Despawn(clone.Transform)),
            ];
            for (int round = 0; round < Rounds; round++)
            {
                var (rent, giveBack) = pools[random.Next(pools.Length)];
                SceneObject clone = rent();
                Compare(clone);
                host.Step(frames: random.Next(3));
                for (int i = random.Next(MaxChanges); i > 0 && clone != null; i--)
                    Change(clone);
                host.Step(frames: random.Next(2));
                if (clone == null)
                    continue;
                giveBack(clone);
                // An owner who hasn't noticed yet.
                if (clone != null && random.Next(3) == 0)
                    Change(clone);
            }

            Assert.Equal(0, strangeCalls);
        }
    }

    private void Compare(SceneObject clone)
    {
        SceneObject fresh = SceneObject.CloneForPool(template);
        fresh.Active = true;
        fresh.Transform.SetParent(clone.Transform.Parent, keepWorld: false);
        fresh.Name = clone.Name;
        clone.GetBelow<Script>()!.Click();
        clone.GetBelow<Toggle>()!.Changed.Invoke(true);
        // By then, both have run their start hooks.
        host.Step(frames: 2);
        Assert.Equal(Describe(fresh), Describe(clone));
        EngineObject.DestroyNow(fresh);
    }

    private static string[] Describe(SceneObject root)
    {
        var lines = new List<string>();
        foreach (Transform part in root.GetAllBelow<Transform>(inactive: true))
        {
            SceneObject o = part.SceneObject;
            string path = PathOf(part, root);
            lines.Add($"{path}: {o.Tag} {o.Layer} {o == root || o.Active} {part.LocalPosition} {part.LocalRotation} {part.LocalScale}");
            foreach (Component component in o.GetAll<Component>())
            {
                lines.Add($"{path} {component.GetType().Name} {component.Enabled}");
                foreach (PropertyInfo property in Settable(component.GetType()))
                    lines.Add($"{path} {component.GetType().Name}.{property.Name} = {Text(property.GetValue(component), root)}");
                if (component is Label label)
                    lines.Add($"{path} opacity {label.DrawnAlpha}");
                if (component is not Renderer renderer)
                    continue;
                var block = new PropertyBlock();
                renderer.ReadBlock(block);
                lines.Add($"{path} color {block.GetFloat("_Color")} {renderer.OwnMaterial?.GetVector("_Color")} {string.Join(' ', renderer.SharedMaterials.Select(material => material?.InstanceId))}");
            }
        }

        return [.. lines];
    }

    private static string PathOf(Transform part, SceneObject root) =>
        part == root.Transform ? "" : $"{PathOf(part.Parent!, root)}/{part.Name}";

    private static string Text(object? value, SceneObject root) => value switch
    {
        Component part when part != null && part.Transform.Root == root.Transform.Root => PathOf(part.Transform, part.Transform.Root.SceneObject),
        EngineObject other => other == null ? "" : $"#{other.InstanceId}",
        string text => text,
        IEnumerable items => string.Join(',', items.Cast<object>().Select(item => Text(item, root))),
        _ => value?.ToString() ?? "",
    };

    private static PropertyInfo[] Settable(Type type)
    {
        if (settable.TryGetValue(type, out PropertyInfo[]? known))
            return known;
        return settable[type] = [.. type.GetProperties().Where(property =>
            property is { SetMethod.IsPublic: true, GetMethod.IsPublic: true } && property.GetIndexParameters().Length == 0
                && property.DeclaringType != typeof(Transform) && property.Name is not ("Name" or "Enabled" or "SharedMaterial" or "SharedMaterials"))];
    }

    private void Change(SceneObject clone)
    {
        Transform part = Any(clone.GetAllBelow<Transform>(inactive: true));
        SceneObject o = part.SceneObject;
        switch (random.Next(17))
        {
            case 0:
                o.Name = "renamed";
                break;
            case 1:
                (o.Layer, o.Tag) = (random.Next(32), "tagged");
                break;
            case 2:
                o.Active = random.Next(2) == 0;
                break;
            case 3:
                part.LocalPosition = Vector(9);
                part.LocalRotation = Rotations.FromEuler(Vector(360));
                part.LocalScale = Vector(3);
                break;
            case 4:
                new SceneObject("extra", part).Add<Script>();
                break;
            case 5:
                o.Add<DrawnLine>();
                break;
            case 6 when part != clone.Transform:
                part.SetParent(random.Next(2) == 0 ? null : clone.Transform, keepWorld: random.Next(2) == 0);
                break;
            case 7:
                part.ChildIndex = random.Next(9);
                break;
            case 8 when part != clone.Transform && random.Next(4) == 0:
                EngineObject.Destroy(o);
                break;
            case 9 when clone.GetBelow<Script>(inactive: true) is { } script:
                script.Clicked += () => strangeCalls++;
                script.Numbers.Add(random.Next(9));
                break;
            case 10 when clone.GetBelow<Toggle>(inactive: true) is { } toggle:
                toggle.Changed.Add(_ => strangeCalls++);
                break;
            case 11 when clone.GetBelow<Renderer>(inactive: true) is { } renderer:
                var block = new PropertyBlock();
                block.Set("_Color", random.NextSingle());
                renderer.WriteBlock(block);
                renderer.OwnMaterial?.Set("_Color", new Color(random.NextSingle(), 0, 0));
                if (random.Next(4) == 0 && renderer.OwnMaterial is { } own)
                    EngineObject.DestroyNow(own);
                renderer.SharedMaterial = new(Shader.Find("Stage/Effect")!);
                break;
            case 12 when o.Get<UiGraphic>() is { } graphic:
                graphic.FadeAlpha(random.NextSingle(), random.Next(2));
                break;
            default:
                SetAny(Any(o.GetAll<Component>()));
                break;
        }

        strangeCalls = 0;
    }

    private void SetAny(Component component)
    {
        component.Enabled = random.Next(2) == 0;
        if (Settable(component.GetType()) is not { Length: > 0 } properties)
            return;
        PropertyInfo property = Any(properties);
        object? value = property.PropertyType switch
        {
            var type when type == typeof(float) => random.NextSingle() * 3,
            var type when type == typeof(int) => random.Next(1, 9),
            var type when type == typeof(bool) => random.Next(2) == 0,
            var type when type == typeof(string) => "text " + random.Next(9),
            var type when type == typeof(Color) => new Color(random.NextSingle(), 0, 1),
            var type when type == typeof(Vector2) => new Vector2(random.Next(1, 9)),
            var type when type == typeof(Vector3) => Vector(5),
            var type when type.IsEnum => Any(Enum.GetValues(type).Cast<object>().ToArray()),
            var type when type.IsClass && !typeof(IEnumerable).IsAssignableFrom(type) && typeof(EngineObject).IsAssignableFrom(type) => null,
            _ => property.GetValue(component),
        };
        property.SetValue(component, value);
    }

    private Vector3 Vector(float size) => new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * size;

    private T Any<T>(T[] items) => items[random.Next(items.Length)];

    private static SceneObject MakeTemplate()
    {
        var root = new SceneObject("Template") { Active = false };
        root.Add<Animator>();
        root.Add<Script>().Numbers.AddRange([1, 2]);
        SceneObject Child(string name, SceneObject? parent = null) => new(name, (parent ?? root).Transform);
        SceneObject body = Child("body"), panel = Child("panel");
        body.Add<DrawnMesh>().SharedMaterial = new(Shader.Find("Stage/Effect")!);
        body.Add<Shape3D>();
        Child("flame", body).Add<ParticleEmitter>();
        Child("trail", body).Add<DrawnTrail>();
        Child("lamp", body).Add<Light>();
        Child("voice", body).Add<AudioEmitter>();
        panel.Add<UiRectangle>();
        panel.Add<RowLayout>();
        panel.Add<GroupAlpha>();
        Child("label", panel).Add<Label>().Text = "made";
        SceneObject toggle = Child("toggle", panel);
        toggle.Add<SpriteImage>();
        toggle.Add<Toggle>().Set = panel.Add<ToggleSet>();
        SceneObject slider = Child("slider", panel);
        slider.Add<Slider>().Handle = Child("handle", slider).Add<UiRectangle>();
        SceneObject field = Child("field", panel);
        field.Add<TextField>().TextLabel = Child("text", field).Add<Label>();
        Child("scroll", panel).Add<ScrollView>();
        Child("hidden", panel).Active = false;
        return root;
    }

    /// <summary>Sets itself up in the hooks that run once.</summary>
    private sealed class Script : StageBehaviour
    {
        public List<int> Numbers = [];

        public event Action? Clicked;

        public int Handled { get; private set; }

        public void Click() => Clicked?.Invoke();

        protected override void OnCreated()
        {
            Numbers.Add(3);
            if (SceneObject.GetBelow<DrawnMesh>() is { } mesh)
                mesh.OwnMaterial!.Set("_Color", new Color(0, 1, 0));
        }

        protected override void OnStarted()
        {
            Clicked += () => Handled++;
            new SceneObject("made", Transform).Add<Light>().Intensity = 3;
            if (SceneObject.GetBelow<Label>() is { } label)
            {
                label.Text = "translated";
                label.FadeAlpha(0.5f, 0);
            }

            Transform.Find("body/lamp")?.SetParent(Transform, keepWorld: false);
        }
    }
}
