namespace GAS.General;

/// <summary>An object whose class only the content knows: the full class name, and its public fields as JSON.</summary>
[Stored]
public class JsonData
{
    public string Type = "";
    public string Data = "";

    /// <summary>Writes an object down.</summary>
    internal static JsonData Of(object value) => new() { Type = value.GetType().FullName!, Data = Json.Write(value) };

    /// <summary>Makes the object anew. Its class is looked for among the given ones only, whatever the content names.</summary>
    internal T? Make<T>(Type[] candidates, string defaultName = "") where T : class
    {
        string name = string.IsNullOrEmpty(Type) ? defaultName : Type;
        if (Array.Find(candidates, candidate => candidate.FullName == name) is { } type)
            return (string.IsNullOrEmpty(Data) ? Activator.CreateInstance(type) : Json.Read(type, Data)) as T;
        Log.Error($"[MIR] {typeof(T).Name} SonType not found: {name}");
        return null;
    }
}
