namespace Engine.Input;

#pragma warning disable CS1591 // The names say it all.
/// <summary>Keyboard keys by physical position, independent of the layout.</summary>
public enum Key
{
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0, Digit1, Digit2,
    Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Numpad0, Numpad1, Numpad2, Numpad3, Numpad4, Numpad5,
    Numpad6, Numpad7, Numpad8, Numpad9, NumpadPeriod, NumpadDivide, NumpadMultiply, NumpadMinus, NumpadPlus,
    NumpadEnter, NumpadEquals, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Enter, Escape, Backspace, Tab,
    Space, Delete, Insert, Home, End, PageUp, PageDown, UpArrow, DownArrow, LeftArrow, RightArrow, Backquote, Quote,
    Comma, Minus, Period, Slash, Semicolon, Equals, LeftBracket, Backslash, RightBracket, CapsLock, NumLock,
    ScrollLock, PrintScreen, Pause, LeftShift, RightShift, LeftCtrl, RightCtrl, LeftAlt, RightAlt, LeftMeta,
    RightMeta,
}
