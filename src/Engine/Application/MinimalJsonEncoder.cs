using System.Buffers;
using System.Text.Encodings.Web;

namespace Engine.Application;

/// <summary>Escapes only what JSON requires (quotes, backslashes, control characters), so that non-ASCII text stays readable.</summary>
internal sealed unsafe class MinimalJsonEncoder : JavaScriptEncoder
{
    private static readonly SearchValues<char> mustEscape = SearchValues.Create([.. Enumerable.Range(0, ' ').Select(code => (char)code), '"', '\\']);

    public override int MaxOutputCharactersPerInputCharacter => UnsafeRelaxedJsonEscaping.MaxOutputCharactersPerInputCharacter;

    public override bool WillEncode(int unicodeScalar) => unicodeScalar <= char.MaxValue && mustEscape.Contains((char)unicodeScalar);

    public override bool TryEncodeUnicodeScalar(int unicodeScalar, char* buffer, int bufferLength, out int numberOfCharactersWritten) =>
        UnsafeRelaxedJsonEscaping.TryEncodeUnicodeScalar(unicodeScalar, buffer, bufferLength, out numberOfCharactersWritten);

    public override int FindFirstCharacterToEncode(char* text, int textLength)
    {
        var whole = new ReadOnlySpan<char>(text, textLength);
        int found = whole.IndexOfAny(mustEscape);
        ReadOnlySpan<char> before = found < 0 ? whole : whole[..found];
        // An unpaired surrogate is invalid UTF-16 and must be escaped.
        for (int i = 0; before[i..].IndexOfAnyInRange('\ud800', '\udfff') is >= 0 and var next; i += 2)
        {
            i += next;
            if (i + 1 == textLength || !char.IsSurrogatePair(whole[i], whole[i + 1]))
                return i;
        }

        return found;
    }
}
