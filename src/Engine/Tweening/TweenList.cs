using Engine.Application;

namespace Engine.Tweening;

/// <summary>Steps the playing tweens once per frame.</summary>
internal sealed class TweenList(Clocks clocks)
{
    private readonly List<Tween> running = [], fresh = [];

    public void Add(Tween tween) => fresh.Add(tween);

    public Tween? Find(Predicate<Tween> match) => running.Find(match);

    /// <summary>Activates the tweens added so far; those added after this call start in the next frame.</summary>
    public void Gather()
    {
        running.AddRange(fresh);
        fresh.Clear();
    }

    public void Run()
    {
        int kept = 0;
        for (int i = 0; i < running.Count; i++)
        {
            Tween tween = running[i];
            try
            {
                tween.Step(tween.Unscaled ? clocks.UnscaledDelta : clocks.Delta);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }

            if (tween.IsPlaying)
                running[kept++] = tween;
            else
                tween.IsListed = false;
        }

        running.RemoveRange(kept, running.Count - kept);
    }
}
