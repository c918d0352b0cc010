/// <summary>A syntax error in a <see cref="ReversePolish"/> formula.</summary>
public sealed class ReversePolishException(string message, string statement, int index) : Exception(message)
{
    public string statement { get; } = statement;

    /// <summary>The position of the error in the statement; -1 if the statement ends too early.</summary>
    public int index { get; } = index;
}
