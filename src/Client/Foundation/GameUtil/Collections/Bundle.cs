using System.Collections;

namespace QUON.GameUtil.Collections;

/// <summary>A bag of named values of any type. It never stores null.</summary>
public class Bundle
{
    private readonly Dictionary<string, object> values = [];

    public bool Contains(string key) => values.ContainsKey(key);

    /// <summary>Whether the key holds a <typeparamref name="T"/>. Values are not converted: an int is not a long.</summary>
    public bool Contains<T>(string key) => values.TryGetValue(key, out object? value) && value is T;

    public T? GetValue<T>(string key) => values.TryGetValue(key, out object? value) && value is T typed ? typed : default;

    /// <summary>Sets the value; null removes the key.</summary>
    public Bundle SetValue<T>(string key, T? val)
    {
        values.Remove(key);
        if (val != null)
            values.Add(key, val);
        return this;
    }

    public Bundle RemoveValue(string key)
    {
        values.Remove(key);
        return this;
    }

    public void Clear() => values.Clear();

    public override string ToString() => $"[Bundle] : {{{string.Join(", ", values.Select(pair => $"{pair.Key}:{Text(pair.Value)}"))}}}";

    private static string Text(object value) => value is IEnumerable list and not string
        ? $"[{string.Join(", ", list.Cast<object?>().Select(DefaultText.Of))}]"
        : DefaultText.Of(value);
}
