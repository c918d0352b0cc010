namespace GAS.Runtime;

/// <summary>The hash by which tags are compared. Stored data and generated code hold its values: it must never change.</summary>
internal static class TagHash
{
    public static int Of(string text)
    {
        uint even = 5381, odd = 5381;
        for (int i = 0; i < text.Length && text[i] != 0; i++)
        {
            if ((i & 1) == 0)
                even = unchecked(even * 33) ^ text[i];
            else
                odd = unchecked(odd * 33) ^ text[i];
        }

        return unchecked((int)(even + odd * 1566083941));
    }
}
