using Engine.Scene;

/// <summary>Stands on old templates and holds their sound banks.</summary>
public class WavroAsset : StageBehaviour
{
    public WavroBankData[]? globalBanks;
}
