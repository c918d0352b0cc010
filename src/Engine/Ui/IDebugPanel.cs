namespace Engine.Ui;

/// <summary>A component that draws with <see cref="DebugUi"/>.</summary>
public interface IDebugPanel
{
    /// <summary>Called once for each event, then once to draw.</summary>
    void DrawDebug();
}
