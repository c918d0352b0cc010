using System.Security;

namespace QUON.GameUtil.XML;

/// <summary>Parses XML into a <see cref="SecurityElement"/> tree.</summary>
public class SecurityParser : SmallXmlParser, IContentHandler
{
    private readonly Stack<SecurityElement> open = new();
    private SecurityElement? top;
    private SecurityElement? root;

    public void LoadXml(string xml)
    {
        root = top = null;
        open.Clear();
        Parse(new StringReader(xml), this);
        root = top;
    }

    /// <summary>The root of the last document loaded; null when loading failed.</summary>
    public SecurityElement? ToXml() => root;

    public void OnStartParsing(SmallXmlParser parser) { }

    public void OnEndParsing(SmallXmlParser parser) { }

    public void OnStartElement(string name, IAttrList attrs)
    {
        var element = new SecurityElement(name);
        if (open.TryPeek(out SecurityElement? parent))
            parent.AddChild(element);
        else if (top == null)
            top = element;
        else
            throw Error("There is more than one root element.");
        open.Push(element);

        // SecurityElement stores escaped text and unescapes it when read.
        for (int i = 0; i < attrs.Length; i++)
            element.AddAttribute(attrs.GetName(i), SecurityElement.Escape(attrs.GetValue(i)));
    }

    public void OnEndElement(string name) => open.Pop();

    public void OnProcessingInstruction(string name, string text) { }

    /// <summary>Sets the current element's text; of several text nodes the last one wins.</summary>
    public void OnChars(string text)
    {
        if (!open.TryPeek(out SecurityElement? current))
            throw Error("There is text outside the root element.");
        current.Text = SecurityElement.Escape(text);
    }

    public void OnIgnorableWhitespace(string text) { }
}
