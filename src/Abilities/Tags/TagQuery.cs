namespace GAS.Runtime;

/// <summary>Something that carries tags.</summary>
internal interface ITagCarrier
{
    bool HasTag(GameplayTag tag);
}

/// <summary>The questions that all carriers answer alike.</summary>
internal static class TagQuery
{
    /// <summary>Whether one of these is the wanted tag or stands below it.</summary>
    public static bool Holds(ReadOnlySpan<GameplayTag> own, GameplayTag wanted)
    {
        foreach (ref readonly GameplayTag tag in own)
        {
            if (tag.HasTag(wanted))
                return true;
        }

        return false;
    }

    /// <summary>True for no tags.</summary>
    public static bool HasAll<T>(T carrier, GameplayTag[] tags) where T : ITagCarrier
    {
        foreach (GameplayTag tag in tags)
        {
            if (!carrier.HasTag(tag))
                return false;
        }

        return true;
    }

    /// <summary>False for no tags.</summary>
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
