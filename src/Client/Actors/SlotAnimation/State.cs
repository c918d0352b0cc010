namespace SlotAnimUtil;

/// <summary>One slot: a state of the shared controller whose placeholder clip can be replaced.</summary>
public class State
{
    public const int MAX_STATE_NUM = 15;

    /// <summary>"State1" to "State15"; also the name of the placeholder clip.</summary>
    public string name;
    public int id;
    public int hash;

    public State(int id)
    {
        this.id = id;
        name = $"State{id}";
        hash = NameHash.Of(name);
    }
}
