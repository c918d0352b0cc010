namespace SceneOrnament;

/// <summary>One record of a placement file.</summary>
public sealed class OrnamentIndividualityData
{
    /// <summary>Ids in the <see cref="OrnamentResCollector"/>.</summary>
    public int meshID, matID;

    /// <summary>In placement space. The tile renderer ignores y.</summary>
    public Vector3 pos;
    public Quaternion rotation;
    public Vector3 scale;

    /// <summary>Local bounds, before scaling.</summary>
    public Box bounds;

    /// <summary>Stored in the file, but not used by the tile renderer.</summary>
    public bool alwaysDisplay;
}
