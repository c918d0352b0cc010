namespace Outpost;

/// <summary>Something to try on a screen of its own. It is made when the player opens it and goes when it is closed.</summary>
public abstract class Panel : StageBehaviour
{
    /// <summary>Fills the screen below the heading.</summary>
    public abstract void Build(Stack body);
}
