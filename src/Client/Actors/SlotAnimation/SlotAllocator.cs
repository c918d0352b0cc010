using Engine.Application;

namespace SlotAnimUtil;

/// <summary>Chooses the slot for a clip: the lowest free one, else that of the least recently played clip.</summary>
internal sealed class SlotAllocator(List<AnimationInfo> animations)
{
    private bool mayHaveFreeSlot = true;

    public void Reset() => mayHaveFreeSlot = true;

    public State? Take(AnimationInfo? current)
    {
        if (mayHaveFreeSlot && FindFree() is { } free)
            return free;
        mayHaveFreeSlot = false;
        if (FindLeastRecentlyPlayed(current) is not { } evicted)
        {
            Log.Error("Animator has no available state");
            mayHaveFreeSlot = true;
            return null;
        }

        State? slot = evicted.state;
        evicted.state = null;
        return slot;
    }

    private State? FindFree()
    {
        Span<bool> isUsed = stackalloc bool[State.MAX_STATE_NUM];
        foreach (AnimationInfo info in animations)
        {
            if (info.state is { id: >= 1 and <= State.MAX_STATE_NUM })
                isUsed[info.state.id - 1] = true;
            else if (info.state is not null)
                Log.Error("Animator has unknown state: " + info.state.id);
        }

        int index = isUsed.IndexOf(false);
        return index < 0 ? null : new State(index + 1);
    }

    private AnimationInfo? FindLeastRecentlyPlayed(AnimationInfo? current)
    {
        AnimationInfo? oldest = null;
        foreach (AnimationInfo info in animations)
        {
            if (info.state is not null && info != current && (oldest is null || info.accessTime < oldest.accessTime))
                oldest = info;
        }

        return oldest;
    }
}
