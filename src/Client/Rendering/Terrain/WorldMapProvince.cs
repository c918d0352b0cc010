using Engine.Scene;

/// <summary>Carries a province's weight for the game code.</summary>
public sealed class WorldMapProvince : StageBehaviour
{
    public float Weight = 1;
}
