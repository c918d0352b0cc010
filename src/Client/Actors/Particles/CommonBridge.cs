using Engine.Application;
using Engine.Ui;

/// <summary>Lets the client look up the game's panels.</summary>
public static class CommonBridge
{
    /// <summary>Set by the game: returns the canvas of the panel with the given name.</summary>
    public static Func<string, Canvas?>? GetCanvasFromPanelFunc;

    static CommonBridge() => App.Ended += static () => GetCanvasFromPanelFunc = null;

    public static Canvas? GetCanvasFromPanel(string panelName) => GetCanvasFromPanelFunc?.Invoke(panelName);
}
