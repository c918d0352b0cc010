namespace Kp.ActionScript;

/// <summary>Parses scripts of timed actions, such as "Sequence(MoveTo(1, 2, easeOutBack), CallFunc(onDone))".</summary>
public sealed class ActionScriptAnalysis
{
    private const string NotFinished = "statement not finished";

    private static readonly Dictionary<string, EaseFunctions.Ease> eases = NameEases();

    private static ActionScriptAnalysis? current;

    public ActionScriptAnalysis()
    {
        if (current != null)
            throw new Exception("Singleton Error");
        current = this;
    }

    public static ActionScriptAnalysis Instance => current ?? new ActionScriptAnalysis();

    /// <summary>
    /// Parses a script and returns the root node, or null for an empty script; throws on a syntax error.
    /// The caller returns the tree with <see cref="ActionDataCache.Cache(ActionDataBase)"/>.
    /// </summary>
    public ActionDataBase? analysis(string? script)
    {
        int index = 0;
        return string.IsNullOrEmpty(script) ? null : ReadAction(script, ref index);
    }

    private static Dictionary<string, EaseFunctions.Ease> NameEases()
    {
        var names = new Dictionary<string, EaseFunctions.Ease> { ["linear"] = EaseFunctions.Ease.Linear };
        foreach (string family in (ReadOnlySpan<string>)["Quad", "Cubic", "Quart", "Quint", "Expo", "Circ", "Sine", "Elastic", "Bounce", "Back"])
        {
            foreach (string variant in (ReadOnlySpan<string>)["In", "Out", "InOut", "OutIn"])
                names.Add("ease" + variant + family, Enum.Parse<EaseFunctions.Ease>(family + variant));
        }

        return names;
    }

    private static ActionDataBase ReadAction(string script, ref int index)
    {
        string name = ReadName(script, ref index);
        int open = index;
        while (open < script.Length && script[open] is ' ' or '\t')
            open++;
        if (name.Length == 0 && open < script.Length && script[open] == '(')
            throw new Exception("an action name is expected before '(', at index : " + index);
        if (open == script.Length || script[open] != '(')
            throw new Exception($"'(' is expected after action name : {name}, at index : {index}");
        index = open + 1;
        return name switch
        {
            "Sequence" => ActionDataSequence.Create(ReadActions(script, ref index)),
            "Spawn" => ActionDataSpawn.Create(ReadActions(script, ref index)),
            "Repeat" => ReadRepeat(script, ref index),
            "CallFunc" => ReadCall(script, ref index),
            _ => ReadGeneric(name, script, ref index),
        };
    }

    private static ActionDataRepeat ReadRepeat(string script, ref int index)
    {
        string times = ReadParameter(script, ref index, out char end);
        if (end != ',' || times.Length == 0)
            throw new Exception("Repeat requires 2 parameters");
        List<ActionDataBase> actions = ReadActions(script, ref index);
        return actions.Count == 1
            ? ActionDataRepeat.Create(times, actions[0])
            : throw new Exception("Repeat requires one int parameter and one Action parameter");
    }

    private static ActionDataCallFunc ReadCall(string script, ref int index)
    {
        List<string> parameters = ReadParameters(script, ref index);
        if (parameters.Count > 6)
            throw new Exception("CallFunc requires 1 functionName together with no more than 5 parameters");
        string name = parameters[0];
        parameters.RemoveAt(0);
        return ActionDataCallFunc.Create(name, parameters);
    }

    private static ActionDataGerenic ReadGeneric(string name, string script, ref int index)
    {
        List<string> parameters = ReadParameters(script, ref index);
        if (eases.TryGetValue(parameters[^1], out EaseFunctions.Ease ease))
            parameters.RemoveAt(parameters.Count - 1);
        return ActionDataGerenic.Create(name, parameters, ease);
    }

    /// <summary>Skips white space and reads a name.</summary>
    private static string ReadName(string script, ref int index)
    {
        while (index < script.Length && script[index] is ' ' or '\t' or '\r' or '\n')
            index++;
        int start = index;
        for (; index < script.Length && script[index] is not (' ' or '\t' or '\r' or '\n' or '(' or ')' or ','); index++)
        {
            if (script[index] >= 128)
                throw new Exception($"unexpected char '{script[index]}', at index : {index}");
        }

        return script[start..index];
    }

    private static List<ActionDataBase> ReadActions(string script, ref int index)
    {
        var actions = new List<ActionDataBase>();
        while (true)
        {
            actions.Add(ReadAction(script, ref index));
            // Skip anything between the action and the next separator.
            int length = script.AsSpan(index).IndexOfAny(',', ')');
            if (length < 0)
                throw new Exception(NotFinished);
            index += length + 1;
            if (script[index - 1] == ')')
                return actions;
        }
    }

    private static List<string> ReadParameters(string script, ref int index)
    {
        var parameters = new List<string>();
        char end;
        do
            parameters.Add(ReadParameter(script, ref index, out end));
        while (end != ')');
        return parameters;
    }

    /// <summary>Reads a parameter, which may contain balanced parentheses, and its terminator: ',', ')' or '\0' at the end of the script.</summary>
    private static string ReadParameter(string script, ref int index, out char end)
    {
        if (index >= script.Length)
            throw new Exception(NotFinished);
        int start = index, depth = 0;
        for (; index < script.Length; index++)
        {
            char c = script[index];
            if (c == '(')
            {
                depth++;
            }
            else if (depth == 0 && c is ',' or ')')
            {
                end = c;
                return script[start..index++].Trim();
            }
            else if (c == ')')
            {
                depth--;
            }
        }

        end = '\0';
        return script[start..].Trim();
    }
}
