namespace GAS.Runtime;

/// <summary>Events that the game raises and hears, without knowing each other's parts.</summary>
public class GASEvents
{
    public static readonly AttributeChangedEvent AttributeChanged = new();

    static GASEvents() => App.Ended += AttributeChanged.Clear;
}
