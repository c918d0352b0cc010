using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A trigger and a shape that overlaps it. The pairs of a frame are sorted, so that two frames can be compared in one pass.</summary>
internal struct TriggerPair(Shape3D trigger, Shape3D other) : IComparable<TriggerPair>
{
    private readonly int triggerLife = trigger.Owner!.Life, otherLife = other.Owner!.Life;
    private bool isTriggerNotified, isOtherNotified;

    public readonly int CompareTo(TriggerPair pair)
    {
        int order = trigger.InstanceId.CompareTo(pair.Trigger.InstanceId);
        return order != 0 ? order : other.InstanceId.CompareTo(pair.Other.InstanceId);
    }

    /// <summary>False if one of the objects has been deactivated since the previous frame, as pools do. Then this is a new overlap.</summary>
    public readonly bool Continues(in TriggerPair earlier) => triggerLife == earlier.triggerLife && otherLife == earlier.otherLife;

    /// <summary>Notifies both objects that the overlap has begun, unless another listener has just removed one of them.</summary>
    public void Enter()
    {
        if (isTriggerNotified || isOtherNotified || !IsPresent(trigger, triggerLife) || !IsPresent(other, otherLife))
            return;
        isTriggerNotified = true;
        Notify(trigger, triggerLife, other, static (listener, shape) => listener.TriggerEntered(shape));
        isOtherNotified = !trigger.IsRemoved && Notify(other, otherLife, trigger, static (listener, shape) => listener.TriggerEntered(shape));
    }

    /// <summary>Notifies the objects that were notified of the start that the overlap has ended.</summary>
    public readonly void Leave()
    {
        if (isTriggerNotified)
            Notify(trigger, triggerLife, other, static (listener, shape) => listener.TriggerLeft(shape));
        if (isOtherNotified)
            Notify(other, otherLife, trigger, static (listener, shape) => listener.TriggerLeft(shape));
    }

    private readonly Shape3D Trigger => trigger;

    private readonly Shape3D Other => other;

    private static bool IsPresent(Shape3D shape, int life) => shape.OrNull() is { IsAwake: true } && shape.Owner!.Life == life;

    private static bool Notify(Shape3D own, int life, Shape3D other, Action<ITriggerListener, Shape3D> call)
    {
        if (own.Owner is not { ActiveInTree: true, IsRemoved: false } owner || owner.Life != life)
            return false;
        foreach (ITriggerListener listener in owner.GetAll<ITriggerListener>())
        {
            if (!EngineObject.IsAlive(listener))
                continue;
            try
            {
                call(listener, other);
            }
            catch (Exception e)
            {
                Log.Exception(e, listener);
            }
        }

        return true;
    }
}
