using Engine.Scene;

namespace CustomRichText;

/// <summary>A click on a link. The arguments are its id, name and parameter, and the size of the click box that was hit.</summary>
public sealed class HrefClickEvent : Signal<int, string, string?, Vector2>;

/// <summary>A click on a text that hits none of its links.</summary>
public delegate void HrefClickEventEmpty();
