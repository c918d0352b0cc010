namespace QUON.GameUtil.XML;

/// <summary>A parse error with its line and column.</summary>
public class SmallXmlParserException(string msg, int line, int column) : SystemException($"{msg}. At ({line},{column})")
{
    public int Line { get; } = line;

    public int Column { get; } = column;
}
