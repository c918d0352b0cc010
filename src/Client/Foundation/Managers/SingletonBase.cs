using Engine.Application;

/// <summary>A plain object of which there is one, made on first use by whichever thread comes first.</summary>
public class SingletonBase<T> where T : class, new()
{
    private static readonly Lock creation = new();
    private static volatile T? current;

    static SingletonBase() => App.Ended += static () => current = null;

    public static T GetInstance()
    {
        if (current is { } present)
            return present;
        lock (creation)
            return current ??= new T();
    }
}
