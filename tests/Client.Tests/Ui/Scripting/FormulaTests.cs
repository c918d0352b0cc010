using Engine.Hosting;

namespace Client.Tests.Ui.Scripting;

public sealed class FormulaTests
{
    [Theory]
    [InlineData("", 0)]
    [InlineData("  ", 0)]
    [InlineData("-2^2", -4)]
    [InlineData("2^3^2", 64)]
    [InlineData("10-4-3", 3)]
    [InlineData("2+3*4-6/2", 11)]
    [InlineData("7%3", 1)]
    [InlineData("-7%3", -1)]
    [InlineData("2*(-3)", -6)]
    [InlineData("max(-1,-2)", -1)]
    [InlineData("max(1,2,3)", 3)]
    [InlineData("max(5)", 5)]
    [InlineData("min((4), 2 + 1, 9)", 3)]
    [InlineData("abs (3)", 3)]
    [InlineData("1e5", 100000)]
    [InlineData("round(2.5)", 2)]
    [InlineData("round(-3.5)", -4)]
    [InlineData("log(8,2)", 3)]
    [InlineData("lg(1000)+ln(E)+sign(-2)+pow(2,3)+sqrt(16)", 15)]
    [InlineData("cos(PI) + atan2(0, 1) + floor(1.9) + ceil(1.1)", 2)]
    [InlineData("sin(asin(0.5))+cos(acos(0.25))+tan(atan(2))+exp(0)+sinh(0)+cosh(0)+tanh(0)", 4.75)]
    public void Formulas_evaluate_with_precedence_and_functions(string formula, double value) =>
        Assert.Equal(value, new ReversePolish(formula).Calculate(), 12);

    [Theory]
    [InlineData("2*-3", "unexpected operator '-', at index : 2", 2)]
    [InlineData("*3", "unexpected operator '*', at index : 0", 0)]
    [InlineData("()", "therw is nothing between '(' and ')', at index : 1", 1)]
    [InlineData("( )", "therw is nothing between '(' and ')', at index : 2", 2)]
    [InlineData("  )", "unexpected ')', at index : 2", 2)]
    [InlineData("1)", "unexpected ')', at index : 1", 1)]
    [InlineData("max(1,)", "unexpected ')', at index : 6", 6)]
    [InlineData("abs(1,2)", "function 'abs' requires 1 parameters.", 7)]
    [InlineData("abs 3", "no '(' followed by function : abs, at index : 3", 3)]
    [InlineData("(1,2)", "unexpected ',', at index : 2", 2)]
    [InlineData("1 2", "an operator is expected, at index : 3", 3)]
    [InlineData("2(3)", "an operator is expected, at index : 1", 1)]
    [InlineData("(1)(2)", "an operator is expected, at index : 3", 3)]
    [InlineData("1+", "statement end with operator", -1)]
    [InlineData("(1", "one or more ')' required in the statement", -1)]
    [InlineData("1e-5", "unparsable number : 1e, at index : 0", 0)]
    [InlineData("1+2x", "unparsable number : 2x, at index : 2", 2)]
    [InlineData("1+a?", "unexpected char '?', at index : 3", 3)]
    [InlineData("1+数", "unexpected char '数', at index : 2", 2)]
    public void Syntax_errors_report_their_position(string formula, string text, int index)
    {
        var error = Assert.Throws<ReversePolishException>(() => new ReversePolish().SetStatement(formula));
        Assert.Equal((text, formula, index), (error.Message, error.statement, error.index));
    }

    [Fact]
    public void Variables_come_from_the_getter_first()
    {
        var formula = new ReversePolish("a+1");
        Assert.Equal("variable not found ...  a", Assert.Throws<Exception>(() => formula.Calculate()).Message);
        formula.variableGetterFunction = _ => double.NaN;
        Assert.Equal(3, formula.Calculate(new Dictionary<string, double> { ["a"] = 2 }, new Dictionary<string, double> { ["b"] = 2 }));
        formula.variableGetterFunction = _ => 5;
        Assert.Equal(6, formula.Calculate(new Dictionary<string, float> { ["a"] = 2 }));
        Assert.Equal("invalid variable name : sin", Assert.Throws<Exception>(() => formula.Calculate(new Dictionary<string, double> { ["sin"] = 2 })).Message);
        Assert.Throws<ArgumentException>(() => formula.Calculate(new Dictionary<string, float> { ["a"] = 2 }, new Dictionary<string, float> { ["a"] = 2 }));
        Assert.Throws<Exception>(() => new ReversePolish(".5").Calculate());

        var outer = new ReversePolish("1+2*a");
        outer.variableGetterFunction = name => outer.variableGetterFunction == null ? 0 : Inner(outer);
        Assert.Equal(3, outer.Calculate());
    }

    [Fact]
    public void Random_values_repeat_in_each_run()
    {
        double[] values = new double[1000];
        using (new HeadlessHost())
            Fill();
        Assert.All(values, value => Assert.InRange(value, 0, 0.9999999999999999));
        Assert.InRange(values.Average(), 0.45, 0.55);
        double first = values[0];
        using (new HeadlessHost())
            Fill();
        Assert.Equal(first, values[0]);

        void Fill()
        {
            for (int i = 0; i < values.Length; i++)
                values[i] = ReversePolish.random;
        }
    }

    [Fact]
    public void Calculating_does_not_allocate()
    {
        // Ending the host resets the random sequence that "rand" advances.
        using var host = new HeadlessHost();
        var formula = new ReversePolish("max(a,b)*2+sin(c)+rand") { variableGetterFunction = static name => name.Length };
        Assert.Equal(0, Allocations.Of(() => formula.Calculate(), 1000));
    }

    /// <summary>Evaluates the formula re-entrantly from within its own variable getter.</summary>
    private static double Inner(ReversePolish formula)
    {
        ReversePolish.VariableGetterDelegate getter = formula.variableGetterFunction!;
        formula.variableGetterFunction = _ => 0;
        double value = formula.Calculate();
        formula.variableGetterFunction = getter;
        return value;
    }
}
