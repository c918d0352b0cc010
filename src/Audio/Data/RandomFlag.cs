namespace Tovin.Extension;

[Flags]
public enum RandomFlag
{
    None = 0,
    Pitch = 1,
    Volume = 2,
}
