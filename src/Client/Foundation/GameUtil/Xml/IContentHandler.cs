namespace QUON.GameUtil.XML;

/// <summary>Hears what a <see cref="SmallXmlParser"/> reads.</summary>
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
