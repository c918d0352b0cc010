using Engine.Application;

namespace Engine.Scene;

/// <summary>The root of scene objects, components and assets. A destroyed one equals null.</summary>
public abstract class EngineObject : IOutsideJson
{
    private static int lastId;

    private string name = "";

    private protected EngineObject()
    {
        // Throws on another thread, and without a world.
        _ = Module<SceneTree>.Current;
        InstanceId = Interlocked.Increment(ref lastId);
    }

    /// <summary>Its name; a component has that of its object.</summary>
    public string Name
    {
        get => NameOwner.name;
        set
        {
            MainQueue.DemandMainThread();
            NameOwner.name = value ?? "";
        }
    }

    /// <summary>A number that no other object of this process has; it rises with every new one.</summary>
    public int InstanceId { get; }

    /// <summary>Whether a value is there and, if it can be destroyed, is not. For code that doesn't know the type.</summary>
    public static bool IsAlive([NotNullWhen(true)] object? value) => value is EngineObject o ? !o.IsPendingDestroy : value is not null;

    /// <summary>Destroys at the end of the frame, after a delay in game seconds. It equals null from then on.</summary>
    public static void Destroy(EngineObject? value, float delay = 0)
    {
        if (value is null || value.IsPendingDestroy)
            return;
        Module<SceneTree>.Current.Destroy(value, delay);
    }

    /// <summary>Destroys within the call.</summary>
    public static void DestroyNow(EngineObject? value)
    {
        if (value is null || value.IsRemoved)
            return;
        Module<SceneTree>.Current.DestroyNow(value);
    }

    /// <summary>A copy with all that stands below; its local pose is kept.</summary>
    public static T Clone<T>(T original, Transform? parent = null) where T : EngineObject => Cloner.Clone(original, parent, null);

    /// <summary>A copy at a place in the world.</summary>
    public static T Clone<T>(T original, Vector3 position, Quaternion rotation, Transform? parent = null) where T : EngineObject =>
        Cloner.Clone(original, parent, (position, rotation));

    /// <summary>Whether both are the same; a destroyed one equals null.</summary>
    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || (a is null ? b!.IsPendingDestroy : b is null && a.IsPendingDestroy);

    /// <summary>Whether they are not the same.</summary>
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    /// <summary>Identity: a destroyed key is still found in a map.</summary>
    public sealed override bool Equals(object? obj) => ReferenceEquals(this, obj);

    /// <summary>By identity.</summary>
    public sealed override int GetHashCode() => InstanceId;

    /// <inheritdoc/>
    public override string ToString() => IsPendingDestroy ? "null" : $"{Name} ({GetType().Name})";

    /// <summary>Destroyed for everybody who asks, though its members may still work.</summary>
    internal bool IsPendingDestroy { get; private protected set; }

    /// <summary>Gone: members that reach the engine throw.</summary>
    internal bool IsRemoved { get; private protected set; }

    /// <summary>While a tree is cloned: the copy of this object.</summary>
    internal EngineObject? Copy { get; set; }

    private protected virtual EngineObject NameOwner => this;

    internal virtual void Doom() => IsPendingDestroy = true;

    /// <summary>Takes it out of the world; assets give back what they hold.</summary>
    internal virtual void Remove()
    {
        IsPendingDestroy = IsRemoved = true;
    }

    /// <summary>A copy of an asset.</summary>
    internal virtual EngineObject CopyAsset() => throw new NotSupportedException($"A {GetType().Name} can't be cloned.");

    /// <summary>Called by every member that reaches the engine.</summary>
    internal void ThrowIfDestroyed()
    {
        MainQueue.DemandMainThread();
        if (IsRemoved)
            throw new DestroyedException(GetType(), Name);
    }
}
