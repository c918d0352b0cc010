using Engine.Animation;
using Engine.Graphics;
using Engine.Rendering;
using SceneOrnament.TileRenderer;
using ShadowCache;

namespace Outpost;

/// <summary>The root of "world.template": the island with its camera, and the render features that draw it.</summary>
public sealed class WorldScene : StageBehaviour
{
    // A level of detail that has just been enabled starts, culls and flips in successive frames.
    private const int FramesUntilFlip = 3;

    // An occluder reaches only into the tile of its centre, so the camp stands in the middle of one.
    private const float CampRadius = 8;

    // He is a giant, so his steps are slow. The template turns him around the square at the speed of his feet.
    private const float HeroRunSpeed = 0.6f;

    private static readonly int fogStartId = Shader.Property("_FogStart"), fogEndId = Shader.Property("_FogEnd");

    public Pipeline Pipeline = null!;
    public MapCamera Map = null!;
    public TileController Ornaments = null!;
    public TerrainMaterialLOD Ground = null!;
    public ShadowCacheCamera Shadows = null!;
    public SceneObject Camp = null!;
    public Renderer Haze = null!;
    public UniqueShadowController Hero = null!;

    private Material fog = null!;
    private TileLODGroup? level;
    private int framesAtLevel;

    /// <summary>Draws the last pass, which smooths the edges.</summary>
    public RenderFeature Smoothing => Pipeline.Features[^1];

    public T Feature<T>() where T : RenderFeature => Pipeline.Features.OfType<T>().First();

    public void AddHero(SceneObject template)
    {
        SceneObject figure = Clone(template, Hero.Transform);
        foreach (Renderer part in figure.GetAllBelow<Renderer>())
        {
            part.SceneObject.Layer = Layers.Number("Avatar");
            // Keeps it out of the island's shadow map, which is too coarse for it.
            part.CastsShadows = false;
        }

        Animator animator = figure.GetBelow<Animator>()!;
        animator.Speed = HeroRunSpeed;
        animator.Play("run");
        Hero.UpdateRenderer();
    }

    public void ShowOrnaments(bool on) => Map.Camera.Shows = new(on ? ~0 : ~LayerSet.Of("Entity").Bits);

    public void ShowGroundTexture(bool on)
    {
        Ground.m_ShowTextureInLod0 = on;
        Ground.UpdateMaterial(forceUpdate: true);
    }

    public void ShowCamp(bool on)
    {
        Camp.Active = on;
        List<Engine.Maths.Box> clearing = [new(Camp.Transform.Position, new(CampRadius))];
        if (on)
            Ornaments.AddOccluders(clearing);
        else
            Ornaments.RemoveOccluders(clearing);
    }

    public void ShowHaze(bool on)
    {
        Haze.Enabled = on;
        Feature<AfterTransparentRender>().Enabled = on;
    }

    /// <summary>Lets the haze read the 2560 × 1440 copy of the frame instead of the half-size one.</summary>
    public void UseLargeGrab(bool on)
    {
        Haze.OwnMaterial!.SetKeyword("_LUMEK_GRAB_ON", on);
        Feature<LumekGrab>().Enabled = on;
    }

    protected override void OnCreated() => fog = Feature<FogRenderFeature>().passMaterial!;

    protected override void OnLateFrame()
    {
        fog.Set(fogStartId, Map.Distance * 0.9f + 15);
        fog.Set(fogEndId, Map.Distance * 2 + 60);
        BridgeLevelChange();
    }

    /// <summary>Keeps the woods from blinking while the culling thread works on a new level of detail.</summary>
    private void BridgeLevelChange()
    {
        TileLODGroup? enabled = Ornaments.mTileLodGroups.Find(static group => group.Enabled);
        framesAtLevel = enabled == level ? framesAtLevel + 1 : 0;
        level = enabled;
        if (framesAtLevel < FramesUntilFlip && level != null)
            Ornaments.ForceUpdateOnce();
    }
}
