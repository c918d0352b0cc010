using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Blends the terrain material's texture tilings by camera height, and switches its texture off high above the ground.</summary>
public sealed class TerrainMaterialLOD : StageBehaviour
{
    private const string TextureKeyword = "_TEXTUREENABLED_ON";

    private static readonly int tilingId = Shader.Property("_Tiling"), lerpValueId = Shader.Property("_LerpValue");

    /// <summary>Defaults to the main camera when the component is enabled.</summary>
    public Camera? m_Camera;
    public Renderer? m_Renderer;

    /// <summary>In ascending order of height.</summary>
    public List<LodSetting> m_LodSettings = [];

    /// <summary>When false, the texture stays off near the ground too.</summary>
    public bool m_ShowTextureInLod0 = true;

    private (int Low, int High) levels = (-1, -1);
    private float blend = -1;
    private bool? isNearGround;
    private Material? lastMaterial;

    /// <summary>Writes the values that have changed to the material. Runs every frame; force it after editing the settings.</summary>
    public void UpdateMaterial(bool forceUpdate)
    {
        if (FindProblem() is { } problem)
        {
            Log.Warning(problem, this);
            return;
        }

        // A new material, such as snow, has none of the values yet.
        Material material = FetchMaterial()!;
        forceUpdate |= material != lastMaterial;
        lastMaterial = material;
        float height = m_Camera!.Transform.Position.Y;
        (int low, int high) = LevelsAt(height);
        if (forceUpdate || levels != (low, high))
        {
            levels = (low, high);
            LodSetting from = m_LodSettings[low], to = m_LodSettings[high];
            material.Set(tilingId, new Vector4(from.tilingA, from.tilingB, to.tilingA, to.tilingB));
        }

        float newBlend = m_LodSettings[high].BlendAt(height);
        if (forceUpdate || blend != newBlend)
        {
            blend = newBlend;
            material.Set(lerpValueId, blend);
        }

        bool isNear = low == 0 && high < 2;
        if (forceUpdate || isNearGround != isNear)
        {
            isNearGround = isNear;
            EnableTexture(isNear && m_ShowTextureInLod0);
        }
    }

    /// <summary>Sets the texture keyword until the camera next crosses the height at which it changes. Does nothing without a material.</summary>
    public void EnableTexture(bool enable) => FetchMaterial()?.SetKeyword(TextureKeyword, enable);

    /// <summary>False without a material.</summary>
    public bool IsTextureEnabled() => FetchMaterial()?.HasKeyword(TextureKeyword) ?? false;

    /// <summary>The values last written to the material; -1 before the first update.</summary>
    public void GetDebugInfo(out int lodIndexLow, out int lodIndexHigh, out float lerpValue, out Camera? camera)
    {
        (lodIndexLow, lodIndexHigh) = levels;
        lerpValue = blend;
        camera = m_Camera;
    }

    protected override void OnEnabled()
    {
        if (App.IsPlaying && m_Camera == null)
            m_Camera = Camera.Main;
    }

    protected override void OnFrame() => UpdateMaterial(forceUpdate: false);

    private string? FindProblem()
    {
        if (m_Camera == null)
            return "TerrainMaterialLOD中: m_Camera为空";
        if (m_Renderer == null)
            return "TerrainMaterialLOD中: m_Renderer为空";
        if (m_LodSettings.Count == 0)
            return "TerrainMaterialLOD中: m_LodSettings数量为0";
        return FetchMaterial() is null ? "TerrainMaterialLOD中: m_Renderer.material为空" : null;
    }

    private Material? FetchMaterial() =>
        m_Renderer == null ? null : (App.IsPlaying ? m_Renderer.OwnMaterial : m_Renderer.SharedMaterial).OrNull();

    /// <summary>Two neighbouring levels inside the higher one's transition band, otherwise the same level twice.</summary>
    private (int Low, int High) LevelsAt(float height)
    {
        for (int i = 0; i < m_LodSettings.Count; i++)
        {
            int below = Math.Max(i - 1, 0);
            if (height < m_LodSettings[i].BandBottom)
                return (below, below);
            if (height <= m_LodSettings[i].BandTop)
                return (below, i);
        }

        return (m_LodSettings.Count - 1, m_LodSettings.Count - 1);
    }

    /// <summary>One height level.</summary>
    [Stored]
    public sealed class LodSetting
    {
        public float tilingA, tilingB;

        /// <summary>The camera height in the middle of the transition to this level.</summary>
        public float HeightThreshold;

        /// <summary>Half the height of the transition band.</summary>
        public float TransitionDist = 50;

        internal float BandBottom => HeightThreshold - TransitionDist;

        internal float BandTop => HeightThreshold + TransitionDist;

        internal float BlendAt(float height) => BandBottom == BandTop ? 0 : Math.Clamp((height - BandBottom) / (BandTop - BandBottom), 0, 1);
    }
}
