using Engine.Scene;

namespace CustomRichText;

/// <summary>A click on a link: its id, name and parameter, and the size of the part that was hit.</summary>
public sealed class HrefClickEvent : Signal<int, string, string?, Vector2>;

/// <summary>A click beside all links.</summary>
public delegate void HrefClickEventEmpty();
