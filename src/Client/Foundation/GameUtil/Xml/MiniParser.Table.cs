using System.Globalization;

namespace QUON.GameUtil.XML;

public partial class MiniParser
{
    private const int Columns = 13;
    private const int Outside = 0;
    private const int Content = 7;
    private const int Characters = 10;
    private const int SingleQuoted = 14;
    private const int DoubleQuoted = 15;
    private const int CharacterData = 18;
    private const int FirstError = 0x80;
    private const int NoState = 0xFF;

    /// <summary>The special characters, indexed by <see cref="CharKind"/>.</summary>
    private const string Kinds = "<>/?=&'\"![ ]\t\r\n";

    /// <summary>The transition table: a row per state, a column per character kind. A cell is "state", "action:state" or "E" and an error index.</summary>
    private static readonly string[] rows =
    [
        //<    >      /      ?      =      &      '      "      !      [      space  ]      other
        "1     E0     E0     E0     E0     E0     E0     E0     E0     E0     0      E0     E0   ", // 0 outside elements
        "E1    E5     2      3      E1     E1     E1     E1     16     E1     E1     E1     FL:4 ", // 1 after "<"
        "E1    EE:0   E1     E1     E1     E1     E1     E1     E1     E1     2      E1     AC:2 ", // 2 end tag
        "3     3      3      5      3      3      3      3      3      3      3      3      3    ", // 3 processing instruction
        "E1    EN:7   EN:6   E1     E1     E1     E1     E1     E1     E1     EN:8   E1     AC:4 ", // 4 element name
        "3     0      3      3      3      3      3      3      3      3      3      3      3    ", // 5 "?" in an instruction
        "E1    0      E1     E1     E1     E1     E1     E1     E1     E1     E1     E1     E1   ", // 6 "/" of an empty element
        "FL:1  AD:10  AD:10  AD:10  AD:10  CR:10  AD:10  AD:10  AD:10  AD:10  AC:7   AD:10  AD:10", // 7 start of content
        "E1    SE:7   SE:6   E1     E1     E1     E1     E1     E1     E1     8      E1     AC:9 ", // 8 after the element name
        "E2    E2     E2     E2     AN:11  E2     E2     E2     E2     E2     12     E2     AC:9 ", // 9 attribute name
        "13    AD:10  AD:10  AD:10  AD:10  CR:10  AD:10  AD:10  AD:10  AD:10  AD:10  AD:10  AD:10", // 10 characters
        "E4    E4     E4     E4     E4     E4     14     15     E4     E4     11     E4     E4   ", // 11 before a value
        "E2    E2     E2     E2     AN:11  E2     E2     E2     E2     E2     12     E2     E2   ", // 12 after an attribute name
        "E6    E6     SC:2   E6     E6     E6     E6     E6     16     E6     E6     E6     E6   ", // 13 "<" after characters
        "AC:14 AC:14  AC:14  AC:14  AC:14  CR:14  AV:17  AC:14  AC:14  AC:14  AC:14  AC:14  AC:14", // 14 value in single quotes
        "AC:15 AC:15  AC:15  AC:15  AC:15  CR:15  AC:15  AV:17  AC:15  AC:15  AC:15  AC:15  AC:15", // 15 value in double quotes
        "CD:19 0      CD:19  CD:19  CD:19  CD:19  CD:19  CD:19  CD:19  CD:18  CD:19  CD:19  CD:19", // 16 after "<!"; what leads to 19 is skipped at once
        "E1    SE:7   SE:6   E1     E1     E1     E1     E1     E1     E1     17     E1     AC:9 ", // 17 after a value
        "AD:18 AD:18  AD:18  AD:18  AD:18  AD:18  AD:18  AD:18  AD:18  AD:18  AD:18  CE:10  AD:18", // 18 CDATA
    ];

    private static readonly string[] errors =
    [
        "Expected element", "Invalid character in tag", "No '='", "Invalid character entity",
        "Invalid attr value", "Empty tag", "No end tag", "Bad entity ref",
    ];

    private static readonly int[] steps = [.. rows.SelectMany(row => row.Split(' ', StringSplitOptions.RemoveEmptyEntries)).Select(Step)];

    /// <summary>Looks up a transition: the action is in bits 8 to 11, the next state in the low byte.</summary>
    protected static int Xlat(int charCode, int state)
    {
        int column = charCode == (int)CharKind.CHARS ? Columns - 1 : charCode;
        return column < Columns && state < rows.Length ? steps[state * Columns + column] : (int)ActionCode.UNKNOWN << 8 | NoState;
    }

    private static CharKind KindOf(int c)
    {
        int kind = Kinds.IndexOf((char)c);
        return (CharKind)kind switch
        {
            CharKind.TAB or CharKind.EOL => CharKind.SPACE,
            _ => kind < 0 ? CharKind.CHARS : (CharKind)kind,
        };
    }

    private static int Step(string cell)
    {
        if (cell[0] == 'E' && char.IsAsciiDigit(cell[1]))
            return (int)ActionCode.ERROR << 8 | FirstError + (cell[1] - '0');
        int colon = cell.IndexOf(':');
        ActionCode action = cell[..Math.Max(colon, 0)] switch
        {
            "SE" => ActionCode.START_ELEM,
            "EE" => ActionCode.END_ELEM,
            "EN" => ActionCode.END_NAME,
            "AN" => ActionCode.SET_ATTR_NAME,
            "AV" => ActionCode.SET_ATTR_VAL,
            "SC" => ActionCode.SEND_CHARS,
            "CD" => ActionCode.START_CDATA,
            "CE" => ActionCode.END_CDATA,
            "FL" => ActionCode.FLUSH_CHARS_STATE_CHANGE,
            "AC" => ActionCode.ACC_CHARS_STATE_CHANGE,
            "AD" => ActionCode.ACC_CDATA,
            "CR" => ActionCode.PROC_CHAR_REF,
            _ => ActionCode.STATE_CHANGE,
        };
        return (int)action << 8 | int.Parse(cell[(colon + 1)..], CultureInfo.InvariantCulture);
    }
}
