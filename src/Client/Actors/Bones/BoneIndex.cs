using System.Globalization;
using Engine.Application;
using Engine.Scene;

/// <summary>Names the skeleton bones that a part's skinned renderer binds to. Sits beside the renderer.</summary>
public class BoneIndex : StageBehaviour
{
    /// <summary>Stands for a missing bone. <see cref="NameHash"/> never produces it.</summary>
    internal const int NoBone = -1;

    // Shared by all clones of a template, so a list is parsed, and a bad one reported, only once.
    private static readonly Dictionary<string, int[]> parsedLists = [];

    /// <summary>The <see cref="NameHash"/> of each bone in the order of the mesh's bone weights, separated by ';'. "-1" is a missing bone.</summary>
    public string mBoneHash = "";

    static BoneIndex() => App.Ended += parsedLists.Clear;

    internal ReadOnlySpan<int> GetHashes()
    {
        if (!parsedLists.TryGetValue(mBoneHash, out int[]? hashes))
            parsedLists[mBoneHash] = hashes = Parse();
        return hashes;
    }

    private int[] Parse()
    {
        string[] entries = mBoneHash.Split(';');
        var hashes = new int[entries.Length];
        bool isValid = true;
        for (int i = 0; i < entries.Length; i++)
        {
            if (int.TryParse(entries[i], NumberStyles.Integer, CultureInfo.InvariantCulture, out hashes[i]))
                continue;
            hashes[i] = NoBone;
            isValid = false;
        }

        if (!isValid)
            Log.Warning($"BoneIndex of {Name} has entries that are not numbers; those bones stay unbound: \"{mBoneHash}\"", this);
        return hashes;
    }
}
