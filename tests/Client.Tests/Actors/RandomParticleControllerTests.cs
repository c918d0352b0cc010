using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

namespace Client.Tests.Actors;

/// <summary>Plays, hides, clones, moves and destroys panel effects at random: each controller ends up with its one effect, and the pool gets them back unchanged.</summary>
public sealed class RandomParticleControllerTests
{
    private const int Steps = 150, MaxControllers = 6;

    private readonly List<UIParticleController> controllers = [];
    private readonly Dictionary<UIParticleController, string?> playing = [];
    private readonly List<string> calls = [];
    private Random random = null!;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Every_controller_has_its_effect_and_the_pool_gets_them_back_unchanged(int seed)
    {
        random = new Random(seed);
        using var game = new GameEffects();
        Transform[] panels = [Panel(100, isMasked: false), Panel(300, isMasked: true)];
        for (int i = 0; i < Steps; i++)
        {
            Call(panels);
            if (random.Next(3) == 0)
                game.Step(frames: random.Next(1, 4));
        }

        // Showing a controller finds its canvas and mask again.
        foreach (Transform panel in panels)
            panel.SceneObject.Active = true;
        foreach (UIParticleController controller in controllers)
        {
            SetActive(controller, false);
            game.Step(frames: 2);
            SetActive(controller, true);
            controller.Enabled = true;
        }

        game.Host.WaitUntil(() =>
        {
            game.Step();
            return controllers.TrueForAll(controller => Drawn(controller).Length == (Expected(controller) == null ? 0 : 2));
        });
        game.Step(0.1f, 10);
        Assert.All(controllers, AssertShown);

        foreach (UIParticleController controller in controllers)
            EngineObject.Destroy(controller.SceneObject);
        game.Step(0.1f, 3);
        foreach (string name in (string[])["fire", "fire", "fire", "spark", "spark"])
        {
            Renderer[] renderers = game.Loaded(name, EParticleType.UI).root.GetAllBelow<Renderer>(inactive: true);
            Assert.Equal([0, 2], renderers.Select(renderer => renderer.Order));
        }

        Assert.DoesNotContain(game.Host.Entries, entry => entry.Kind != LogKind.Info);
    }

    private string? Expected(UIParticleController controller) =>
        controller.m_PlayMode == UIParticleController.EPlayMode.AutoPlay ? controller.m_EffectName : playing[controller];

    private void AssertShown(UIParticleController controller)
    {
        Renderer[] renderers = Drawn(controller);
        string state = string.Join("\n", calls);
        Assert.True(renderers.Length == (Expected(controller) == null ? 0 : 2), $"{renderers.Length} renderers\n{state}");
        if (renderers.Length == 0)
            return;
        bool isMasked = controller.Transform.Parent!.SceneObject.Get<UIParticleMask>() != null;
        int canvas = isMasked ? 300 : 100;
        Assert.True(renderers[0].Order == canvas + 1 && renderers[1].Order == canvas + 3, $"orders {renderers[0].Order} {renderers[1].Order}, canvas {canvas}\n{state}");
        var block = new PropertyBlock();
        renderers[0].ReadBlock(block);
        // A controller keeps the mask that it has found first.
        Assert.True((block.GetFloat("_ClipRect") == -9999) == (controller.m_ParticleMask == null), $"clipped at {block.GetFloat("_ClipRect")}\n{state}");
    }

    private static Renderer[] Drawn(UIParticleController controller) => controller.SceneObject.GetAllBelow<Renderer>();

    private static Transform Panel(int order, bool isMasked)
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        canvas.Order = order;
        var panel = new SceneObject("panel", canvas.Transform).Add<UiRectangle>();
        panel.SizeDifference = new(200, 100);
        if (isMasked)
            panel.SceneObject.Add<UIParticleMask>();
        return panel.Transform;
    }

    private static void SetActive(UIParticleController controller, bool isActive) => controller.SceneObject.Active = isActive;

    private void Call(Transform[] panels)
    {
        Transform panel = panels[random.Next(panels.Length)];
        UIParticleController? any = controllers.Count == 0 ? null : controllers[random.Next(controllers.Count)];
        string name = random.Next(2) == 0 ? "fire" : "spark";
        int call = random.Next(14);
        calls.Add($"{call} {(any == null ? -1 : controllers.IndexOf(any))} {name}");
        switch (call)
        {
            case 0 or 1 when controllers.Count < MaxControllers:
                var made = new SceneObject("effect", panel) { Active = false };
                any = made.Add<UIParticleController>();
                any.m_FindMaskFromParent = true;
                any.m_EffectName = name;
                any.m_PlayMode = random.Next(2) == 0 ? UIParticleController.EPlayMode.AutoPlay : UIParticleController.EPlayMode.Play;
                made.Active = random.Next(2) == 0;
                controllers.Add(any);
                playing[any] = null;
                break;
            case 2 when any != null && controllers.Count < MaxControllers:
                UIParticleController copy = EngineObject.Clone(any, panel);
                controllers.Add(copy);
                playing[copy] = null;
                break;
            case 3 when any != null:
                controllers.Remove(any);
                if (random.Next(2) == 0)
                    EngineObject.DestroyNow(any.SceneObject);
                else
                    EngineObject.Destroy(any.SceneObject);
                break;
            case 4 or 5 when any != null: SetActive(any, !any.SceneObject.Active); break;
            case 6 when any != null: any.Enabled = !any.Enabled; break;
            case 7: panel.SceneObject.Active = !panel.SceneObject.Active; break;
            case 8 when any != null: any.Transform.SetParent(panel, keepWorld: false); break;
            case 9 or 10 or 11 when any != null:
                any.Play(name, rePlay: random.Next(2) == 0);
                playing[any] = name;
                break;
            case 12 when any != null:
                any.Stop();
                playing[any] = null;
                break;
            case 13 when any != null: any.SetScale(random.Next(1, 3), force: random.Next(2) == 0); break;
        }
    }
}
