using Engine.Application;

namespace Engine.Scene;

/// <summary>The base class of scene objects, components and assets. Main thread only.</summary>
/// <remarks>
/// A destroyed object compares equal to null with <c>==</c>. <c>is null</c>, <c>?.</c> and <c>??</c> don't detect destruction, unless
/// <see cref="EngineObjectExtensions.OrNull"/> comes before them.
/// </remarks>
public abstract class EngineObject : IJsonIgnored
{
    private static int lastId;

    private string name = "";

    private protected EngineObject()
    {
        // Throws if no host is running and, in debug builds, off the main thread.
        _ = Module<SceneTree>.Current;
        InstanceId = Interlocked.Increment(ref lastId);
    }

    /// <summary>The object's name. A component shares the name of its scene object.</summary>
    public string Name
    {
        get => NameOwner.name;
        set
        {
            MainQueue.AssertMainThread();
            NameOwner.name = value ?? "";
        }
    }

    /// <summary>An id that is unique in the process and increases in creation order.</summary>
    public int InstanceId { get; }

    /// <summary>True if the value is neither null nor a destroyed engine object. For generic code, where the overloaded <c>==</c> doesn't apply.</summary>
    public static bool IsAlive([NotNullWhen(true)] object? value) => value is EngineObject o ? !o.IsPendingDestroy : value is not null;

    /// <summary>Destroys an object at the end of the frame. It compares equal to null at once, or after <paramref name="delay"/> game seconds.</summary>
    /// <remarks>Null and already destroyed objects are ignored. Destroying a scene object also destroys its components and descendants.</remarks>
    public static void Destroy(EngineObject? value, float delay = 0)
    {
        if (value is null || value.IsPendingDestroy)
            return;
        Module<SceneTree>.Current.Destroy(value, delay);
    }

    /// <summary>Destroys an object immediately, running its hooks before returning. Null is ignored.</summary>
    public static void DestroyNow(EngineObject? value)
    {
        if (value is null || value.IsRemoved)
            return;
        Module<SceneTree>.Current.DestroyNow(value);
    }

    /// <summary>Clones an asset, or a scene object with its descendants, keeping the local pose. Cloning a component clones its whole object.</summary>
    /// <remarks>The caller owns the clone. Throws <see cref="ArgumentNullException"/> if the original is null or destroyed.</remarks>
    public static T Clone<T>(T original, Transform? parent = null) where T : EngineObject => Cloner.Clone(original, parent, null);

    /// <summary>Clones a scene object with its descendants and places it at a world position and rotation. The caller owns the clone.</summary>
    public static T Clone<T>(T original, Vector3 position, Quaternion rotation, Transform? parent = null) where T : EngineObject =>
        Cloner.Clone(original, parent, (position, rotation));

    /// <summary>Reference equality, except that a destroyed object equals null.</summary>
    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || (a is null ? b!.IsPendingDestroy : b is null && a.IsPendingDestroy);

    /// <summary>Reference inequality, except that a destroyed object equals null.</summary>
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    /// <summary>Strict reference equality, so that a destroyed object still works as a dictionary key.</summary>
    public sealed override bool Equals(object? obj) => ReferenceEquals(this, obj);

    /// <summary>Returns <see cref="InstanceId"/>.</summary>
    public sealed override int GetHashCode() => InstanceId;

    /// <inheritdoc/>
    public override string ToString() => IsPendingDestroy ? "null" : $"{Name} ({GetType().Name})";

    /// <summary>True from the moment the object compares equal to null. Its members keep working until <see cref="IsRemoved"/> is set.</summary>
    internal bool IsPendingDestroy { get; private protected set; }

    /// <summary>True once destruction is complete; <see cref="ThrowIfDestroyed"/> throws from then on.</summary>
    internal bool IsRemoved { get; private protected set; }

    /// <summary>This object's clone while its hierarchy is being cloned; otherwise null.</summary>
    internal EngineObject? Copy { get; set; }

    private protected virtual EngineObject NameOwner => this;

    internal virtual void MarkPendingDestroy() => IsPendingDestroy = true;

    /// <summary>Completes destruction. Assets override it to release their resources.</summary>
    internal virtual void Remove()
    {
        IsPendingDestroy = IsRemoved = true;
    }

    /// <summary>Clones an asset; overridden by the asset types that support cloning.</summary>
    internal virtual EngineObject CopyAsset() => throw new NotSupportedException($"A {GetType().Name} can't be cloned.");

    /// <summary>Guard for members that need a live object. Debug builds also check for the main thread.</summary>
    internal void ThrowIfDestroyed()
    {
        MainQueue.AssertMainThread();
        if (IsRemoved)
            throw new DestroyedException(GetType(), Name);
    }
}
