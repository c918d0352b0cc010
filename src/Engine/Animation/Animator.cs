using Engine.Scene;

namespace Engine.Animation;

/// <summary>Plays clips on the objects below it.</summary>
public sealed class Animator : Component
{
    /// <summary>The states that it can play.</summary>
    public AnimationController? Controller { get; set; }

    /// <summary>How fast it plays.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Whether it writes its pose also when nobody sees it.</summary>
    public bool AlwaysAnimate { get; set; }

    /// <summary>Whether clips also move the object itself.</summary>
    public bool MovesRoot { get; set; }

    /// <summary>Whether it is between two states.</summary>
    public bool InTransition => false;

    /// <summary>Whether the clip of the state loops.</summary>
    public bool IsLooping => false;

    /// <summary>Where it is in the state: the whole part counts rounds.</summary>
    public float NormalizedTime => 0;

    /// <summary>The hash of the state's name.</summary>
    public int State => 0;

    /// <summary>Whether there is a state of that name hash.</summary>
    public bool HasState(int hash) => false;

    /// <summary>Plays a state; without a start, one that runs already is left alone.</summary>
    public void Play(int hash, float? start = null) { }

    /// <summary>Plays a state.</summary>
    public void Play(string state, float? start = null) => Play(NameHash.Of(state), start);

    /// <summary>Goes over to a state during a share of the current one's length.</summary>
    public void CrossFade(int hash, float fraction, float start = 0) { }

    /// <summary>Moves on by hand.</summary>
    public void Advance(float seconds) { }
}
