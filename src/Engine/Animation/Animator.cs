using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>Plays the clips of a controller on this object's descendants, matching bones by name.</summary>
public sealed class Animator : Component
{
    // Tolerance in normalized time, so that rounding can't delay an event by a frame.
    private const double Tolerance = 1e-6;

    // At an absurd speed, the events of all loops would freeze the game.
    private const double MaxLoopsPerStep = 1000;

    // Beyond this normalized time, adding a frame's progress would lose precision.
    private const float MaxStart = 1e6f;

    private readonly Pose pose = new(), target = new(), leaving = new();
    private readonly List<ClipEvent> dueEvents = [];
    private Skeleton? skeleton;
    private Playback current, next;
    private double transition, transitionLength;
    private bool isLeavingPose, isChanged = true;

    /// <summary>The states to play. Null freezes the pose; assigning a controller with the same states resumes playback.</summary>
    public AnimationController? Controller { get; set; }

    /// <summary>The playback speed factor; negative plays backwards. NaN and infinity act as 0.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>
    /// Writes the pose even while no camera sees any of the renderers, which a clip may bring back into view. Turn it off to save time in a crowd whose
    /// clips stay in place. Time and events advance either way.
    /// </summary>
    public bool AlwaysAnimate { get; set; } = true;

    /// <summary>Whether clips may also move the animator's own transform.</summary>
    public bool MovesRoot { get; set; }

    /// <summary>True during a cross-fade.</summary>
    public bool InTransition => EnsureState() && next.State != 0;

    /// <summary>Whether the current state's clip loops.</summary>
    public bool IsLooping => EnsureState() && ClipOf(current) is { Loops: true };

    /// <summary>The position in the current state; the integer part counts loops. During a cross-fade it refers to the outgoing state.</summary>
    public float NormalizedTime => EnsureState() ? (float)current.NormalizedTime : 0;

    /// <summary>The name hash of the current state; 0 without a controller.</summary>
    public int State => EnsureState() ? current.State : 0;

    /// <summary>Whether the controller has a state with this name hash.</summary>
    public bool HasState(int hash) => Controller != null && Controller.Find(hash) != null;

    /// <summary>Switches to a state at once. An unknown state logs a warning and changes nothing.</summary>
    /// <param name="start">The normalized start time. When null, a state that is already playing is not restarted.</param>
    public void Play(int hash, float? start = null)
    {
        ThrowIfDestroyed();
        if (!CheckState(hash) || start == null && hash == (next.State != 0 ? next.State : current.State))
            return;
        if (start != null || current.State != hash)
            current = Begin(hash, start ?? 0);
        next = default;
        isChanged = true;
    }

    /// <inheritdoc cref="Play(int, float?)"/>
    public void Play(string state, float? start = null) => Play(NameHash.Of(state), start);

    /// <summary>Blends into a state. An unknown state logs a warning and changes nothing.</summary>
    /// <param name="fraction">The duration of the blend, as a fraction of the current state's length.</param>
    /// <param name="start">The normalized start time in the new state.</param>
    public void CrossFade(int hash, float fraction, float start = 0)
    {
        ThrowIfDestroyed();
        if (!CheckState(hash))
            return;
        double length = LengthOf(current) * Math.Clamp(fraction, 0, 1);
        if (!(length > 0))
        {
            Play(hash, start);
            return;
        }

        // A fade that has not advanced yet is only replaced: the pose to leave stays the same.
        if (next.State == 0)
            isLeavingPose = false;
        else if (transition > 0)
        {
            // Continue an interrupted cross-fade from a snapshot of the pose that it has reached.
            leaving.Read(skeleton!);
            isLeavingPose = true;
            current = next;
        }

        next = Begin(hash, start);
        (transition, transitionLength) = (0, length);
        isChanged = true;
    }

    /// <summary>Advances playback manually, writes the pose and raises due events. With 0 it only writes the pose.</summary>
    public void Advance(float seconds)
    {
        ThrowIfDestroyed();
        Step(seconds, isOwnFrame: false);
    }

    internal override void SwitchedOn() => Module<Animators>.Current.Add(this);

    internal override void SwitchedOff()
    {
        Module<Animators>.Current.Remove(this);
        if (Owner!.ActiveInTree)
            return;
        ForgetState();
        skeleton?.RestoreRestPose();
    }

    internal void Step(float seconds, bool isOwnFrame)
    {
        if (!EnsureState())
            return;
        dueEvents.Clear();
        double passed = (double)Numbers.FiniteOrZero(seconds) * Numbers.FiniteOrZero(Speed);
        Move(ref current, passed);
        if (next.State != 0)
        {
            Move(ref next, passed);
            transition += Math.Abs(passed);
            if (transition >= transitionLength)
            {
                current = next;
                next = default;
                isLeavingPose = false;
            }
        }

        // Copied before the pose listeners run, because they and the event handlers may advance this animator again.
        ClipEvent[] due = dueEvents.Count == 0 ? [] : [.. dueEvents];
        var owner = (Owner!.Life, Owner.ActiveInTree);
        skeleton ??= new(Transform);
        skeleton.Refresh(Module<Animators>.Current.Tree);
        bool isSeen = !isOwnFrame || isChanged || AlwaysAnimate || !Module<GraphicsState>.Current.HasContext || skeleton.IsVisible;
        isChanged = false;
        if (isSeen)
            WritePose(skeleton);
        foreach (ClipEvent clipEvent in due)
        {
            // A handler may have given the object to another owner.
            if (owner != (Owner.Life, Owner.ActiveInTree) || IsPendingDestroy || Owner.IsPendingDestroy)
                return;
            Owner.Call(clipEvent.Method, clipEvent.Argument);
        }
    }

    private void ForgetState()
    {
        current = next = default;
        isChanged = true;
    }

    private void WritePose(Skeleton skeleton)
    {
        // Binding a clip can add bones, so it comes before the poses are sized.
        Bind(current);
        Bind(next);
        pose.SetToRest(skeleton);
        if (isLeavingPose && next.State != 0)
            pose.CopyFrom(leaving);
        else
            Apply(pose, current);
        if (next.State != 0)
        {
            target.SetToRest(skeleton);
            Apply(target, next);
            pose.Mix(target, (float)(transition / transitionLength));
        }

        pose.Write(skeleton, MovesRoot);
        for (int i = 0; i < skeleton.Listeners.Count; i++)
        {
            IPoseListener listener = skeleton.Listeners[i];
            try
            {
                if (IsAlive(listener))
                    listener.PoseApplied();
            }
            catch (Exception e)
            {
                Log.Exception(e, listener);
            }
        }

        void Bind(in Playback playback)
        {
            if (playback.State != 0 && ClipOf(playback) is { } clip)
                skeleton.Bind(clip);
        }

        void Apply(Pose pose, in Playback playback)
        {
            if (ClipOf(playback) is { } clip)
                pose.Apply(clip, skeleton.Bind(clip), TimeIn(clip, playback.NormalizedTime));
        }
    }

    /// <summary>Falls back to the default state when the controller lacks the current one. False when there is no state to play.</summary>
    private bool EnsureState()
    {
        if (Controller == null)
            return false;
        if (current.State != 0 && Controller.Find(current.State) != null)
        {
            if (next.State != 0 && Controller.Find(next.State) == null)
                next = default;
            return true;
        }

        next = default;
        current = new(Controller.DefaultState, 0);
        return Controller.Find(current.State) != null;
    }

    private bool CheckState(int hash)
    {
        if (!EnsureState())
            return false;
        if (HasState(hash))
            return true;
        Log.Warning($"The animator of \"{Name}\" has no state with the hash {hash}.", this);
        return false;
    }

    /// <summary>A clip that doesn't loop begins at its end if the state plays it backwards, as a gate that closes.</summary>
    private Playback Begin(int hash, float start)
    {
        if (start == 0 && Controller!.Find(hash) is { Speed: < 0 } state && Controller.ClipOf(state) is { Loops: false })
            start = 1;
        return new(hash, Math.Abs(start) <= MaxStart ? start : 0);
    }

    private MotionClip? ClipOf(in Playback playback) => Controller!.Find(playback.State) is { } state ? Controller.ClipOf(state) : null;

    /// <summary>The duration of one loop of a state in seconds, at the state's speed. A still pose counts as a second.</summary>
    private double LengthOf(in Playback playback)
    {
        AnimationState state = Controller!.Find(playback.State)!;
        float length = (Controller.ClipOf(state)?.Length ?? 0) / Math.Abs(state.Speed);
        return length > 0 && float.IsFinite(length) ? length : 1;
    }

    private void Move(ref Playback playback, double seconds)
    {
        if (seconds == 0 || Controller!.Find(playback.State) is not { } state)
            return;
        MotionClip? clip = Controller.ClipOf(state);
        double before = playback.NormalizedTime;
        if (clip is not { Length: > 0 })
        {
            // A clip with a single key has no length, but it may have events.
            if (clip != null && playback.IsFresh)
                dueEvents.AddRange(clip.Events);
            playback.NormalizedTime = 1;
            playback.IsFresh = false;
            return;
        }

        playback.NormalizedTime += Math.Clamp(seconds * state.Speed / clip.Length, -MaxLoopsPerStep, MaxLoopsPerStep);
        if (!clip.Loops)
            playback.NormalizedTime = Math.Clamp(playback.NormalizedTime, 0, Math.Max(1, before));
        if (clip.Events.Count > 0)
            CollectEvents(clip, before, playback.NormalizedTime, playback.IsFresh);
        playback.IsFresh = false;
    }

    /// <summary>Queues the events between two normalized times, in playback order.</summary>
    private void CollectEvents(MotionClip clip, double from, double to, bool withStart)
    {
        bool isForward = to >= from;
        double tolerance = isForward ? Tolerance : -Tolerance;
        double low = Math.Min(from, to) + tolerance, high = Math.Max(from, to) + tolerance;
        double firstLoop = clip.Loops ? Math.Floor(low) : 0;
        if (withStart)
            (low, high) = isForward ? (low - 2 * Tolerance, high) : (low, high + 2 * Tolerance);
        double lastLoop = clip.Loops ? Math.Floor(high) : 0;
        int before = dueEvents.Count;
        for (double loop = firstLoop; loop <= lastLoop; loop++)
        {
            int first = dueEvents.Count;
            foreach (ClipEvent clipEvent in clip.Events)
            {
                double eventTime = loop + clipEvent.Time / clip.Length;
                if (isForward ? eventTime > low && eventTime <= high : eventTime >= low && eventTime < high)
                    AddInOrder(clipEvent, first);
            }
        }

        if (!isForward)
            dueEvents.Reverse(before, dueEvents.Count - before);
    }

    /// <summary>The game may add a clip's events in any order.</summary>
    private void AddInOrder(in ClipEvent clipEvent, int first)
    {
        int place = dueEvents.Count;
        while (place > first && dueEvents[place - 1].Time > clipEvent.Time)
            place--;
        dueEvents.Insert(place, clipEvent);
    }

    private static float TimeIn(MotionClip clip, double normalizedTime)
    {
        if (!clip.Loops)
            return (float)(Math.Clamp(normalizedTime, 0, 1) * clip.Length);
        return (float)((normalizedTime - Math.Floor(normalizedTime)) * clip.Length);
    }

    /// <summary>A state hash (0 for none) and its normalized time.</summary>
    private struct Playback(int state, double normalizedTime)
    {
        public int State = state;
        public double NormalizedTime = normalizedTime;

        /// <summary>True until the first step, so that an event exactly at the start still fires.</summary>
        public bool IsFresh = true;
    }
}
