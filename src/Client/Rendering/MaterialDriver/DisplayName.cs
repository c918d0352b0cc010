/// <summary>The label under which tools show a field.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class DisplayName(string value) : Attribute
{
    public string Value { get; } = value;

    public override string ToString() => Value;
}
