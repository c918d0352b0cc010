using Engine.Scene;
using Engine.Ui;

namespace CustomScrollR;

/// <summary>Raised when an item is bound to a record, or to null when it has nothing to show.</summary>
public sealed class InitItemCall : Signal<UiRectangle, ScrollItemData?>;
