using Engine.Graphics;
using QUON.Common;

namespace Client.Tests.Actors;

public sealed class ShaderParamTests : IDisposable
{
    private const string Property = "_Dissolve";

    private static readonly int id = Shader.Property(Property);

    private readonly GameActors game = new();
    private readonly CharacterInstance hero;

    public ShaderParamTests() => hero = game.Spawn(GameActors.Look());

    private float Shown => GameActors.BlockValue(GameActors.ModelOf(hero), Property);

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_tween_runs_to_its_target_and_reverts_unless_it_is_replaced()
    {
        ShaderParam param = ShaderParamManager.CreateFloat(hero, id, 1, 0.2f);
        param.ToPool();
        Assert.Equal((0, 0.2f), (Shown, param.GetCurVFloat()));
        param.autoRevert = true;
        Assert.NotNull(param.PlayFloat(0.5f, 0));
        game.Host.Step(0.25f);
        Assert.Equal((0.75f, 0.75f), (Shown, param.GetCurVFloat()));
        game.Host.Step(0.25f);
        Assert.Equal((0.2f, false, false), (Shown, param.playFlag, param.autoRevert));

        param.autoRevert = true;
        param.PlayFloat(0.5f, 0);
        Assert.Null(param.PlayFloat(0, 5));
        game.Host.Step(1);
        Assert.Equal((1, true), (Shown, param.playFlag));
    }

    [Fact]
    public void Each_kind_answers_only_the_calls_of_its_own_type()
    {
        ShaderParam number = ShaderParamManager.CreateInt(hero, id, 10, 1);
        Assert.Null(number.PlayFloat(1, 0));
        number.PlayInt(1, 2);
        game.Host.Step(0.5f);
        Assert.Equal((8, 8, 0), (Shown, number.GetCurVInt(), number.GetCurVFloat()));
        ShaderParamManager.Recycle(number);

        ShaderParam color = ShaderParamManager.CreateColor(hero, id, Color.White, Color.Clear);
        color.PlayColor(1, Color.Black);
        game.Host.Step(0.5f);
        Assert.Equal((0.75f, new Color(0.75f, 0.75f, 0.75f)), (Shown, color.GetCurVColor()));
        Assert.Null(ShaderParamManager.Creator((EShaderParamType)3));
    }

    [Fact]
    public void A_recycled_parameter_restores_the_pool_value_and_passes_nothing_on()
    {
        ShaderParam param = ShaderParamManager.CreateFloat(hero, id, 1, 0.2f);
        param.PlayFloat(1, 0);
        game.Host.Step(0.5f);
        ShaderParamManager.Recycle(param);
        param.autoRevert = true;
        ShaderParamManager.Recycle(param);
        game.Host.Step(1);
        Assert.Equal(0.2f, Shown);

        Assert.Same(param, ShaderParamManager.CreateFloat(null, id, 3, 0));
        Assert.NotSame(param, ShaderParamManager.CreateFloat(null, id, 3, 0));
        param.PlayFloat(1, 2);
        Assert.Equal(2, param.GetCurVFloat());
        game.Host.Step(1);
        Assert.Equal((3, 0.2f), (param.GetCurVFloat(), Shown));
    }
}
