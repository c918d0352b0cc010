using System.Collections;
using Engine.Application;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>
/// The pooled handle of one particle effect. It can be played, placed and tinted before the effect has loaded.
/// A fake or failed instance shows nothing but accepts the same calls.
/// </summary>
public class ParticleInstance : StageBehaviour
{
    private const float DefaultDuration = 5;
    private const float MinRestartInterval = 0.1f;

    private readonly List<DrawnTrail> trails = [];
    // An effect of several emitters often has none on its root.
    private readonly List<ParticleEmitter> emitters = [];
    private ParticleComplete? receiveEffect;
    private ParticleLoadedComplete? loadedCallback;
    private string key = "";
    private int loadedLayer;
    private SceneObject? effect;
    // Differs from key after Clear(false) and while another effect is loading.
    private string effectKey = "";
    private ParticleEmitter? main;
    private ParticleHelper? helper;
    private Routine? loading, repeating;
    private float removeTime, startTime, ownDuration;
    private bool isPlaying, hasOwnDuration, isLoop;
    private Color color = Color.White;
    private Vector3 scale = Vector3.One;

    public delegate void ParticleLoadedComplete(ParticleInstance particleSystem);

    /// <summary>For the caller's own use; it survives pooling.</summary>
    public int Id { get; set; }

    public EParticleType particleType { get; set; }

    public SceneObject root => SceneObject;

    public Transform rootTran => Transform;

    /// <summary>True when the effect limit or the effect switch keeps it from loading.</summary>
    public bool useFake { get; private set; }

    /// <summary>True when the effect could not be loaded.</summary>
    public bool loadFailed { get; private set; }

    /// <summary>True when it shows nothing.</summary>
    public bool empty => useFake || loadFailed;

    /// <summary>In seconds: the duration set by the caller, else the main emitter's, else 5.</summary>
    public float Duration => hasOwnDuration ? ownDuration : main != null ? main.Duration : DefaultDuration;

    public float StartTime => main != null ? main.LifetimeFactor : 0;

    /// <summary>Sets the layer of the object and all below it.</summary>
    public int layer
    {
        set
        {
            if (loadedLayer == value)
                return;
            loadedLayer = value;
            ObjectCommon.SetObjectAndChildrenLayer(root, value);
        }
    }

    /// <summary>Whether a timed removal is pending.</summary>
    internal bool IsAutoRemoveArmed { get; private set; }

    /// <summary>True from its return to the manager until its next load.</summary>
    internal bool IsReturned { get; set; }

    /// <summary>Where the manager has counted it. Callers can change its kind and flags afterwards.</summary>
    internal (CommonCounter<int, ParticleInstance> Counter, int Type)? CountedIn { get; set; }

    /// <summary>Starts loading an effect onto the given layer. A cached effect arrives inside the call; an empty key does nothing.</summary>
    public void LoadRes(string key, bool useFake, int layer)
    {
        if (string.IsNullOrEmpty(key))
            return;
        this.key = key;
        this.useFake = useFake;
        loadedLayer = layer;
        IsReturned = false;
        root.Name = key;
        StopRoutine(loading);
        if (!useFake)
            loading = ParticleResMgr.instance.LoadRes(key, receiveEffect ??= OnParticleLoaded);
    }

    /// <summary>Receives the effect object. False when the instance does not keep it; the object has then gone back to the cache.</summary>
    public bool OnParticleLoaded(string key, SceneObject? gObj)
    {
        loading = null;
        if (string.IsNullOrEmpty(key) || key != this.key || useFake || this == null)
        {
            ParticleResMgr.instance.AddCache(key, gObj);
            return false;
        }

        if (gObj == null)
        {
            loadFailed = true;
            ParticleManager.Instance.ChangeCounterToFiled(this);
            return false;
        }

        UnLoadRes();
        Adopt(gObj);
        if (isPlaying)
            PlayEffect();
        LoadsuccessCallBack();
        SetHelperColor(color);
        // The callback may have returned this instance already.
        return ReferenceEquals(effect, gObj);
    }

    /// <summary>
    /// Invokes the callback once the effect object is present, at once if it is already. It replaces a pending one and is never invoked
    /// for a fake or failed instance. An exception that it throws is logged.
    /// </summary>
    public bool AddLoadedCallBack(ParticleLoadedComplete? callBack)
    {
        if (callBack == null)
            return false;
        loadedCallback = callBack;
        return LoadsuccessCallBack();
    }

    public bool LoadsuccessCallBack()
    {
        if (effect != null)
            Callbacks.RunOnce(ref loadedCallback, this, static (callback, self) => callback(self));
        return true;
    }

    /// <summary>Plays now, or when the effect arrives. Either way <see cref="IsEnd"/> counts from this call.</summary>
    public void Play()
    {
        startTime = Time.Now;
        isPlaying = true;
        if (effect != null)
            PlayEffect();
    }

    /// <param name="dealAnimator">Also resets the animators under the effect.</param>
    public void Stop(bool dealAnimator)
    {
        if (!isPlaying)
            return;
        isPlaying = false;
        if (effect == null)
            return;
        if (dealAnimator)
        {
            root.Active = false;
            root.Active = true;
        }

        foreach (DrawnTrail trail in trails)
        {
            if (trail != null)
                trail.Clear();
        }

        StopLoopParticle();
    }

    public void StopLoopParticle()
    {
        StopRoutine(repeating);
        repeating = null;
        StopEmitters(loops: true);
    }

    /// <summary>Overrides the effect's own duration. A loop never ends.</summary>
    public void SetDuration(bool loop, float duration)
    {
        isLoop = loop;
        ownDuration = duration;
        hasOwnDuration = duration > 0 || loop;
    }

    public bool IsEnd() => !(isLoop && hasOwnDuration) && Time.Now > startTime + Duration;

    /// <summary>The seconds left: negative after the end, -1 for a loop.</summary>
    public float GetLeftTime() => isLoop && hasOwnDuration ? -1 : startTime + Duration - Time.Now;

    /// <summary>Arms the timed removal; <see cref="AutoRemoveUpdate"/> carries it out.</summary>
    /// <param name="unFollow">Detaches it from its parent, so that it stays where it is.</param>
    public void SetAutoRemove(float durtion, bool unFollow)
    {
        IsAutoRemoveArmed = true;
        removeTime = Time.Now + durtion;
        if (unFollow)
            rootTran.SetParent(RootUtility.poolRootTran, keepWorld: true);
        Enabled = true;
    }

    /// <summary>Returns the instance to the manager once its time is up; true if it did.</summary>
    public bool AutoRemoveUpdate()
    {
        if (!IsAutoRemoveArmed || Time.Now <= removeTime)
            return false;
        IsAutoRemoveArmed = false;
        ParticleManager.Instance.AddCache(this);
        return true;
    }

    /// <summary>Returns the effect object to the cache.</summary>
    public void UnLoadRes()
    {
        SceneObject? held = effect;
        effect = null;
        // Nothing of it may be played or tinted from here once it has another owner.
        StopRoutine(repeating);
        ForgetComponents();
        if (held is not null && ParticleResMgr.CheckInstance())
            ParticleResMgr.instance.AddCache(effectKey, held);
    }

    /// <summary>Resets the instance for the pool.</summary>
    /// <param name="recycleObj">False keeps the effect object attached.</param>
    public void Clear(bool recycleObj)
    {
        StopRoutine(loading);
        loading = null;
        loadedCallback = null;
        Stop(dealAnimator: false);
        if (ParticleManager.CheckInstance())
            ParticleManager.Instance.RemoveFromParticleCounter(this);
        if (recycleObj)
            UnLoadRes();
        ForgetComponents();
        SetDuration(loop: false, duration: 0);
        color = Color.White;
        scale = Vector3.One;
        IsAutoRemoveArmed = false;
        key = "";
        loadedLayer = 0;
        root.Layer = 0;
        useFake = false;
        loadFailed = false;
    }

    public void SetHelperColor(Color col)
    {
        color = col;
        if (helper != null)
            helper.SetColor(col);
    }

    public void SetScale(float scale) => SetScale(new Vector3(scale));

    public void SetScale(Vector3 scale)
    {
        this.scale = scale;
        if (effect != null)
            effect.Transform.LocalScale = scale;
    }

    public void SetPosition(Vector3 pos) => rootTran.Position = pos;

    public Vector3 GetPosition() => rootTran.Position;

    public Vector3 GetForward() => rootTran.Forward;

    public Quaternion GetRotation() => rootTran.Rotation;

    public void LookAtTarget(Vector3 worldPosTarget) => rootTran.LookAt(worldPosTarget);

    internal void BecomeFake()
    {
        useFake = true;
        UnLoadRes();
    }

    /// <summary>Loads the effect of a fake, on the layer that was asked for.</summary>
    internal void BecomeReal() => LoadRes(key, useFake: false, loadedLayer);

    protected override void OnDestroyed() => Clear(recycleObj: true);

    private void Adopt(SceneObject copy)
    {
        effect = copy;
        effectKey = key;
        Transform transform = copy.Transform;
        transform.SetParent(rootTran, keepWorld: false);
        transform.LocalPosition = Vector3.Zero;
        transform.LocalRotation = Quaternion.Identity;
        transform.LocalScale = scale;
        ObjectCommon.SetObjectAndChildrenLayer(copy, loadedLayer);
        main = copy.Get<ParticleEmitter>() ?? (transform.ChildCount > 0 ? transform.Child(0).SceneObject.Get<ParticleEmitter>() : null);
        helper = copy.Get<ParticleHelper>();
        copy.GetAllBelow(trails, inactive: true);
        copy.GetAllBelow(emitters, inactive: true);
        // If the main one plays on activation, those that don't are for the game to play.
        if (main is not { PlaysOnActivation: false })
            emitters.RemoveAll(static emitter => !emitter.PlaysOnActivation);
    }

    private void ForgetComponents()
    {
        repeating = null;
        main = null;
        helper = null;
        trails.Clear();
        emitters.Clear();
    }

    private void PlayEffect()
    {
        if (main != null && !main.Loops && isLoop && particleType == EParticleType.Entity_LAST)
            ParticleResMgr.instance.RestartRoutine(ref repeating, Repeat());
        else
            PlayEmitters();

        foreach (DrawnTrail trail in trails)
        {
            if (trail == null)
                continue;
            trail.Clear();
            trail.Enabled = false;
            trail.Enabled = true;
        }
    }

    /// <summary>Restarts an effect that doesn't loop by itself. Runs on the manager, so that it goes on after the effect was hidden.</summary>
    private IEnumerator Repeat()
    {
        float interval = main!.Duration;
        while (interval > MinRestartInterval && main != null)
        {
            // What loops by itself beside the main one goes on.
            StopEmitters(loops: false);
            PlayEmitters();
            yield return Wait.Seconds(interval);
        }
    }

    private void PlayEmitters()
    {
        main.OrNull()?.Play();
        foreach (ParticleEmitter emitter in emitters)
            emitter.OrNull()?.Play(below: false);
    }

    private void StopEmitters(bool loops)
    {
        main.OrNull()?.Stop(clear: true);
        foreach (ParticleEmitter emitter in emitters)
        {
            if (emitter != null && (loops || !emitter.Loops))
                emitter.Stop(clear: true, below: false);
        }
    }
}
