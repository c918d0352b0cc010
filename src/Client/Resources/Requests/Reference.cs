using Engine.Application;

namespace varn;

/// <summary>A reference-counted object: each <see cref="Retain"/> needs one <see cref="Release"/>.</summary>
public abstract class Reference
{
    public string? name { get; set; }

    public int refCount { get; set; }

    public virtual void Retain() => refCount++;

    public virtual void Release()
    {
        refCount--;
        if (refCount < 0)
            Log.Error($"Release: {name} refCount < 0");
    }

    public bool IsUnused() => refCount <= 0;
}
