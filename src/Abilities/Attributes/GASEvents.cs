namespace GAS.Runtime;

/// <summary>Global events for game code to publish and subscribe to. The ability system itself never raises them.</summary>
public class GASEvents
{
    public static readonly AttributeChangedEvent AttributeChanged = new();

    static GASEvents() => App.Ended += AttributeChanged.Clear;
}
