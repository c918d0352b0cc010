using Engine.Application;

namespace Engine.Ui;

/// <summary>Counts quick successive clicks at one position, to detect double clicks.</summary>
internal sealed class ClickCounter(Clocks clocks)
{
    private const float Time = 0.4f, Distance = 10;

    private (int Button, Vector2 Place, double Time, int Count) last;

    public int Count(int button, Vector2 place)
    {
        bool follows = last.Button == button && clocks.UnscaledNow - last.Time < Time && Vector2.Distance(place, last.Place) < Distance;
        last = (button, place, clocks.UnscaledNow, follows ? last.Count + 1 : 1);
        return last.Count;
    }
}
