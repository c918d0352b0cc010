namespace Outpost;

/// <summary>A demo on a screen of its own, created when the player opens it and destroyed when it is closed.</summary>
public abstract class Panel : StageBehaviour
{
    /// <summary>Fills the screen below the heading.</summary>
    public abstract void Build(Stack body);
}
