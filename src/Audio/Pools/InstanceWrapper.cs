namespace Tovin.Extension;

/// <summary>A reference to a pooled object that is cut when the object is recycled, so that it cannot reach the next owner.</summary>
public class InstanceWrapper<T>(T? instance) : IRecyclable<T> where T : EngineObject
{
    private T? instance = instance;

    /// <summary>Null, with a log entry, once the object is recycled or destroyed.</summary>
    protected internal T? Instance => IsAvailable() ? instance : null;

    /// <summary>Like <see cref="Instance"/>, without the log entry.</summary>
    internal T? InstanceOrNull => IsAvailable(logWarning: false) ? instance : null;

    public bool IsAvailable(bool logWarning = true)
    {
        if (EngineObject.IsAlive(instance))
            return true;
        if (logWarning)
            LogInstanceIsNull();
        return false;
    }

    public virtual void UpdateInstance(T newInstance) => instance = newInstance;

    public virtual void Recycle() => instance = null;

    protected virtual void LogInstanceIsNull() => Log.Error(NuvoAudio.Utility.LogTitle + "The object that you are refering to is null.");
}
