using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A trigger and a shape that overlaps it. The pairs of a frame are sorted, so that two frames can be compared in one pass.</summary>
internal struct TriggerPair(Shape3D trigger, Shape3D other) : IComparable<TriggerPair>
{
    private readonly int triggerLife = trigger.Owner!.Life, otherLife = other.Owner!.Life;
    private bool isTriggerTold, isOtherTold;

    public readonly int CompareTo(TriggerPair pair)
    {
        int order = trigger.InstanceId.CompareTo(pair.Trigger.InstanceId);
        return order != 0 ? order : other.InstanceId.CompareTo(pair.Other.InstanceId);
    }

    /// <summary>Whether this is the same overlap as in the previous frame, and not that of an object that was pooled in between.</summary>
    public readonly bool Continues(in TriggerPair earlier) => triggerLife == earlier.triggerLife && otherLife == earlier.otherLife;

    /// <summary>Tells both objects that the overlap has begun, unless a listener has just removed one of them.</summary>
    public void Enter()
    {
        if (isTriggerTold || isOtherTold || !IsPresent(trigger, triggerLife) || !IsPresent(other, otherLife))
            return;
        isTriggerTold = true;
        Tell(trigger, triggerLife, other, static (listener, shape) => listener.TriggerEntered(shape));
        isOtherTold = !trigger.IsRemoved && Tell(other, otherLife, trigger, static (listener, shape) => listener.TriggerEntered(shape));
    }

    /// <summary>Tells those that the overlap has ended who were told that it began.</summary>
    public readonly void Leave()
    {
        if (isTriggerTold)
            Tell(trigger, triggerLife, other, static (listener, shape) => listener.TriggerLeft(shape));
        if (isOtherTold)
            Tell(other, otherLife, trigger, static (listener, shape) => listener.TriggerLeft(shape));
    }

    private readonly Shape3D Trigger => trigger;

    private readonly Shape3D Other => other;

    private static bool IsPresent(Shape3D shape, int life) => shape is { IsAwake: true, IsPendingDestroy: false } && shape.Owner!.Life == life;

    private static bool Tell(Shape3D own, int life, Shape3D other, Action<ITriggerListener, Shape3D> call)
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
