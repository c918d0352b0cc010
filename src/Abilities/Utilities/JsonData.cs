namespace GAS.General;

/// <summary>A serialized polymorphic object: its full class name, and its public fields as JSON.</summary>
[Stored]
public class JsonData
{
    public string Type = "";
    public string Data = "";

    /// <summary>Serializes an object together with its class name.</summary>
    internal static JsonData Of(object value) => new() { Type = value.GetType().FullName!, Data = Json.Write(value) };

    /// <summary>Deserializes a new instance. Content may only name one of the candidate types; any other name is logged and returns null.</summary>
    internal T? Deserialize<T>(Type[] candidates, string defaultName = "") where T : class
    {
        string name = string.IsNullOrEmpty(Type) ? defaultName : Type;
        if (Array.Find(candidates, candidate => candidate.FullName == name) is { } type)
            return (string.IsNullOrEmpty(Data) ? Activator.CreateInstance(type) : Json.Read(type, Data)) as T;
        Log.Error($"[MIR] {typeof(T).Name} SonType not found: {name}");
        return null;
    }
}
