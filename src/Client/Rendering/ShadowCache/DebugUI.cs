using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace ShadowCache;

/// <summary>An on-screen switch for the <see cref="ShadowCacheCamera"/> on the same object.</summary>
public sealed class DebugUI : StageBehaviour, IDebugPanel
{
    private const int FontSize = 30, TextWidth = 240;

    public bool m_ShowGui = true;

    private bool enableShadowCache = true;
    private ShadowCacheCamera? shadowCacheCamera;

    public void DrawDebug()
    {
        var savedSizes = SwapFontSizes((FontSize, FontSize, FontSize));
        float unit = Screen.Width / 80;
        DebugUi.Begin(new(4 * unit, 2 * unit, Screen.Width - 4 * unit, Screen.Height - 2 * unit));
        m_ShowGui = Toggle(m_ShowGui, "Show GUI", unit, top: 2);
        if (m_ShowGui)
        {
            enableShadowCache = Toggle(enableShadowCache, "Enable cache", unit, top: 7);
            if (shadowCacheCamera != null)
                shadowCacheCamera.enableCache = enableShadowCache;
        }

        DebugUi.End();
        SwapFontSizes(savedSizes);
    }

    protected override void OnStarted() => shadowCacheCamera = SceneObject.Get<ShadowCacheCamera>();

    private static bool Toggle(bool isOn, string text, float unit, int top)
    {
        DebugUi.Begin(new(4 * unit, top * unit, Math.Max(15 * unit, TextWidth), 5 * unit));
        isOn = DebugUi.Toggle(isOn, text, height: 5 * unit);
        DebugUi.End();
        return isOn;
    }

    private static (int Box, int Toggle, int Button) SwapFontSizes((int Box, int Toggle, int Button) sizes)
    {
        var before = (DebugUi.BoxStyle.FontSize, DebugUi.ToggleStyle.FontSize, DebugUi.ButtonStyle.FontSize);
        DebugUi.BoxStyle.FontSize = sizes.Box;
        DebugUi.ToggleStyle.FontSize = sizes.Toggle;
        DebugUi.ButtonStyle.FontSize = sizes.Button;
        return before;
    }
}
