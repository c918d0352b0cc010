namespace QUON.GameUtil.XML;

/// <summary>Receives the parse events of a <see cref="SmallXmlParser"/>.</summary>
public interface IContentHandler
{
    void OnStartParsing(SmallXmlParser parser);

    void OnEndParsing(SmallXmlParser parser);

    void OnStartElement(string name, IAttrList attrs);

    void OnEndElement(string name);

    void OnProcessingInstruction(string name, string text);

    void OnChars(string text);

    void OnIgnorableWhitespace(string text);
}
