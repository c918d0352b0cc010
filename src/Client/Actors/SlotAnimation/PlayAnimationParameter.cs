using Engine.Application;

namespace SlotAnimUtil;

/// <summary>Invoked when another request replaces an animation. The natural end of a clip is not reported, so <c>isFinished</c> is always false.</summary>
public delegate void OnAnimationEnd(string modelName, string? animationName, bool isFinished);

/// <summary>A request to <see cref="SlotAnimControl.PlayAnimation"/>.</summary>
public struct PlayAnimationParameter(string? name, float transitionSeconds, float speed, bool restart, bool playLastFrame, OnAnimationEnd? onEnd)
{
    public string? name = name;
    public float transitionSeconds = transitionSeconds;
    public float speed = speed;
    public bool restart = restart;
    public bool playLastFrame = playLastFrame;
    public OnAnimationEnd? onEnd = onEnd;

    public void Clear() => this = Default(null);

    /// <summary>Invokes the callback and drops it from this value; copies keep theirs. An exception from the callback is logged.</summary>
    public void End(string modelName, bool isFinished)
    {
        OnAnimationEnd? callback = onEnd;
        onEnd = null;
        try
        {
            callback?.Invoke(modelName, name, isFinished);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal static PlayAnimationParameter Default(string? name) =>
        new(name, transitionSeconds: 0.15f, speed: 1, restart: false, playLastFrame: false, onEnd: null);
}
