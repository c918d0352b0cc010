namespace GAS.Runtime;

internal interface ITagCarrier
{
    bool HasTag(GameplayTag tag);
}

/// <summary>Tag queries shared by all tag collections.</summary>
internal static class TagQuery
{
    /// <summary>True if one of the tags equals the wanted tag or is a descendant of it.</summary>
    public static bool ContainsMatch(ReadOnlySpan<GameplayTag> own, GameplayTag wanted)
    {
        foreach (ref readonly GameplayTag tag in own)
        {
            if (tag.HasTag(wanted))
                return true;
        }

        return false;
    }

    /// <summary>True if the carrier has every tag, or if the array is empty.</summary>
    public static bool HasAll<T>(T carrier, GameplayTag[] tags) where T : ITagCarrier
    {
        foreach (GameplayTag tag in tags)
        {
            if (!carrier.HasTag(tag))
                return false;
        }

        return true;
    }

    /// <summary>True if the carrier has at least one of the tags; false if the array is empty.</summary>
    public static bool HasAny<T>(T carrier, GameplayTag[] tags) where T : ITagCarrier
    {
        foreach (GameplayTag tag in tags)
        {
            if (carrier.HasTag(tag))
                return true;
        }

        return false;
    }
}
