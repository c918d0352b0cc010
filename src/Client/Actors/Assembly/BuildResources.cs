using Engine.Scene;

namespace QUON.Resource;

/// <summary>
/// The holds and clones that one build has taken. Release goes by this record and not by the descriptor,
/// which the game code may have changed in the meantime.
/// </summary>
internal sealed class BuildResources(ActorAssemble owner)
{
    private readonly List<(IActorRes Manager, string Key)> holds = [];
    private readonly Stack<(IActorRes Manager, string Key, SceneObject Clone)> clones = [];

    public bool HasClones => clones.Count > 0;

    public void RecordHold(IActorRes manager, string key) => holds.Add((manager, key));

    public bool ForgetHold(IActorRes manager, string key) => holds.Remove((manager, key));

    public SceneObject? TakeClone(IActorRes manager, string? key)
    {
        if (manager.GetActorElement(key, isClone: true) is not SceneObject clone)
            return null;
        clones.Push((manager, key!, clone));
        return clone;
    }

    public void Release()
    {
        // Newest first, so that the parts leave the skeleton before it is pooled.
        while (clones.TryPop(out var taken))
            taken.Manager.AddCach(taken.Key, taken.Clone);
        foreach (var (manager, key) in holds)
            manager.DropHold(key, owner);
        holds.Clear();
    }
}
