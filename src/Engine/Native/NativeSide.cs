using Engine.Application;

namespace Engine.Native;

/// <summary>The classes of the machine's own side, known by name.</summary>
public static class NativeSide
{
    private static readonly NativeClasses none = new();

    /// <summary>The object that stands for the running program there.</summary>
    public static NativeObject? Activity
    {
        get => Classes.Activity;
        set => Living.Activity = value;
    }

    private static NativeClasses Classes => Module<NativeClasses>.OrNull ?? none;

    private static NativeClasses Living => Module<NativeClasses>.OrNull ?? throw new InvalidOperationException("There is no world yet.");

    /// <summary>Says what stands in for a class.</summary>
    public static void Register(string className, Func<object> create)
    {
        ArgumentException.ThrowIfNullOrEmpty(className);
        ArgumentNullException.ThrowIfNull(create);
        Living.Register(className, create);
    }

    /// <summary>A new object of a class.</summary>
    public static NativeObject Create(string className)
    {
        ArgumentNullException.ThrowIfNull(className);
        return Classes.Create(className);
    }

    /// <summary>The class itself, for its static methods; everybody gets the same.</summary>
    public static NativeObject Class(string className)
    {
        ArgumentNullException.ThrowIfNull(className);
        return Classes.Class(className);
    }
}
