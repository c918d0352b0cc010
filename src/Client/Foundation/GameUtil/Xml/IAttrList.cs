namespace QUON.GameUtil.XML;

/// <summary>The attributes of a start tag in document order. Valid only during the callback.</summary>
public interface IAttrList
{
    int Length { get; }

    bool IsEmpty { get; }

    /// <summary>A new array of the names.</summary>
    string[] Names { get; }

    /// <summary>A new array of the values.</summary>
    string[] Values { get; }

    string GetName(int i);

    string GetValue(int i);

    /// <summary>The value of the first attribute of that name, or null.</summary>
    string? GetValue(string name);
}
