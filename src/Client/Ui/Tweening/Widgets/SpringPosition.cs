using Engine.Application;
using Engine.Scene;

/// <summary>Moves an object to a target position, slowing down exponentially.</summary>
public sealed class SpringPosition : StageBehaviour
{
    public Vector3 target;
    public float strength = 10;
    public bool worldSpace;
    public bool ignoreTimeScale;
    public bool updateScrollView;
    public Action? onFinished;
    public SceneObject? eventReceiver;
    /// <summary>The name of the method that is called on <see cref="eventReceiver"/> on arrival.</summary>
    public string? callWhenFinished;

    // The squared distance within which the object snaps to the target; 0 until the first step.
    private float threshold;

    /// <summary>The spring whose completion callbacks are running; otherwise null.</summary>
    public static SpringPosition? current { get; private set; }

    private Vector3 Place
    {
        get => worldSpace ? Transform.Position : Transform.LocalPosition;
        set
        {
            if (worldSpace)
                Transform.Position = value;
            else
                Transform.LocalPosition = value;
        }
    }

    public static SpringPosition Begin(SceneObject go, Vector3 pos, float strength)
    {
        SpringPosition spring = ObjectCommon.GetOrAddComponent<SpringPosition>(go) ?? throw new ArgumentNullException(nameof(go));
        spring.target = pos;
        spring.strength = strength;
        spring.onFinished = null;
        spring.Enabled = true;
        return spring;
    }

    protected override void OnEnabled() => threshold = 0;

    protected override void OnFrame()
    {
        float delta = ignoreTimeScale ? RealTime.deltaTime : Time.Delta;
        if (threshold == 0)
            threshold = Vector3.DistanceSquared(target, Place) * (worldSpace ? 0.001f : 0.00001f);
        Place = Vector3.Lerp(Place, target, LerpFactor(strength, delta));
        if (Vector3.DistanceSquared(target, Place) > threshold)
            return;
        Place = target;
        // Disable before the callback, which may restart the spring.
        Enabled = false;
        NotifyFinished();
    }

    /// <summary>The fraction of the remaining distance covered in delta seconds, integrated in steps of 1 ms.</summary>
    internal static float LerpFactor(float strength, float delta)
    {
        float perStep = Math.Clamp(strength * 0.001f, 0, 1), factor = 0;
        for (int steps = (int)MathF.Round(Math.Min(delta, 1) * 1000); steps > 0; steps--)
            factor += perStep * (1 - factor);
        return factor;
    }

    private void NotifyFinished()
    {
        current = this;
        Callbacks.Run(ref onFinished);
        if (eventReceiver != null && !string.IsNullOrEmpty(callWhenFinished))
            eventReceiver.Call(callWhenFinished, this);
        current = null;
    }
}
