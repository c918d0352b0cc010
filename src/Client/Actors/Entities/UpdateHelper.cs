using Engine.Application;

namespace QUON.Common;

/// <summary>
/// Invokes registered actions once per frame. Actions are compared by target and method, so register method groups, not fresh lambdas.
/// Changes made during the walk take effect in the next frame.
/// </summary>
public class UpdateHelper : StageBehaviourSingle<UpdateHelper>
{
    private readonly List<Action> actions = [];
    private readonly List<Action> pendingAdditions = [];
    private readonly List<Action> pendingRemovals = [];
    private bool isWalking;

    public void RegisterUpdateAction(Action? act)
    {
        if (act is null)
            return;
        pendingRemovals.Remove(act);
        if (!actions.Contains(act))
            AddOnce(isWalking ? pendingAdditions : actions, act);
    }

    public void UnRegisterUpdateAction(Action? act)
    {
        if (act is null)
            return;
        pendingAdditions.Remove(act);
        if (!isWalking)
            actions.Remove(act);
        else if (actions.Contains(act))
            AddOnce(pendingRemovals, act);
    }

    protected override void OnUpdate(float deltaTime)
    {
        foreach (Action action in pendingAdditions)
            AddOnce(actions, action);
        pendingAdditions.Clear();
        foreach (Action action in pendingRemovals)
            actions.Remove(action);
        pendingRemovals.Clear();

        isWalking = true;
        foreach (Action action in actions)
            Callbacks.Run(action);
        isWalking = false;
    }

    private static void AddOnce(List<Action> list, Action action)
    {
        if (!list.Contains(action))
            list.Add(action);
    }
}
