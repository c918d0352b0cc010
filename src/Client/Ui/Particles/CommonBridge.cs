using Engine.Application;
using Engine.Ui;

/// <summary>What only the game knows of its panels.</summary>
public static class CommonBridge
{
    /// <summary>The game's hook: the canvas of a panel.</summary>
    public static Func<string, Canvas?>? GetCanvasFromPanelFunc;

    static CommonBridge() => App.Ended += static () => GetCanvasFromPanelFunc = null;

    public static Canvas? GetCanvasFromPanel(string panelName) => GetCanvasFromPanelFunc?.Invoke(panelName);
}
