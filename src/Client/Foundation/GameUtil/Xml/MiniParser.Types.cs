namespace QUON.GameUtil.XML;

public partial class MiniParser
{
    /// <summary>The character classes of the transition table.</summary>
    public enum CharKind : byte
    {
        LEFT_BR = 0,
        RIGHT_BR = 1,
        SLASH = 2,
        PI_MARK = 3,
        EQ = 4,
        AMP = 5,
        SQUOTE = 6,
        DQUOTE = 7,
        BANG = 8,
        LEFT_SQBR = 9,
        SPACE = 10,
        RIGHT_SQBR = 11,
        TAB = 12,
        CR = 13,
        EOL = 14,
        CHARS = 15,
        UNKNOWN = 31,
    }

    /// <summary>The action that a transition performs.</summary>
    public enum ActionCode : byte
    {
        START_ELEM = 0,
        END_ELEM = 1,
        END_NAME = 2,
        SET_ATTR_NAME = 3,
        SET_ATTR_VAL = 4,
        SEND_CHARS = 5,
        START_CDATA = 6,
        END_CDATA = 7,
        ERROR = 8,
        STATE_CHANGE = 9,
        FLUSH_CHARS_STATE_CHANGE = 10,
        ACC_CHARS_STATE_CHANGE = 11,
        ACC_CDATA = 12,
        PROC_CHAR_REF = 13,
        UNKNOWN = 15,
    }

    /// <summary>The parser's input.</summary>
    public interface IReader
    {
        /// <summary>The next character, or -1 at the end.</summary>
        int Read();
    }

    /// <summary>Receives the parse events.</summary>
    public interface IHandler
    {
        void OnStartParsing(MiniParser parser);

        void OnStartElement(string name, IAttrList attrs);

        void OnEndElement(string name);

        void OnChars(string ch);

        void OnEndParsing(MiniParser parser);
    }

    public interface IAttrList : XML.IAttrList;

    public interface IMutableAttrList : IAttrList
    {
        void Clear();

        void Add(string name, string value);

        void CopyFrom(IAttrList attrs);

        /// <summary>Removes the attribute at an index; a negative index does nothing.</summary>
        void Remove(int i);

        /// <summary>Removes the first attribute of that name.</summary>
        void Remove(string name);
    }

    /// <summary>A no-op base for handlers that need only some of the callbacks.</summary>
    public class HandlerAdapter : IHandler
    {
        public virtual void OnStartParsing(MiniParser parser) { }

        public virtual void OnStartElement(string name, IAttrList attrs) { }

        public virtual void OnEndElement(string name) { }

        public virtual void OnChars(string ch) { }

        public virtual void OnEndParsing(MiniParser parser) { }
    }

    /// <summary>A mutable attribute list.</summary>
    public class AttrListImpl : SmallXmlParser.AttrListImpl, IMutableAttrList
    {
        public AttrListImpl() { }

        public AttrListImpl(int initialCapacity)
        {
            names.EnsureCapacity(initialCapacity);
            values.EnsureCapacity(initialCapacity);
        }

        public AttrListImpl(IAttrList attrs) => CopyFrom(attrs);

        /// <summary>Replaces the value of the first attribute of that name.</summary>
        public void ChangeValue(string name, string newValue)
        {
            int i = names.IndexOf(name);
            if (i >= 0)
                values[i] = newValue;
        }

        public void Remove(int i)
        {
            if (i < 0)
                return;
            names.RemoveAt(i);
            values.RemoveAt(i);
        }

        public void Remove(string name) => Remove(names.IndexOf(name));

        public void CopyFrom(IAttrList attrs)
        {
            string[] newNames = attrs.Names, newValues = attrs.Values;
            Clear();
            names.AddRange(newNames);
            values.AddRange(newValues);
        }
    }

    /// <summary>A parse error with its line and column.</summary>
    public class XMLError(string descr, int line, int column) : Exception(descr)
    {
        public XMLError() : this("") { }

        public XMLError(string descr) : this(descr, 0, 0) { }

        public int Line { get; } = line;

        public int Column { get; } = column;

        public override string ToString() => $"{Message} @ (line = {Line}, col = {Column})";
    }
}
