/// <summary>A statement can't be read.</summary>
public sealed class ReversePolishException(string message, string statement, int index) : Exception(message)
{
    public string statement { get; } = statement;

    /// <summary>Where in the statement; -1 when its end is what is wrong.</summary>
    public int index { get; } = index;
}
