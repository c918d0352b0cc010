using System.Globalization;
using Engine.Application;

/// <summary>Parses a formula such as "max(a, b) * 2 + sin(c)" once and evaluates it any number of times.</summary>
public sealed class ReversePolish
{
    private const string Operators = "+-*/%^";
    private const string Illegal = "~`!@#$&=;:'\"?,<>\\|[]{}";
    private const int MaxSeeds = 0x100000;
    private const int AnyNumber = -1;
    private const int MaxOnStack = 128;

    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    private static readonly Function[] functions =
    [
        new("abs", 1, static a => Math.Abs(a[0])),
        new("acos", 1, static a => Math.Acos(a[0])),
        new("asin", 1, static a => Math.Asin(a[0])),
        new("atan", 1, static a => Math.Atan(a[0])),
        new("atan2", 2, static a => Math.Atan2(a[0], a[1])),
        new("ceil", 1, static a => Math.Ceiling(a[0])),
        new("cos", 1, static a => Math.Cos(a[0])),
        new("cosh", 1, static a => Math.Cosh(a[0])),
        new("exp", 1, static a => Math.Exp(a[0])),
        new("floor", 1, static a => Math.Floor(a[0])),
        new("lg", 1, static a => Math.Log10(a[0])),
        new("ln", 1, static a => Math.Log(a[0])),
        new("log", 2, static a => Math.Log(a[0], a[1])),
        new("max", AnyNumber, Max),
        new("min", AnyNumber, Min),
        new("pow", 2, static a => Math.Pow(a[0], a[1])),
        new("round", 1, static a => Math.Round(a[0])),
        new("sign", 1, static a => a[0] > 0 ? 1 : a[0] < 0 ? -1 : 0),
        new("sin", 1, static a => Math.Sin(a[0])),
        new("sinh", 1, static a => Math.Sinh(a[0])),
        new("sqrt", 1, static a => Math.Sqrt(a[0])),
        new("tan", 1, static a => Math.Tan(a[0])),
        new("tanh", 1, static a => Math.Tanh(a[0])),
    ];

    private static int randomSeed;

    /// <summary>Resolves variables before the maps are searched; returns NaN for a name that it doesn't know.</summary>
    public VariableGetterDelegate? variableGetterFunction;

    private readonly List<Item> items = [];
    private readonly Stack<char> operators = [];
    private readonly Stack<Group> groups = [];

    static ReversePolish() => App.Ended += static () => randomSeed = 0;

    public ReversePolish() { }

    public ReversePolish(string statement) => SetStatement(statement);

    public delegate double VariableGetterDelegate(string name);

    private delegate double Body(ReadOnlySpan<double> arguments);

    /// <summary>The parser's state: the kind of the previous token.</summary>
    private enum PreviousToken
    {
        Beginning,
        Number,
        Operator,
        Variable,
        FunctionName,
        Group,
    }

    private enum ItemKind
    {
        Number,
        Operator,
        Variable,
        Function,
    }

    /// <summary>The next pseudo-random value in [0, 1). Every run of the program gives the same sequence.</summary>
    public static double random
    {
        get
        {
            int seed = randomSeed;
            randomSeed = seed >= MaxSeeds ? 0 : seed + 1;
            ulong bits = ((ulong)seed + 1) * 0x9E3779B97F4A7C15;
            bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
            bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
            return ((bits ^ bits >> 31) >> 11) * (1.0 / (1UL << 53));
        }
    }

    /// <summary>Throws if the name is reserved for a constant, a function or "rand".</summary>
    public static void CheckVariableKey(string key)
    {
        if (key is "E" or "PI" or "rand" || FunctionOf(key) != null)
            throw new Exception("invalid variable name : " + key);
    }

    /// <summary>Replaces the formula; throws <see cref="ReversePolishException"/> on a syntax error.</summary>
    public ReversePolish SetStatement(string statement)
    {
        items.Clear();
        operators.Clear();
        groups.Clear();
        Read(statement ?? "");
        return this;
    }

    /// <summary>Evaluates the formula; throws if <see cref="variableGetterFunction"/> doesn't resolve a variable.</summary>
    public double Calculate() => Evaluate(null);

    /// <summary>Evaluates the formula with the variables of all maps; throws if a name is missing, reserved or in two maps.</summary>
    public double Calculate(params Dictionary<string, double>[] maps)
    {
        ArgumentNullException.ThrowIfNull(maps);
        var all = new Dictionary<string, double>();
        foreach (Dictionary<string, double> map in maps)
        {
            foreach ((string name, double value) in map)
                AddVariable(all, name, value);
        }

        return Evaluate(all);
    }

    public double Calculate(params Dictionary<string, float>[] maps)
    {
        ArgumentNullException.ThrowIfNull(maps);
        var all = new Dictionary<string, double>();
        foreach (Dictionary<string, float> map in maps)
        {
            foreach ((string name, float value) in map)
                AddVariable(all, name, value);
        }

        return Evaluate(all);
    }

    private static void AddVariable(Dictionary<string, double> all, string name, double value)
    {
        CheckVariableKey(name);
        all.Add(name, value);
    }

    private static Function? FunctionOf(ReadOnlySpan<char> name)
    {
        foreach (Function function in functions)
        {
            if (name.SequenceEqual(function.Name))
                return function;
        }

        return null;
    }

    private static double Max(ReadOnlySpan<double> arguments)
    {
        double greatest = double.MinValue;
        foreach (double argument in arguments)
        {
            if (argument > greatest)
                greatest = argument;
        }

        return greatest;
    }

    private static double Min(ReadOnlySpan<double> arguments)
    {
        double least = double.MaxValue;
        foreach (double argument in arguments)
        {
            if (argument < least)
                least = argument;
        }

        return least;
    }

    private static int Precedence(char operation) => operation switch
    {
        '+' or '-' => 0,
        '*' or '/' or '%' => 1,
        _ => 2,
    };

    private void Read(string text)
    {
        PreviousToken state = PreviousToken.Beginning;
        bool isJustOpened = false;
        Function? called = null;
        for (int i = 0; i < text.Length;)
        {
            char c = text[i];
            if (Operators.Contains(c))
            {
                ReadOperator(text, i++, state);
                state = PreviousToken.Operator;
            }
            else if (c == ',')
            {
                ReadComma(text, i++, state);
                state = PreviousToken.Beginning;
            }
            else if (c == ')')
            {
                if (isJustOpened)
                    throw new ReversePolishException("therw is nothing between '(' and ')', at index : " + i, text, i);
                CloseGroup(text, i++, state);
                state = PreviousToken.Group;
            }
            else if (c == '(')
            {
                if (state is PreviousToken.Number or PreviousToken.Variable or PreviousToken.Group)
                    throw new ReversePolishException("an operator is expected, at index : " + i, text, i);
                operators.Push('(');
                groups.Push(new Group(called, 1));
                called = null;
                state = PreviousToken.Beginning;
                isJustOpened = true;
                i++;
                continue;
            }
            else
            {
                ReadOnlySpan<char> segment = ReadSegment(text, ref i);
                if (segment.IsEmpty)
                    continue;
                if (state is PreviousToken.Number or PreviousToken.Variable or PreviousToken.Group)
                    throw new ReversePolishException("an operator is expected, at index : " + i, text, i);
                state = ReadName(text, segment, i, out called);
            }

            isJustOpened = false;
        }

        if (state == PreviousToken.Operator)
            throw new ReversePolishException("statement end with operator", text, -1);
        if (groups.Count > 0)
            throw new ReversePolishException("one or more ')' required in the statement", text, -1);
        while (operators.TryPop(out char operation))
            items.Add(Item.Of(operation));
    }

    private void ReadOperator(string text, int index, PreviousToken state)
    {
        char c = text[index];
        if (state == PreviousToken.Beginning && c is '+' or '-')
        {
            // Unary sign: -x becomes 0 - x.
            items.Add(Item.Of(0.0));
        }
        else if (state is PreviousToken.Beginning or PreviousToken.Operator)
        {
            throw new ReversePolishException($"unexpected operator '{c}', at index : {index}", text, index);
        }
        else
        {
            while (operators.TryPeek(out char last) && last != '(' && Precedence(last) >= Precedence(c))
                items.Add(Item.Of(operators.Pop()));
        }

        operators.Push(c);
    }

    private void ReadComma(string text, int index, PreviousToken state)
    {
        if (state is PreviousToken.Beginning or PreviousToken.Operator || !groups.TryPop(out Group group) || group.Function == null)
            throw new ReversePolishException("unexpected ',', at index : " + index, text, index);
        while (operators.Peek() != '(')
            items.Add(Item.Of(operators.Pop()));
        groups.Push(group with { Count = group.Count + 1 });
    }

    private void CloseGroup(string text, int index, PreviousToken state)
    {
        if (state is PreviousToken.Beginning or PreviousToken.Operator || groups.Count == 0)
            throw new ReversePolishException("unexpected ')', at index : " + index, text, index);
        while (operators.Pop() is var operation and not '(')
            items.Add(Item.Of(operation));
        Group group = groups.Pop();
        if (group.Function is not { } function)
            return;
        items.Add(Item.Of(function, group.Count));
        if (function.Parameters > 0 && function.Parameters != group.Count)
            throw new ReversePolishException($"function '{function.Name}' requires {function.Parameters} parameters.", text, index);
    }

    /// <summary>Skips spaces and reads a name or a number.</summary>
    private static ReadOnlySpan<char> ReadSegment(string text, ref int index)
    {
        while (index < text.Length && text[index] is ' ' or '\t')
            index++;
        int start = index;
        for (; index < text.Length; index++)
        {
            char c = text[index];
            if (c is ' ' or '\t' or '(' or ')' or ',' || Operators.Contains(c))
                break;
            if (c >= 128 || Illegal.Contains(c))
                throw new ReversePolishException($"unexpected char '{c}', at index : {index}", text, index);
        }

        return text.AsSpan(start, index - start);
    }

    private PreviousToken ReadName(string text, ReadOnlySpan<char> segment, int end, out Function? called)
    {
        called = FunctionOf(segment);
        if (called != null)
        {
            if (!text.AsSpan(end).TrimStart(" \t").StartsWith('('))
                throw new ReversePolishException($"no '(' followed by function : {segment}, at index : {end}", text, end);
            return PreviousToken.FunctionName;
        }

        if (!char.IsAsciiDigit(segment[0]))
        {
            items.Add(Item.Of(segment.ToString()));
            return PreviousToken.Variable;
        }

        int start = end - segment.Length;
        if (!double.TryParse(segment, NumberStyles.Float, culture, out double number))
            throw new ReversePolishException($"unparsable number : {segment}, at index : {start}", text, start);
        items.Add(Item.Of(number));
        return PreviousToken.Number;
    }

    private double Evaluate(Dictionary<string, double>? map)
    {
        if (items.Count == 0)
            return 0;
        Span<double> values = items.Count <= MaxOnStack ? stackalloc double[items.Count] : new double[items.Count];
        int count = 0;
        foreach (Item item in items)
        {
            switch (item.Kind)
            {
                case ItemKind.Number:
                    values[count++] = item.Number;
                    break;
                case ItemKind.Variable:
                    values[count++] = ValueOf(item.Name!, map);
                    break;
                case ItemKind.Operator:
                    count--;
                    values[count - 1] = Apply(item.Operator, values[count - 1], values[count]);
                    break;
                default:
                    count -= item.Count;
                    values[count] = item.Function!.Body(values.Slice(count, item.Count));
                    count++;
                    break;
            }
        }

        return values[count - 1];
    }

    private static double Apply(char operation, double left, double right) => operation switch
    {
        '+' => left + right,
        '-' => left - right,
        '*' => left * right,
        '/' => left / right,
        '%' => left % right,
        _ => Math.Pow(left, right),
    };

    private double ValueOf(string name, Dictionary<string, double>? map)
    {
        switch (name)
        {
            case "E":
                return Math.E;
            case "PI":
                return Math.PI;
            case "rand":
                return random;
        }

        double value = variableGetterFunction?.Invoke(name) ?? double.NaN;
        if (!double.IsNaN(value))
            return value;
        if (map == null || !map.TryGetValue(name, out value))
            throw new Exception("variable not found ...  " + name);
        return value;
    }

    /// <summary>A built-in function; Parameters is its argument count, or <see cref="AnyNumber"/>.</summary>
    private sealed record Function(string Name, int Parameters, Body Body);

    /// <summary>An open parenthesis: the function that it belongs to, if any, and its argument count so far.</summary>
    private readonly record struct Group(Function? Function, int Count);

    /// <summary>A token of the formula in postfix order: operands come before their operator or function.</summary>
    private readonly record struct Item(ItemKind Kind, double Number, char Operator, string? Name, Function? Function, int Count)
    {
        public static Item Of(double number) => new(ItemKind.Number, number, default, null, null, 0);

        public static Item Of(char operation) => new(ItemKind.Operator, 0, operation, null, null, 0);

        public static Item Of(string variable) => new(ItemKind.Variable, 0, default, variable, null, 0);

        public static Item Of(Function function, int count) => new(ItemKind.Function, 0, default, null, function, count);
    }
}
