namespace QUON.GameUtil.XML;

/// <summary>A no-op base for handlers that need only some of the callbacks.</summary>
public class DefaultHandler : IContentHandler
{
    public virtual void OnStartParsing(SmallXmlParser parser) { }

    public virtual void OnEndParsing(SmallXmlParser parser) { }

    public virtual void OnStartElement(string name, IAttrList attrs) { }

    public virtual void OnEndElement(string name) { }

    public virtual void OnProcessingInstruction(string name, string text) { }

    public virtual void OnChars(string text) { }

    public virtual void OnIgnorableWhitespace(string text) { }
}
