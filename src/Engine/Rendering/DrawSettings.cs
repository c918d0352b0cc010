using System.Runtime.CompilerServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Selects the shader passes to draw, by tag, and the sort order of the renderers.</summary>
public struct DrawSettings
{
    private const int MaxTags = 8;

    private Tags tags;

    /// <summary>Creates settings that draw the passes with one tag.</summary>
    public DrawSettings(string tag, SortOrder order)
    {
        Order = order;
        SetTag(0, tag);
    }

    /// <summary>When set, replaces each renderer's own material.</summary>
    public Material? Override;
    /// <summary>The index of the pass of <see cref="Override"/> to draw.</summary>
    public int OverridePass;

    /// <summary>Sets one of the pass tags to draw; the index is 0 to 7.</summary>
    public void SetTag(int index, string tag)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)index, (uint)MaxTags, nameof(index));
        tags[index] = tag;
        TagCount = Math.Max(TagCount, index + 1);
    }

    internal SortOrder Order { get; }

    internal int TagCount { get; private set; }

    internal readonly bool DrawsShadowCasters => ((ReadOnlySpan<string?>)tags).Contains("ShadowCaster");

    internal readonly string? TagAt(int i) => tags[i];

    [InlineArray(MaxTags)]
    private struct Tags
    {
        private string? first;
    }
}

/// <summary>How renderers are sorted before drawing.</summary>
public enum SortOrder
{
    /// <summary>By render queue, then front to back.</summary>
    Opaque,
    /// <summary>By <see cref="Renderer.Order"/>, then render queue, then back to front.</summary>
    Transparent,
}
