using Engine.Scene;

/// <summary>A sound bank of an earlier sound system, as stored content still describes it.</summary>
[Stored]
public class WavroBankData
{
    public string bankName = "";
    public bool decodeBank;
    public bool saveDecodedBank;
}
