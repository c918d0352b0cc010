using Engine.Scene;

namespace Engine.Text;

/// <summary>Letters of one design, from a file or the system.</summary>
public sealed class Font : EngineObject
{
    internal Font() { }

    /// <summary>An installed font with Chinese letters.</summary>
    public static Font Default => throw new NotImplementedException();

    /// <summary>Draws letters before they are needed.</summary>
    public void Prepare(string text, int size, TextStyle style = 0) { }

    /// <summary>How far a letter moves the cursor on.</summary>
    public float Advance(char c, int size, TextStyle style = 0) => 0;
}
