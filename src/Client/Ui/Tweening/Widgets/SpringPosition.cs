using Engine.Application;
using Engine.Scene;

/// <summary>Draws an object to a place, fast at first and ever slower.</summary>
public sealed class SpringPosition : StageBehaviour
{
    public Vector3 target;
    public float strength = 10;
    public bool worldSpace;
    public bool ignoreTimeScale;
    public bool updateScrollView;
    public Action? onFinished;
    public SceneObject? eventReceiver;
    /// <summary>The method of <see cref="eventReceiver"/> that is told the end.</summary>
    public string? callWhenFinished;

    // A squared distance; 0 until the first step.
    private float threshold;

    /// <summary>The one whose end is being told.</summary>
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
        ArgumentNullException.ThrowIfNull(go);
        SpringPosition spring = ObjectCommon.GetOrAddComponent<SpringPosition>(go)!;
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
        Place = Vector3.Lerp(Place, target, Share(strength, delta));
        if (Vector3.DistanceSquared(target, Place) > threshold)
            return;
        Place = target;
        // Before the callback, which may start it anew.
        Enabled = false;
        TellEnd();
    }

    /// <summary>The part of the way that is covered in a time, a thousandth of a second after the other.</summary>
    internal static float Share(float strength, float delta)
    {
        float perStep = Math.Clamp(strength * 0.001f, 0, 1), share = 0;
        for (int steps = (int)MathF.Round(Math.Min(delta, 1) * 1000); steps > 0; steps--)
            share += perStep * (1 - share);
        return share;
    }

    private void TellEnd()
    {
        current = this;
        try
        {
            onFinished?.Invoke();
            if (eventReceiver != null && !string.IsNullOrEmpty(callWhenFinished))
                eventReceiver.Call(callWhenFinished, this);
        }
        finally
        {
            current = null;
        }
    }
}
