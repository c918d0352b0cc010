using Kp.ActionScript;

namespace Client.Tests.Ui.Scripting;

public sealed class ActionScriptTests
{
    [Theory]
    [InlineData("Sequence(MoveTo(1, 2, easeOutBack), CallFunc(onDone, a))", "Sequence[MoveTo(1|2)BackOut, onDone!(a)]")]
    [InlineData(" \r\nSpawn ( A(1) xyz, Repeat( n+1 ,B(2)) ) rest", "Spawn[A(1)Linear, n+1 x B(2)Linear]")]
    [InlineData("Move()", "Move()Linear")]
    [InlineData("CallFunc()", "!()")]
    [InlineData("CallFunc(f, 1, 2, 3, 4, 5)", "f!(1|2|3|4|5)")]
    [InlineData("Move(f(1, 2), 3)", "Move(f(1, 2)|3)Linear")]
    [InlineData("Move( easeOutInBack )", "Move()BackOutIn")]
    [InlineData("Move(easeLinear, linear)", "Move(easeLinear)Linear")]
    public void Scripts_parse_into_trees(string script, string tree)
    {
        ActionDataBase root = ActionScriptAnalysis.Instance.analysis(script)!;
        Assert.Equal(tree, Show(root));
        ActionDataCache.Cache(root);
    }

    [Theory]
    [InlineData("  ", "'(' is expected after action name : , at index : 2")]
    [InlineData("Move", "'(' is expected after action name : Move, at index : 4")]
    [InlineData("Sequence()", "'(' is expected after action name : , at index : 9")]
    [InlineData("Sequence(A(1)", "statement not finished")]
    [InlineData("A(1", "statement not finished")]
    [InlineData("A(", "statement not finished")]
    [InlineData("Mové(1)", "unexpected char 'é', at index : 3")]
    [InlineData("Repeat(3)", "Repeat requires 2 parameters")]
    [InlineData("Repeat(, A(1))", "Repeat requires 2 parameters")]
    [InlineData("Repeat(3, A(1), B(2))", "Repeat requires one int parameter and one Action parameter")]
    [InlineData("CallFunc(f, 1, 2, 3, 4, 5, 6)", "CallFunc requires 1 functionName together with no more than 5 parameters")]
    [InlineData("Sequence((x))", "an action name is expected before '(', at index : 9")]
    public void Syntax_errors_throw_with_a_specific_message(string script, string text) =>
        Assert.Equal(text, Assert.Throws<Exception>(() => ActionScriptAnalysis.Instance.analysis(script)).Message);

    [Fact]
    public void Cached_nodes_are_reused_up_to_the_pool_size()
    {
        Assert.Null(ActionScriptAnalysis.Instance.analysis(""));
        Assert.Equal("Singleton Error", Assert.Throws<Exception>(() => new ActionScriptAnalysis()).Message);

        List<ActionDataBase> children = [ActionDataCallFunc.Create("f", ["1"])];
        var nodes = Enumerable.Range(0, 200).Select(_ => ActionDataSequence.Create(children)).ToList();
        nodes.ForEach(ActionDataSequence.Cache);
        var again = Enumerable.Range(0, 200).Select(_ => ActionDataSequence.Create([])).ToHashSet();
        Assert.Equal(63, nodes.Count(again.Contains));
        Assert.All(again, node => Assert.Empty(node.actions));
    }

    private static string Show(ActionDataBase node) => node switch
    {
        ActionDataSequence sequence => $"Sequence[{string.Join(", ", sequence.actions.Select(Show))}]",
        ActionDataSpawn spawn => $"Spawn[{string.Join(", ", spawn.actions.Select(Show))}]",
        ActionDataRepeat repeat => $"{repeat.times} x {Show(repeat.action!)}",
        ActionDataCallFunc call => $"{call.funcName}!({string.Join('|', call.parameters)})",
        ActionDataGerenic generic => $"{generic.actionName}({string.Join('|', generic.parameters)}){generic.ease}",
        _ => "",
    };
}
