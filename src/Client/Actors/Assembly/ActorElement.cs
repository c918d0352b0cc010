namespace QUON.Common;

/// <summary>One resource that an assembler waits for.</summary>
public class ActorElement
{
    public string resPath = "";
    /// <summary>True once the load has succeeded or failed.</summary>
    public bool loaded;
    public EAssetType assetType = EAssetType.Asset_Num;
    public int priority;
}
