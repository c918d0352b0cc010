/*
 * Parses XML by recursive descent with one character of lookahead and reports events to an
 * IContentHandler. Parse calls ReadContent until the input ends, and each call handles a run of
 * text or one piece of markup. Text collects in pending and is delivered only before a tag, a
 * processing instruction or the end of input, so comments and CDATA sections do not split it. Read
 * is the one way to consume a character; it also tracks the position and throws at the end of
 * input, which ends the loops built on it.
 */
using System.Globalization;
using System.Text;

namespace QUON.GameUtil.XML;

/// <summary>An event-based parser for small XML documents. No DTDs, custom entities or namespaces.</summary>
public class SmallXmlParser
{
    private const int EndOfInput = -1;

    private static readonly IContentHandler nullHandler = new DefaultHandler();

    /// <summary>
    /// Names of open elements, innermost on top; ReadEndTag checks each end tag against it.
    /// </summary>
    private readonly Stack<string> elementNames = new();
    private readonly AttrListImpl attributes = new();
    private readonly StringBuilder pending = new(200);
    private TextReader reader = TextReader.Null;
    private IContentHandler handler = nullHandler;
    /// <summary>
    /// True while pending holds nothing but whitespace written outside CDATA. It decides which
    /// handler method gets the text.
    /// </summary>
    private bool isWhitespace;
    /// <summary>
    /// The character that Read will return next, or EndOfInput. Methods branch on it without
    /// consuming it.
    /// </summary>
    private int next;
    private int line = 1;
    private int column;

    /// <summary>Parses the whole input; throws <see cref="SmallXmlParserException"/> at the first error.</summary>
    public void Parse(TextReader reader, IContentHandler handler)
    {
        // Needed although a successful parse resets at its end, because an exception leaves the
        // old state in place.
        Reset();
        this.reader = reader;
        this.handler = handler;
        // Fills the lookahead directly, since Read would first return the stale value.
        next = reader.Read();

        handler.OnStartParsing(this);
        while (next != EndOfInput)
            ReadContent();
        // Text after the last tag has no markup behind it to trigger its delivery.
        DeliverPending();
        if (elementNames.Count > 0)
            throw Error($"Insufficient close tag: {elementNames.Peek()}");
        handler.OnEndParsing(this);
        Reset();
    }

    /// <summary>Creates an exception for the current line and column.</summary>
    protected SmallXmlParserException Error(string msg) => new(msg, line, column);

    private static bool IsWhitespaceCharacter(int c) => c is ' ' or '\t' or '\r' or '\n';

    private static bool IsNameCharacter(int c, bool first)
    {
        switch (c)
        {
            case EndOfInput:
                return false;
            // The numeric values are modifier letters, which the category switch below would
            // refuse as a first character.
            case ':' or '_' or (>= 0x02BB and <= 0x02C1) or 0x0559 or 0x06E5 or 0x06E6:
                return true;
            case '-' or '.':
                return !first;
        }

        return char.GetUnicodeCategory((char)c) switch
        {
            UnicodeCategory.UppercaseLetter or UnicodeCategory.LowercaseLetter or UnicodeCategory.TitlecaseLetter
                or UnicodeCategory.OtherLetter or UnicodeCategory.LetterNumber => true,
            UnicodeCategory.ModifierLetter or UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark
                or UnicodeCategory.EnclosingMark or UnicodeCategory.DecimalDigitNumber => !first,
            _ => false,
        };
    }

    private void Reset()
    {
        reader = TextReader.Null;
        handler = nullHandler;
        elementNames.Clear();
        attributes.Clear();
        pending.Clear();
        isWhitespace = false;
        line = 1;
        column = 0;
    }

    private void ReadContent()
    {
        if (IsWhitespaceCharacter(next))
        {
            // Only whitespace that starts an empty buffer sets the flag. After "a<!--x-->" a space
            // joins the text "a" and the flag stays false.
            isWhitespace |= pending.Length == 0;
            while (IsWhitespaceCharacter(next))
                pending.Append(Read());
        }

        if (next == EndOfInput)
            return;
        if (next != '<')
        {
            ReadCharacters();
            return;
        }

        Read();
        switch (next)
        {
            // Pending text is not delivered here: "a<!--x-->b<![CDATA[c]]>" reaches the handler as
            // one "abc".
            case '!':
                Read();
                ReadDeclaration();
                break;
            case '?':
                Read();
                DeliverPending();
                ReadProcessingInstruction();
                break;
            case '/':
                Read();
                DeliverPending();
                ReadEndTag();
                break;
            default:
                DeliverPending();
                ReadStartTag();
                break;
        }
    }

    private void ReadCharacters()
    {
        isWhitespace = false;
        while (next != '<' && next != EndOfInput)
            ReadCharacterOrReference(pending);
    }

    private void ReadDeclaration()
    {
        switch (next)
        {
            case '[':
                Read();
                if (ReadName() != "CDATA")
                    throw Error("Invalid declaration markup");
                Expect('[');
                ReadCharacterData();
                break;
            case '-':
                Read();
                Expect('-');
                SkipComment();
                break;
            default:
                throw Error(ReadName() == "DOCTYPE" ? "This parser does not support document type." : "Invalid declaration markup.");
        }
    }

    private void ReadCharacterData()
    {
        // Whitespace in a CDATA section counts as real text and goes to OnChars.
        isWhitespace = false;
        int brackets = 0;
        for (char c; (c = Read()) != '>' || brackets < 2;)
        {
            brackets = c == ']' ? brackets + 1 : 0;
            pending.Append(c);
        }

        // The loop has stored the two closing brackets but not the '>'. For "a]]]>" it holds
        // "a]]]", which is cut to "a]".
        pending.Length -= 2;
    }

    private void SkipComment()
    {
        while (true)
        {
            // A single dash is skipped as content. Two in a row must be followed by '>', so
            // "a-b-->" ends the comment while "a--b" throws.
            if (Read() != '-' || next != '-')
                continue;
            Read();
            if (Read() != '>')
                throw Error("'--' is not allowed inside comment markup.");
            return;
        }
    }

    private void ReadProcessingInstruction()
    {
        string name = ReadName();
        SkipWhitespaces();
        var text = new StringBuilder();
        // A '?' ends the text only if '>' is next: "<?a b?c?>" gives the name "a" and the text
        // "b?c".
        for (char c; (c = Read()) != '?' || next != '>';)
            text.Append(c);
        handler.OnProcessingInstruction(name, text.ToString());
        Expect('>');
    }

    private void ReadEndTag()
    {
        // Must come before Pop, which would throw its own exception on an empty stack.
        if (elementNames.Count == 0)
            throw UnexpectedEnd();
        string name = ReadName();
        SkipWhitespaces();
        string expected = elementNames.Pop();
        if (name != expected)
            throw Error($"End tag mismatch: expected {expected} but found {name}");
        handler.OnEndElement(name);
        Expect('>');
    }

    private void ReadStartTag()
    {
        string name = ReadName();
        // Each pass adds one attribute or skips the whitespace before the closing '>' or '/'.
        while (next != '>' && next != '/')
            ReadAttribute();
        handler.OnStartElement(name, attributes);
        // The list is reused for the next tag, so a handler must copy what it wants to keep.
        attributes.Clear();
        if (next == '/')
        {
            // A self-closed element ends at once and is never pushed, as no end tag will follow.
            Read();
            handler.OnEndElement(name);
        }
        else
        {
            elementNames.Push(name);
        }

        Expect('>');
    }

    private void ReadAttribute()
    {
        // Whitespace is required before each attribute, so a="1"b="2" throws.
        SkipWhitespaces(expected: true);
        if (next is '/' or '>')
            return;
        string name = ReadName();
        SkipWhitespaces();
        Expect('=');
        SkipWhitespaces();
        if (next is not ('\'' or '"'))
            throw Error("Invalid attribute value markup.");
        char quote = Read();
        var value = new StringBuilder();
        // Compares the raw input, so the other kind of quote, or one written as a reference, does
        // not end the value.
        while (next != quote)
            ReadCharacterOrReference(value);
        Read();
        attributes.Add(name, value.ToString());
    }

    /// <summary>
    /// Appends one character, or the result of one reference. The result is not scanned again, so a
    /// decoded '&lt;' never starts markup.
    /// </summary>
    private void ReadCharacterOrReference(StringBuilder into)
    {
        char c = Read();
        if (c != '&')
            into.Append(c);
        else if (next == '#')
            into.Append(ReadNumericReference());
        else
            into.Append(ReadNamedReference());
    }

    private string ReadNumericReference()
    {
        Read();
        // Only a lower-case 'x' marks hexadecimal; "&#X41;" fails at the check for ';'.
        bool hexadecimal = next == 'x';
        if (hexadecimal)
            Read();
        var digits = new StringBuilder();
        while (hexadecimal ? char.IsAsciiHexDigit((char)next) : char.IsAsciiDigit((char)next))
            digits.Append(Read());
        Expect(';');
        return CharacterReference.Read(digits.ToString(), hexadecimal) ?? throw Error("Invalid character reference.");
    }

    private char ReadNamedReference()
    {
        string name = ReadName();
        Expect(';');
        return CharacterReference.Named(name)
            ?? throw Error("General non-predefined entity reference is not supported in this parser.");
    }

    private string ReadName()
    {
        if (!IsNameCharacter(next, first: true))
            throw Error("XML name start character is expected.");
        var name = new StringBuilder();
        // Takes the first character too, since whatever may start a name may also continue it.
        while (IsNameCharacter(next, first: false))
            name.Append(Read());
        return name.ToString();
    }

    private void SkipWhitespaces(bool expected = false)
    {
        if (expected && !IsWhitespaceCharacter(next))
            throw Error("Whitespace is expected.");
        while (IsWhitespaceCharacter(next))
            Read();
    }

    /// <summary>
    /// Consumes a character even when it is the wrong one, so the reported position lies just
    /// behind it.
    /// </summary>
    private void Expect(char expected)
    {
        char c = Read();
        if (c != expected)
            throw Error($"Expected '{expected}' but got {c}");
    }

    private char Read()
    {
        if (next == EndOfInput)
            throw UnexpectedEnd();
        char c = (char)next;
        next = reader.Read();
        if (c == '\n')
            (line, column) = (line + 1, 1);
        else
            column++;
        return c;
    }

    private void DeliverPending()
    {
        if (pending.Length == 0)
            return;
        string text = pending.ToString();
        bool ignorable = isWhitespace;
        // Emptied before the handler is called, so the text is not still queued if the handler
        // throws.
        pending.Clear();
        isWhitespace = false;
        if (ignorable)
            handler.OnIgnorableWhitespace(text);
        else
            handler.OnChars(text);
    }

    /// <summary>
    /// The stack lists its innermost element first.
    /// </summary>
    private SmallXmlParserException UnexpectedEnd() =>
        Error($"Unexpected end of stream. Element stack content is {string.Join(',', elementNames)}");

    /// <summary>The attributes of one start tag. Duplicate names are allowed.</summary>
    public class AttrListImpl : IAttrList
    {
        /// <summary>
        /// Runs parallel to values: index i in both lists belongs to the same attribute.
        /// </summary>
        private protected readonly List<string> names = [];
        private protected readonly List<string> values = [];

        public int Length => names.Count;

        public bool IsEmpty => names.Count == 0;

        /// <summary>
        /// Copies the list on each call; use Length and GetName in loops.
        /// </summary>
        public string[] Names => [.. names];

        public string[] Values => [.. values];

        public string GetName(int i) => names[i];

        public string GetValue(int i) => values[i];

        /// <summary>
        /// Returns the first match when a name occurs twice, and null when it is missing.
        /// </summary>
        public string? GetValue(string name)
        {
            int i = names.IndexOf(name);
            return i < 0 ? null : values[i];
        }

        public void Clear()
        {
            names.Clear();
            values.Clear();
        }

        public void Add(string name, string value)
        {
            names.Add(name);
            values.Add(value);
        }
    }
}
