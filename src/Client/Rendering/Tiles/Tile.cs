namespace SceneOrnament.TileRenderer;

/// <summary>A square of the ground plane.</summary>
public sealed class Tile
{
    /// <summary>The nodes positioned in it that no occluder hides, in order of insertion.</summary>
    public readonly List<uint> mIds = [];
}
