namespace Engine.Native;

/// <summary>What the native side calls back: derive a class with public methods named like those of the interface.</summary>
public abstract class NativeProxy
{
    /// <summary>Takes the name of the native interface.</summary>
    protected NativeProxy(string interfaceName) => InterfaceName = interfaceName;

    /// <summary>The native interface that it stands for.</summary>
    public string InterfaceName { get; }

    /// <summary>Called by the native side, on its own thread. An error in the method gives the default value.</summary>
    public T? Invoke<T>(string method, params object?[] arguments)
    {
        arguments ??= [null];
        try
        {
            if (NativeCalls.Find(GetType(), method, arguments) is not { } found)
                throw new MissingMethodException($"{GetType().Name} has no public method {method}({NativeCalls.Describe(arguments)}).");
            return (T?)NativeCalls.Run(found, this, arguments);
        }
        catch (Exception e)
        {
            Console.Out.WriteLine($"{InterfaceName}.{method}: {e}");
            return default;
        }
    }
}
