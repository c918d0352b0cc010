/*
 * Exercises SmallXmlParser, SecurityParser and MiniParser with short documents. For the two event
 * parsers, a recorder turns each callback into a piece of text, and the joined pieces are compared
 * with one expected line that shows both order and content. Rejected documents are checked by
 * their exact message, including the position. SecurityParser is checked through the element tree
 * it builds, and AttrListImpl directly.
 */
using QUON.GameUtil.XML;

namespace Client.Tests.Foundation.GameUtil;

public sealed class XmlTests
{
    /// <summary>
    /// Text made up of white space alone arrives through OnIgnorableWhitespace, even after the root
    /// element; other text keeps its surrounding blanks. CDATA and comments do not split a run: "
    /// ", "&lt;]", "y" and " z" arrive as the single text " &lt;]y z".
    /// </summary>
    [Theory]
    [InlineData("<a x=\"1\" y='&quot;'/>", "<a x=1 y=\"> </a>")]
    [InlineData("<a>&lt;b&gt;&#65;&#x42;&#x1F600;</a>", "<a> '<b>AB😀' </a>")]
    [InlineData("<a> <b/> </a>\n", "<a> ws' ' <b> </b> ws' ' </a> ws'\n'")]
    [InlineData("<a> x </a>", "<a> ' x ' </a>")]
    [InlineData("<a> <![CDATA[<]]]>y<!-- - c --> z</a>", "<a> ' <]y z' </a>")]
    [InlineData("<?pi a?b?><?p?><a/>", "<?pi 'a?b'?> <?p ''?> <a> </a>")]
    public void SmallXmlParser_reports_events_in_document_order(string xml, string events)
    {
        var handler = new Recorder();
        new SmallXmlParser().Parse(new StringReader(xml), handler);
        Assert.Equal($"start {events} end", string.Join(' ', handler.Events));
    }

    /// <summary>
    /// The column counts the characters already consumed on the line, so the culprit is often the
    /// next one. In the first case the eight characters up to the closing quote of x have been
    /// read, which gives (1,8), and the y that follows lacks its blank.
    /// </summary>
    [Theory]
    [InlineData("<a x=\"1\"y=\"2\"/>", "Whitespace is expected.. At (1,8)")]
    [InlineData("<a>&nbsp;</a>", "General non-predefined entity reference is not supported in this parser.. At (1,9)")]
    [InlineData("<a>&#xD800;</a>", "Invalid character reference.. At (1,11)")]
    [InlineData("<a>\n</b>", "End tag mismatch: expected a but found b. At (2,4)")]
    [InlineData("<a><b>", "Insufficient close tag: b. At (1,6)")]
    [InlineData("<a><b x='", "Unexpected end of stream. Element stack content is a. At (1,9)")]
    [InlineData("<a x=1/>", "Invalid attribute value markup.. At (1,5)")]
    [InlineData("<a x 1/>", "Expected '=' but got 1. At (1,6)")]
    [InlineData("<!DOCTYPE a><a/>", "This parser does not support document type.. At (1,9)")]
    [InlineData("<a>&#1a;</a>", "Expected ';' but got a. At (1,7)")]
    [InlineData("<a><!-- -- --></a>", "'--' is not allowed inside comment markup.. At (1,11)")]
    [InlineData("<a><!-- --", "Unexpected end of stream. Element stack content is a. At (1,10)")]
    [InlineData("<a><![CDATA[x]]</a>", "Unexpected end of stream. Element stack content is a. At (1,19)")]
    [InlineData("<1/>", "XML name start character is expected.. At (1,1)")]
    public void SmallXmlParser_rejects_invalid_documents_and_stays_usable(string xml, string message)
    {
        var parser = new SmallXmlParser();
        Assert.Equal(message, Assert.Throws<SmallXmlParserException>(() => parser.Parse(new StringReader(xml), new DefaultHandler())).Message);
        // The same parser instance is used again on purpose: open elements or a position left over
        // from the failed document would disturb this second parse.
        var handler = new Recorder();
        parser.Parse(new StringReader("<a/>"), handler);
        Assert.Equal(["start", "<a>", "</a>", "end"], handler.Events);
    }

    [Fact]
    public void SecurityParser_builds_an_element_tree()
    {
        var parser = new SecurityParser();
        // Entities must be decoded exactly once: "&amp;amp;" becomes "&amp;" and "&amp;lt;"
        // becomes "&lt;", neither of which may be decoded further. The text after the child c
        // belongs to r.
        parser.LoadXml("<?xml version='1.0'?>\n<r k=\"&lt;&amp;amp;'&quot;\"><c>t</c>end &amp;lt; &lt;</r>\n");
        var root = parser.ToXml()!;
        Assert.Equal(("r", "<&amp;'\"", "end &lt; <"), (root.Tag, root.Attribute("k"), root.Text));
        Assert.Equal("t", Assert.IsType<System.Security.SecurityElement>(Assert.Single(root.Children!)).Text);

        // Text after the root, a second root and an unclosed root are refused. Each failure must
        // also drop the tree that was loaded before, so ToXml returns null.
        foreach (string refused in new[] { "<r/>text", "<r/><s/>", "<r>" })
        {
            Assert.Throws<SmallXmlParserException>(() => parser.LoadXml(refused));
            Assert.Null(parser.ToXml());
        }
    }

    /// <summary>
    /// MiniParser differs from SmallXmlParser: it reports no event for blank text, drops the line
    /// break inside an attribute value, passes over a document type and accepts a second root
    /// element. Its text runs also join across comments and CDATA, so "x", "y" and "]&lt;]" arrive
    /// together.
    /// </summary>
    [Theory]
    [InlineData("<a x='1' y=\"\n2&amp;\"><b/><c >t\t&#65;</c ></a>", "<a x=1 y=2&> <b> </b> <c> 't\tA' </c> </a>")]
    [InlineData("<?xml?><!-- <x> --><a> <b>x<!--c-->y<![CDATA[]<]]]></b><b></b></a>\r\n", "<a> <b> 'xy]<]' </b> <b> </b> </a>")]
    [InlineData("<!DOCTYPE a [ <!ELEMENT a (b)> ]><a><!----></a><b/>", "<a> </a> <b> </b>")]
    public void MiniParser_reports_events_in_document_order(string xml, string events)
    {
        var handler = new MiniRecorder();
        new MiniParser().Parse(new Characters(xml), handler);
        Assert.Equal($"start {events} end", string.Join(' ', handler.Events));
    }

    /// <summary>
    /// Columns count consumed characters here too: "No end tag" comes at column 6, once
    /// "&lt;a&gt;t&lt;b" has been read, because an element that already holds text may not open a
    /// child. The handler is null, so parsing must work without one.
    /// </summary>
    [Theory]
    [InlineData("<a>t<b/></a>", "No end tag @ (line = 1, col = 6)")]
    [InlineData("<a", "Unexpected EOF @ (line = 1, col = 2)")]
    [InlineData("<a><b></b>", "Unexpected EOF @ (line = 1, col = 10)")]
    [InlineData("<a><!-- >", "Unexpected EOF @ (line = 1, col = 9)")]
    [InlineData("x", "Expected element @ (line = 1, col = 1)")]
    [InlineData("<a>\n</b>", "Expected end tag 'a' but found 'b' @ (line = 2, col = 4)")]
    [InlineData("</a>", "Tag stack underflow @ (line = 1, col = 4)")]
    [InlineData("<a b></a>", "No '=' @ (line = 1, col = 5)")]
    [InlineData("<>", "Empty tag @ (line = 1, col = 2)")]
    [InlineData("<a>&nbsp;</a>", "Bad entity ref @ (line = 1, col = 9)")]
    [InlineData("<a>&#x;</a>", "Bad char ref @ (line = 1, col = 7)")]
    [InlineData("<a><!-x></a>", "Invalid comment @ (line = 1, col = 7)")]
    public void MiniParser_rejects_invalid_documents_with_their_position(string xml, string error) =>
        Assert.Equal(error, Assert.Throws<MiniParser.XMLError>(() => new MiniParser().Parse(new Characters(xml), null)).ToString());

    [Fact]
    public void Attributes_can_be_changed()
    {
        var attributes = new MiniParser.AttrListImpl(4);
        attributes.Add("a", "1");
        attributes.Add("b", "2");
        attributes.Add("a", "3");
        // The list now holds a twice. ChangeValue and GetValue act on the first match, so the
        // values become 4 and 3 and a lookup of a gives 4.
        attributes.ChangeValue("a", "4");
        attributes.Remove("b");
        attributes.Remove("missing");
        // Copying a list onto itself must keep its entries; clearing the target before reading the
        // source would lose them.
        attributes.CopyFrom(attributes);
        Assert.Equal(["4", "3"], new MiniParser.AttrListImpl(attributes).Values);
        Assert.Equal(("4", null), (attributes.GetValue("a"), attributes.GetValue("b")));
    }

    /// <summary>
    /// Attributes are read by index, which keeps their order and shows duplicates. The text is
    /// built during the callback, so the recorders do not hold on to the parser's list.
    /// </summary>
    private static string Tag(string name, IAttrList attributes) =>
        $"<{name}{string.Concat(Enumerable.Range(0, attributes.Length).Select(i => $" {attributes.GetName(i)}={attributes.GetValue(i)}"))}>";

    private sealed class Recorder : IContentHandler
    {
        public List<string> Events { get; } = [];

        public void OnStartParsing(SmallXmlParser parser) => Events.Add("start");
        public void OnEndParsing(SmallXmlParser parser) => Events.Add("end");
        public void OnStartElement(string name, IAttrList attrs) => Events.Add(Tag(name, attrs));
        public void OnEndElement(string name) => Events.Add($"</{name}>");
        public void OnProcessingInstruction(string name, string text) => Events.Add($"<?{name} '{text}'?>");
        public void OnChars(string text) => Events.Add($"'{text}'");
        public void OnIgnorableWhitespace(string text) => Events.Add($"ws'{text}'");
    }

    private sealed class MiniRecorder : MiniParser.IHandler
    {
        public List<string> Events { get; } = [];

        public void OnStartParsing(MiniParser parser) => Events.Add("start");
        public void OnStartElement(string name, MiniParser.IAttrList attrs) => Events.Add(Tag(name, attrs));
        public void OnEndElement(string name) => Events.Add($"</{name}>");
        public void OnChars(string ch) => Events.Add($"'{ch}'");
        public void OnEndParsing(MiniParser parser) => Events.Add("end");
    }

    private sealed class Characters(string text) : MiniParser.IReader
    {
        private int position;

        /// <summary>
        /// The end is reported as -1, again on each further call, because position stops at the
        /// length of the text.
        /// </summary>
        public int Read() => position < text.Length ? text[position++] : -1;
    }
}
