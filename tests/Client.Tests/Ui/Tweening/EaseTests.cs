namespace Client.Tests.Ui.Tweening;

public sealed class EaseTests
{
    [Fact]
    public void Every_ease_maps_to_its_function_and_runs_from_0_to_1()
    {
        foreach (EaseFunctions.Ease ease in Enum.GetValues<EaseFunctions.Ease>())
        {
            EaseFunctions.EaseDelegate curve = EaseFunctions.GetEase(ease);
            Assert.Equal((0, 1), (MathF.Round(curve(0), 5), MathF.Round(curve(1), 5)));
            // The function's name must match the value: "easeInOutQuad" for QuadInOut.
            string name = ease.ToString();
            int variant = name.IndexOfAny(['I', 'O'], 1);
            Assert.Equal(ease == 0 ? "easeLinear" : "ease" + name[variant..] + name[..variant], curve.Method.Name);
        }

        Assert.Equal(41, Enum.GetValues<EaseFunctions.Ease>().Length);
    }

    [Theory]
    [InlineData(EaseFunctions.Ease.QuadIn, 0.5f, 0.25f)]
    [InlineData(EaseFunctions.Ease.QuadInOut, 0.75f, 0.875f)]
    [InlineData(EaseFunctions.Ease.QuadOutIn, 0.75f, 0.625f)]
    [InlineData(EaseFunctions.Ease.CubicOut, 0.5f, 0.875f)]
    [InlineData(EaseFunctions.Ease.QuartOut, 0.5f, 0.9375f)]
    [InlineData(EaseFunctions.Ease.QuintOut, 0.5f, 0.96875f)]
    [InlineData(EaseFunctions.Ease.ExpoInOut, 0.5f, 0.5f)]
    [InlineData(EaseFunctions.Ease.CircIn, 0.6f, 0.2f)]
    [InlineData(EaseFunctions.Ease.SineInOut, 0.25f, 0.146447f)]
    [InlineData(EaseFunctions.Ease.ElasticOut, 0.5f, 1.015625f)]
    [InlineData(EaseFunctions.Ease.ElasticInOut, 0.5f, 0.5f)]
    [InlineData(EaseFunctions.Ease.BounceOut, 0.8f, 0.94f)]
    [InlineData(EaseFunctions.Ease.BounceIn, 0.2f, 0.06f)]
    [InlineData(EaseFunctions.Ease.BackIn, 0.5f, -0.087698f)]
    [InlineData((EaseFunctions.Ease)41, 0.3f, 0.3f)]
    [InlineData((EaseFunctions.Ease)(-1), 0.3f, 0.3f)]
    public void Eases_give_the_expected_values(EaseFunctions.Ease ease, float t, float value) => Assert.Equal(value, EaseFunctions.GetEase(ease)(t), 5);
}
