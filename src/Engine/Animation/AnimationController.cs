using Engine.Scene;

namespace Engine.Animation;

/// <summary>The states that an animator can play, each with a clip.</summary>
public class AnimationController : EngineObject
{
    private readonly AnimationState[] states;

    internal AnimationController(AnimationState[] states, int defaultState) => (this.states, DefaultState) = (states, defaultState);

    private protected AnimationController() => states = [];

    /// <summary>The distinct clips of all states, in a new list.</summary>
    public IReadOnlyList<MotionClip> Clips => [.. States.Select(ClipOf).OfType<MotionClip>().Distinct()];

    internal virtual AnimationState[] States => states;

    /// <summary>The name hash of the default state.</summary>
    internal virtual int DefaultState { get; }

    internal virtual MotionClip? ClipOf(AnimationState state) => state.Clip;

    internal AnimationState? Find(int hash)
    {
        foreach (AnimationState state in States)
        {
            if (state.Hash == hash)
                return state;
        }

        return null;
    }

    internal override EngineObject CopyAsset() => new AnimationController(states, DefaultState) { Name = Name + "(Clone)" };
}

/// <summary>A state of a controller: a clip and its playback speed. Animators identify it by the hash of its name.</summary>
internal sealed record AnimationState(string Name, MotionClip? Clip, float Speed)
{
    public int Hash { get; } = NameHash.Of(Name);
}
