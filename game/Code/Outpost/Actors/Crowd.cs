using Engine.Application;
using QUON.Common;

namespace Outpost;

/// <summary>Ranks of baked soldiers. However many there are, they take the draw calls of one.</summary>
internal sealed class Crowd(Transform parent) : IDisposable
{
    public const int RankLength = 10, MaxRanks = 10;

    private const float Scale = 0.7f, Spacing = 0.85f, FrontDistance = 6;

    private readonly List<SimpleEntity> soldiers = [];
    private string clip = "idle";

    public void Resize(int count)
    {
        while (soldiers.Count > count)
        {
            SimpleEntity.Destroy(soldiers[^1]);
            soldiers.RemoveAt(soldiers.Count - 1);
        }

        while (soldiers.Count < count)
        {
            var (rank, file) = Math.DivRem(soldiers.Count, RankLength);
            var place = new Vector3(file - RankLength / 2f + 0.25f + rank % 2 * 0.5f, 0, rank) * Spacing + new Vector3(0, 0, FrontDistance);
            soldiers.Add(SimpleEntity.Create("soldier", parent.ToWorld(place), angle: 180, parent, Animate));
            soldiers[^1].SetScale(Scale);
        }
    }

    public void Play(string name)
    {
        clip = name;
        soldiers.ForEach(Animate);
    }

    public void Dispose() => SimpleEntity.DestroyByList(soldiers);

    /// <summary>Plays the clip at a random speed, so that the soldiers drift out of step.</summary>
    private void Animate(SimpleEntity soldier) => soldier.PlayAnimation(clip, speed: 0.8f + 0.4f * App.Random.NextSingle(), reStart: true);
}
