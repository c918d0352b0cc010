using Engine.Application;

namespace Engine.Scene;

/// <summary>An asset that consists only of stored values. Derive from it for settings, banks and tables.</summary>
public class DataObject : EngineObject
{
    /// <summary>Instances come from <see cref="Create{T}"/>, loading or cloning; don't construct them directly.</summary>
    protected DataObject() { }

    /// <summary>Creates an instance with its default values and calls <see cref="OnLoaded"/>.</summary>
    public static T Create<T>() where T : DataObject => (T)Create(typeof(T));

    /// <summary>Creates an instance of <paramref name="type"/> and calls <see cref="OnLoaded"/>. Throws unless the type is a concrete data object.</summary>
    public static DataObject Create(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        DataObject made = Make(type);
        made.Loaded();
        return made;
    }

    /// <summary>Called after creation, loading or cloning, once all stored values are set. An exception is logged.</summary>
    protected virtual void OnLoaded() { }

    internal static DataObject Make(Type type)
    {
        if (!typeof(DataObject).IsAssignableFrom(type) || type.IsAbstract)
            throw new ArgumentException($"{type.FullName} is not a concrete DataObject class.", nameof(type));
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
