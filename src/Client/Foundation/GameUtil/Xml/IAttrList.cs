namespace QUON.GameUtil.XML;

/// <summary>The attributes of a start tag in their order. They hold during the callback only.</summary>
public interface IAttrList
{
    int Length { get; }

    bool IsEmpty { get; }

    /// <summary>Copies.</summary>
    string[] Names { get; }

    /// <summary>Copies.</summary>
    string[] Values { get; }

    string GetName(int i);

    string GetValue(int i);

    /// <summary>The value of the first attribute of that name.</summary>
    string? GetValue(string name);
}
