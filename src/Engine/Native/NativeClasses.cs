using System.Collections.Concurrent;

namespace Engine.Native;

/// <summary>The registry of managed classes that stand in for native ones.</summary>
internal sealed class NativeClasses
{
    private readonly ConcurrentDictionary<string, Func<object>> factories = new();
    private readonly ConcurrentDictionary<string, Lazy<NativeObject>> shared = new();

    public NativeObject? Activity { get; set; }

    public void Register(string className, Func<object> create) => factories[className] = create;

    public NativeObject Create(string className) => new(className, Make(className), isShared: false);

    public NativeObject Class(string className) =>
        shared.GetOrAdd(className,
            static (name, classes) => new(() => new(name, classes.Make(name), isShared: true), LazyThreadSafetyMode.PublicationOnly),
            this).Value;

    private object Make(string className)
    {
        if (!factories.TryGetValue(className, out Func<object>? create))
            throw new NativeException($"There is no native class {className}.");
        try
        {
            return create();
        }
        catch (Exception e) when (e is not NativeException)
        {
            throw new NativeException($"{className} could not be created: {e.Message}", e);
        }
    }
}
