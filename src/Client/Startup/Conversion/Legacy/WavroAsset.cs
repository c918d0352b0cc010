using Engine.Scene;

/// <summary>The component in which old templates store their sound banks.</summary>
public class WavroAsset : StageBehaviour
{
    public WavroBankData[]? globalBanks;
}
