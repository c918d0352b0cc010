namespace QUON.GameUtil.XML;

/// <summary>A document that the reader refuses, and where.</summary>
public class SmallXmlParserException(string msg, int line, int column) : SystemException($"{msg}. At ({line},{column})")
{
    public int Line { get; } = line;

    public int Column { get; } = column;
}
