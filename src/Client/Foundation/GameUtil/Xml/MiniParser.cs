/*
 * Reads XML one character at a time through a state table and reports what it finds to an
 * IHandler. For each character, Parse looks up a step that packs the next state and an action, and
 * Act carries the action out. The text buffer collects whichever token is current, be it a name,
 * an attribute value or character data, and is emptied when the token is used. Comments, CDATA
 * markers and references are read ahead by helper methods, which take characters from the same
 * Read and can choose the state to resume in.
 */
using System.Text;

namespace QUON.GameUtil.XML;

/// <summary>A table-driven XML parser without mixed content: an element holds either text or child elements.</summary>
public partial class MiniParser
{
    /// <summary>
    /// Names of elements still waiting for their end tag, innermost on top. Self-closed elements
    /// are never pushed.
    /// </summary>
    private readonly Stack<string> openElements = new();
    private readonly AttrListImpl attributes = new();
    private readonly StringBuilder text = new();
    /// <summary>
    /// Kept from END_NAME until StartElement, because the text buffer is reused for attributes in
    /// between.
    /// </summary>
    private string elementName = "";
    private string attributeName = "";
    private IReader? reader;
    private IHandler handler = new HandlerAdapter();
    private int line;
    private int col;

    /// <summary>Parses the whole input; throws <see cref="XMLError"/> at the first error.</summary>
    public void Parse(IReader reader, IHandler? handler)
    {
        ArgumentNullException.ThrowIfNull(reader);
        // Clears what a failed parse may have left behind, and must run before the handler gets
        // its first call.
        Begin(reader, handler ?? new HandlerAdapter());
        this.handler.OnStartParsing(this);

        int state = Outside;
        for (int c; (c = Read()) >= 0;)
        {
            int step = Xlat((int)KindOf(c), state);
            // The low byte is the next state and the bits above it are the action: 0x0203 means
            // state 3 with action 2.
            int nextState = step & 0xFF;
            // Line breaks inside a quoted attribute value are dropped, and the state stays as it
            // was.
            if (c == '\n' && nextState is SingleQuoted or DoubleQuoted)
                continue;
            // States from FirstError upwards are errors, and their distance from FirstError is the
            // index of the message.
            if (nextState >= FirstError)
                FatalErr(nextState == NoState ? "State dispatch error." : errors[nextState - FirstError]);
            state = Act((ActionCode)(step >> 8), (char)c, nextState);
        }

        // Input may end only outside all elements. Empty input passes, with just the start and end
        // calls.
        if (state != Outside || openElements.Count > 0)
            FatalErr("Unexpected EOF");
        this.handler.OnEndParsing(this);
    }

    /// <summary>Resets the line and column counters.</summary>
    public void Reset() => line = col = 0;

    protected static bool StrEquals(string str, StringBuilder sb, int sbStart, int len) =>
        str.Length == len && sb.ToString(sbStart, len) == str;

    [DoesNotReturn]
    protected void FatalErr(string descr) => throw new XMLError(descr, line, col);

    private void Begin(IReader reader, IHandler handler)
    {
        this.reader = reader;
        this.handler = handler;
        openElements.Clear();
        attributes.Clear();
        text.Clear();
        line = 1;
        col = 0;
    }

    /// <summary>
    /// Returns nextState, except for the two CDATA actions, whose helpers read further and pick the
    /// state themselves.
    /// </summary>
    private int Act(ActionCode action, char c, int nextState)
    {
        switch (action)
        {
            case ActionCode.STATE_CHANGE:
                break;
            case ActionCode.FLUSH_CHARS_STATE_CHANGE:
                // Starts a new token with c. A '<' is markup and is left out.
                text.Clear();
                if (c != '<')
                    text.Append(c);
                break;
            case ActionCode.ACC_CHARS_STATE_CHANGE or ActionCode.ACC_CDATA:
                text.Append(c);
                break;
            case ActionCode.PROC_CHAR_REF:
                text.Append(ReadReference());
                break;
            case ActionCode.SEND_CHARS:
                handler.OnChars(TakeText());
                break;
            case ActionCode.END_NAME:
                elementName = TakeText();
                // After '>' or '/' no attributes can follow, so the element starts at once;
                // otherwise START_ELEM does it later.
                if (c is '>' or '/')
                    StartElement(c);
                break;
            case ActionCode.SET_ATTR_NAME:
                attributeName = TakeText();
                break;
            case ActionCode.SET_ATTR_VAL:
                attributes.Add(attributeName, TakeText());
                break;
            case ActionCode.START_ELEM:
                StartElement(c);
                break;
            case ActionCode.END_ELEM:
                EndElement();
                break;
            case ActionCode.START_CDATA:
                return ReadDeclaration(c);
            case ActionCode.END_CDATA:
                return ReadClosingBrackets();
            default:
                FatalErr($"Unexpected action code - {action}.");
                break;
        }

        return nextState;
    }

    private void StartElement(char c)
    {
        handler.OnStartElement(elementName, attributes);
        // The same list serves each start tag, so a handler must copy the attributes it wants to
        // keep.
        attributes.Clear();
        if (c == '/')
            handler.OnEndElement(elementName);
        else
            openElements.Push(elementName);
    }

    private void EndElement()
    {
        if (!openElements.TryPop(out string? expected))
            FatalErr("Tag stack underflow");
        // The buffer holds the name from the end tag. It is cleared only after the check, as the
        // error message quotes it.
        if (!StrEquals(expected, text, 0, text.Length))
            FatalErr($"Expected end tag '{expected}' but found '{text}'");
        text.Clear();
        handler.OnEndElement(expected);
    }

    /// <summary>After "&lt;!": opens a CDATA section, or skips a comment or declaration. Returns the next state.</summary>
    private int ReadDeclaration(char c)
    {
        if (c == '[')
        {
            foreach (char expected in "CDATA[")
            {
                if (Read() != expected)
                    FatalErr("Invalid CDATA section");
            }

            return CharacterData;
        }

        if (c == '-')
            SkipComment();
        else
            SkipDeclaration();
        if (openElements.Count == 0)
            return Outside;
        // Text gathered before the skipped markup stays in the buffer, and the Characters state
        // goes on adding to it.
        return text.Length > 0 ? Characters : Content;
    }

    private void SkipComment()
    {
        if (Read() != '-')
            FatalErr("Invalid comment");
        // Counts the dashes in a row just before the current character. The two that open the
        // comment are not included, so "<!-->" does not close itself.
        int dashes = 0;
        for (char c; (c = ReadOrFail()) != '>' || dashes < 2;)
            dashes = c == '-' ? dashes + 1 : 0;
    }

    /// <summary>Skips to the matching closing bracket; declarations can nest.</summary>
    private void SkipDeclaration()
    {
        // Depth starts at 1 for the "<" already read. For "<!DOCTYPE a [<!ELEMENT a ANY>]>" it
        // goes 1, 2, 1, 0.
        for (int depth = 1; depth > 0;)
        {
            depth += ReadOrFail() switch
            {
                '<' => 1,
                '>' => -1,
                _ => 0,
            };
        }
    }

    private int ReadClosingBrackets()
    {
        // The first ']' was read by the caller. "]]]>" gives 3 brackets, so one is kept as data
        // and the section ends; "]x" is data as a whole.
        int brackets = 1;
        char c;
        for (; (c = ReadOrFail()) == ']'; brackets++) { }
        if (c == '>' && brackets >= 2)
        {
            text.Append(']', brackets - 2);
            return Characters;
        }

        text.Append(']', brackets).Append(c);
        return CharacterData;
    }

    private string ReadReference()
    {
        var name = new StringBuilder();
        for (char c; (c = ReadOrFail()) != ';';)
            name.Append(c);
        string reference = name.ToString();
        if (!reference.StartsWith('#'))
        {
            char? named = CharacterReference.Named(reference);
            if (named == null)
                FatalErr("Bad entity ref");
            return named.Value.ToString();
        }

        bool hexadecimal = reference.StartsWith("#x", StringComparison.Ordinal);
        // Cuts off the prefix: "#x41" passes "41" as hexadecimal, "#65" passes "65" as decimal.
        string? character = CharacterReference.Read(reference[(hexadecimal ? 2 : 1)..], hexadecimal);
        if (character == null)
            FatalErr("Bad char ref");
        return character;
    }

    private string TakeText()
    {
        string taken = text.ToString();
        text.Clear();
        return taken;
    }

    private char ReadOrFail()
    {
        int c = Read();
        if (c < 0)
            FatalErr("Unexpected EOF");
        return (char)c;
    }

    /// <summary>
    /// Returns the next character, or -1 at the end. Carriage returns are dropped but still counted
    /// in the column, until a line feed sets it back to 0.
    /// </summary>
    private int Read()
    {
        for (int c; (c = reader!.Read()) >= 0;)
        {
            col++;
            if (c == '\n')
                (line, col) = (line + 1, 0);
            if (c != '\r')
                return c;
        }

        return -1;
    }
}
