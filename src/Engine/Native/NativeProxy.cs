namespace Engine.Native;

/// <summary>The base class for callbacks from native code. Give the subclass public methods named like those of the native interface.</summary>
public abstract class NativeProxy
{
    /// <summary>Creates a proxy for the named native interface.</summary>
    protected NativeProxy(string interfaceName) => InterfaceName = interfaceName;

    /// <summary>The name of the native interface that this proxy implements.</summary>
    public string InterfaceName { get; }

    /// <summary>Called by native code, on its own thread. If the method is missing or throws, prints the error and returns the default value.</summary>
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
