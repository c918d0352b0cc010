namespace Outpost;

/// <summary>What a thing wants from the layout in which it stands. Without one it is as large as its content.</summary>
public sealed class Cell : StageBehaviour
{
    /// <summary>Fixed lengths; 0: as long as the content.</summary>
    [Stored]
    public Vector2 Size { get; set; }

    /// <summary>The height below which a growing element doesn't shrink; the page scrolls instead.</summary>
    [Stored]
    public float MinHeight { get; set; }

    /// <summary>Its share of the room that is left over.</summary>
    [Stored]
    public float Grow { get; set; }
}
