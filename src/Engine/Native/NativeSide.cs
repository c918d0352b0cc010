namespace Engine.Native;

/// <summary>The classes of the machine's own side, known by name.</summary>
public static class NativeSide
{
    /// <summary>The object that stands for the running program there.</summary>
    public static NativeObject? Activity { get; set; }

    /// <summary>Says what stands in for a class.</summary>
    public static void Register(string className, Func<object> create) { }

    /// <summary>A new object of a class.</summary>
    public static NativeObject Create(string className) => throw new NativeException($"There is no native class {className}.");

    /// <summary>The class itself, for its static methods; everybody gets the same.</summary>
    public static NativeObject Class(string className) => throw new NativeException($"There is no native class {className}.");
}
