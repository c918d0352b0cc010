using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>Plays clips on the objects below it.</summary>
public sealed class Animator : Component
{
    // A position counts as reached a moment before, so that rounding can't delay an event.
    private const double Near = 1e-6;

    private readonly Pose pose = new(), target = new(), leaving = new();
    private readonly List<ClipEvent> due = [];
    private Skeleton? skeleton;
    private Playing current, next;
    private double transition, transitionLength;
    private bool isLeavingPose, isChanged = true;

    /// <summary>The states that it can play. Taken off, it keeps the pose; with the same states given back it goes on where it was.</summary>
    public AnimationController? Controller { get; set; }

    /// <summary>How fast it plays.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Whether it writes its pose also when nobody sees it.</summary>
    public bool AlwaysAnimate { get; set; }

    /// <summary>Whether clips also move the object itself.</summary>
    public bool MovesRoot { get; set; }

    /// <summary>Whether it is between two states.</summary>
    public bool InTransition => Settle() && next.State != 0;

    /// <summary>Whether the clip of the state loops.</summary>
    public bool IsLooping => Settle() && ClipOf(current) is { Loops: true };

    /// <summary>Where it is in the state: the whole part counts rounds. During a transition the state is the one that it leaves.</summary>
    public float NormalizedTime => Settle() ? (float)current.Rounds : 0;

    /// <summary>The hash of the state's name.</summary>
    public int State => Settle() ? current.State : 0;

    /// <summary>Whether there is a state of that name hash.</summary>
    public bool HasState(int hash) => Controller != null && Controller.Find(hash) != null;

    /// <summary>Plays a state; without a start, one that runs already is left alone.</summary>
    public void Play(int hash, float? start = null)
    {
        ThrowIfDestroyed();
        if (!Demand(hash) || start == null && hash == (next.State != 0 ? next.State : current.State))
            return;
        if (start != null || current.State != hash)
            current = new(hash, start ?? 0);
        next = default;
        isChanged = true;
    }

    /// <summary>Plays a state.</summary>
    public void Play(string state, float? start = null) => Play(NameHash.Of(state), start);

    /// <summary>Goes over to a state during a share of the current one's length.</summary>
    public void CrossFade(int hash, float fraction, float start = 0)
    {
        ThrowIfDestroyed();
        if (!Demand(hash))
            return;
        double length = LengthOf(current) * Math.Clamp(fraction, 0, 1);
        if (!(length > 0))
        {
            Play(hash, start);
            return;
        }

        // Out of the middle of a transition it leaves the pose that stands there.
        isLeavingPose = next.State != 0 && transition > 0;
        if (isLeavingPose)
        {
            leaving.Read(skeleton!);
            current = next;
        }

        next = new(hash, start);
        (transition, transitionLength) = (0, length);
        isChanged = true;
    }

    /// <summary>Moves on by hand; by 0 it only shows the state.</summary>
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
        current = next = default;
        isChanged = true;
        skeleton?.RestoreRestPose();
    }

    internal void Step(float seconds, bool isOwnFrame)
    {
        if (!Settle())
            return;
        due.Clear();
        double passed = (double)seconds * Speed;
        Move(ref current, passed);
        if (next.State != 0)
        {
            Move(ref next, passed);
            transition += Math.Abs(passed);
            if (transition >= transitionLength)
                (current, next, isLeavingPose) = (next, default, false);
        }

        Animators all = Module<Animators>.Current;
        skeleton ??= new(Transform);
        skeleton.Refresh(all.Tree);
        if (!isOwnFrame || isChanged || AlwaysAnimate || !Module<GraphicsState>.Current.HasContext || skeleton.IsSeen)
            WritePose(skeleton);
        isChanged = false;
        if (due.Count > 0)
            RunEvents();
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
        foreach (IPoseListener listener in skeleton.Listeners)
        {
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

        void Bind(in Playing playing)
        {
            if (playing.State != 0 && ClipOf(playing) is { } clip)
                skeleton.Bind(clip);
        }

        void Apply(Pose pose, in Playing playing)
        {
            if (ClipOf(playing) is { } clip)
                pose.Apply(clip, skeleton.Bind(clip), TimeIn(clip, playing.Rounds));
        }
    }

    private void RunEvents()
    {
        // A callback may advance this animator again, or destroy it.
        foreach (ClipEvent one in due.ToArray())
        {
            if (IsPendingDestroy || Owner!.IsPendingDestroy)
                return;
            Owner.Call(one.Method, one.Argument);
        }
    }

    /// <summary>Makes sure that a state of the controller is current: the first one at the start. False without any.</summary>
    private bool Settle()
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
        current = new(Controller.First, 0);
        return Controller.Find(current.State) != null;
    }

    private bool Demand(int hash)
    {
        if (!Settle())
            return false;
        if (HasState(hash))
            return true;
        Log.Warning($"The animator of \"{Name}\" has no state with the hash {hash}.", this);
        return false;
    }

    private MotionClip? ClipOf(in Playing playing) => Controller!.Find(playing.State) is { } state ? Controller.ClipOf(state) : null;

    /// <summary>The seconds that a round of a state takes.</summary>
    private double LengthOf(in Playing playing)
    {
        AnimationState? state = Controller!.Find(playing.State);
        return state == null || state.Speed == 0 ? 0 : (Controller.ClipOf(state)?.Length ?? 0) / Math.Abs(state.Speed);
    }

    private void Move(ref Playing playing, double seconds)
    {
        if (seconds == 0 || Controller!.Find(playing.State) is not { } state)
            return;
        MotionClip? clip = Controller.ClipOf(state);
        double before = playing.Rounds;
        if (clip is not { Length: > 0 })
        {
            playing.Rounds = 1;
            return;
        }

        playing.Rounds += seconds * state.Speed / clip.Length;
        if (!clip.Loops)
            playing.Rounds = Math.Clamp(playing.Rounds, 0, Math.Max(1, before));
        if (clip.Events.Count > 0)
            Collect(clip, before, playing.Rounds, playing.IsFresh);
        playing.IsFresh = false;
    }

    /// <summary>Finds the events between two positions, in the order in which they are passed.</summary>
    private void Collect(MotionClip clip, double from, double to, bool withStart)
    {
        bool isForward = to >= from;
        double near = isForward ? Near : -Near;
        double low = Math.Min(from, to) + near, high = Math.Max(from, to) + near;
        double firstRound = clip.Loops ? Math.Floor(low) : 0, lastRound = clip.Loops ? Math.Floor(high) : 0;
        if (withStart)
            (low, high) = isForward ? (low - 2 * Near, high) : (low, high + 2 * Near);
        int before = due.Count;
        for (double round = firstRound; round <= lastRound; round++)
        {
            foreach (ClipEvent one in clip.Events)
            {
                double place = round + one.Time / clip.Length;
                if (isForward ? place > low && place <= high : place >= low && place < high)
                    due.Add(one);
            }
        }

        if (!isForward)
            due.Reverse(before, due.Count - before);
    }

    private static float TimeIn(MotionClip clip, double rounds)
    {
        if (!clip.Loops)
            return (float)(Math.Clamp(rounds, 0, 1) * clip.Length);
        return (float)((rounds - Math.Floor(rounds)) * clip.Length);
    }

    /// <summary>A state and how far it is; the state 0 is none.</summary>
    private struct Playing(int state, double rounds)
    {
        public int State = state;
        public double Rounds = rounds;

        /// <summary>Nothing has been passed yet, so an event right at the start is still due.</summary>
        public bool IsFresh = true;
    }
}
