using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>Sizes two bars to fill the gaps that <see cref="UIAdapter"/> leaves above and below a panel.</summary>
public class UIAdapterBlackBg : StageBehaviour
{
    public static int s_topHeight;

    public SpriteImage? topImg, bottomImg;

    static UIAdapterBlackBg() => App.Ended += static () => s_topHeight = 0;

    protected override void OnEnabled()
    {
        if (topImg == null || bottomImg == null)
            return;
        var (min, max) = UIAdapter.Offsets();
        SetHeight(topImg, -max.Y);
        s_topHeight = (int)-max.Y;
        SetHeight(bottomImg, min.Y);
    }

    private static void SetHeight(SpriteImage bar, float height) => bar.Rectangle.SizeDifference = bar.Rectangle.SizeDifference with { Y = height };
}
