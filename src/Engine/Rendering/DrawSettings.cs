using System.Runtime.CompilerServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Which passes of the materials are drawn, and in which order the renderers come.</summary>
public struct DrawSettings
{
    private const int Room = 8;

    private Tags tags;

    /// <summary>Draws the passes of one tag.</summary>
    public DrawSettings(string tag, SortOrder order)
    {
        Order = order;
        SetTag(0, tag);
    }

    /// <summary>Draws all with this material instead of their own.</summary>
    public Material? Override;
    /// <summary>The pass of that material.</summary>
    public int OverridePass;

    /// <summary>Puts a tag at a place in the list; there are eight.</summary>
    public void SetTag(int index, string tag)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)index, (uint)Room, nameof(index));
        tags[index] = tag;
        TagCount = Math.Max(TagCount, index + 1);
    }

    internal SortOrder Order { get; }

    internal int TagCount { get; private set; }

    internal readonly bool DrawsShadowCasters => ((ReadOnlySpan<string?>)tags).Contains("ShadowCaster");

    internal readonly string? TagAt(int i) => tags[i];

    [InlineArray(Room)]
    private struct Tags
    {
        private string? first;
    }
}

/// <summary>An order of renderers.</summary>
public enum SortOrder
{
    /// <summary>By queue, then from near to far.</summary>
    Opaque,
    /// <summary>By order, then queue, then from far to near.</summary>
    Transparent,
}
