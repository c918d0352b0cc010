using Engine.Application;

/// <summary>A plain object of which there is one, made on first use by whichever thread comes first.</summary>
public class SingletonBase<T> where T : class, new()
{
    private static readonly Lock syslock = new();
    private static volatile T? _instance;

    static SingletonBase() => App.Ended += static () => _instance = null;

    public static T GetInstance()
    {
        if (_instance is { } present)
            return present;
        lock (syslock)
            return _instance ??= new T();
    }
}
