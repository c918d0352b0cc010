using Engine.Application;

namespace Engine.Native;

/// <summary>The bridge to platform classes, which are looked up by name. On desktops, registered managed classes stand in for them.</summary>
public static class NativeSide
{
    private static readonly NativeClasses none = new();

    /// <summary>The native object that represents the running application; null until it is set.</summary>
    public static NativeObject? Activity
    {
        get => Classes.Activity;
        set => RequiredClasses.Activity = value;
    }

    private static NativeClasses Classes => Module<NativeClasses>.OrNull ?? none;

    private static NativeClasses RequiredClasses => Module<NativeClasses>.OrNull ?? throw new InvalidOperationException("No host is running.");

    /// <summary>Registers the factory for a native class name, replacing any previous one. Throws if no host is running.</summary>
    public static void Register(string className, Func<object> create)
    {
        ArgumentException.ThrowIfNullOrEmpty(className);
        ArgumentNullException.ThrowIfNull(create);
        RequiredClasses.Register(className, create);
    }

    /// <summary>Creates an instance, which the caller disposes. Throws <see cref="NativeException"/> if the class is unknown or its factory fails.</summary>
    public static NativeObject Create(string className)
    {
        ArgumentNullException.ThrowIfNull(className);
        return Classes.Create(className);
    }

    /// <summary>Returns the shared handle for a class's static methods. Throws <see cref="NativeException"/> for an unknown class.</summary>
    public static NativeObject Class(string className)
    {
        ArgumentNullException.ThrowIfNull(className);
        return Classes.Class(className);
    }
}
