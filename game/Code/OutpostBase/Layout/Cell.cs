namespace Outpost;

/// <summary>Size hints for the parent layout. An element without them is as large as its content.</summary>
public sealed class Cell : StageBehaviour
{
    /// <summary>The fixed width and height; 0 sizes that axis to the content.</summary>
    [Stored]
    public Vector2 Size { get; set; }

    /// <summary>The height below which a growing element doesn't shrink; the page scrolls instead.</summary>
    [Stored]
    public float MinHeight { get; set; }

    /// <summary>The element's share of the free space; 0 doesn't grow.</summary>
    [Stored]
    public float Grow { get; set; }
}
