using Engine.Application;

namespace Engine.Scene;

/// <summary>Content without a place: an asset of stored values. Derive from it for settings, banks and tables.</summary>
public class DataObject : EngineObject
{
    /// <summary>Only made through <see cref="Create{T}"/>, loading and cloning.</summary>
    protected DataObject() { }

    /// <summary>A new one with its first values.</summary>
    public static T Create<T>() where T : DataObject => (T)Create(typeof(T));

    /// <summary>The same for a type known at run time.</summary>
    public static DataObject Create(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        DataObject made = Make(type);
        made.Loaded();
        return made;
    }

    /// <summary>All stored values are in place.</summary>
    protected virtual void OnLoaded() { }

    internal static DataObject Make(Type type)
    {
        if (!typeof(DataObject).IsAssignableFrom(type) || type.IsAbstract)
            throw new ArgumentException($"{type.FullName} is no data object.", nameof(type));
        return (DataObject)StoredPlan.Of(type).Make();
    }

    internal void Loaded()
    {
        try
        {
            OnLoaded();
        }
        catch (Exception e)
        {
            Log.Exception(e, this);
        }
    }

    internal override EngineObject CopyAsset()
    {
        DataObject copy = Make(GetType());
        copy.Name = Name + "(Clone)";
        StoredPlan.Of(GetType()).Copy(this, copy);
        copy.Loaded();
        return copy;
    }
}
