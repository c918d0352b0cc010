using System.Collections;
using Engine.Application;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>
/// An effect in the scene: it plays and moves as it is told, also before it is loaded. One that is only a stand-in shows nothing;
/// callers need not care.
/// </summary>
public class ParticleInstance : StageBehaviour
{
    private const float UsualDuration = 5;
    private const float ShortestRound = 0.1f;

    private string key = "";
    private int loadedLayer;
    private float removeTime, startTime, ownDuration;
    private SceneObject? effect;
    private Routine? loading, repeating;
    private bool isPlaying, hasOwnDuration, isLoop;
    private DrawnTrail[] trails = [];
    private ParticleEmitter? main;
    private ParticleHelper? helper;
    private Color color = Color.White;
    private Vector3 scale = Vector3.One;
    private ParticleLoadedComplete? loaded;

    public delegate void ParticleLoadedComplete(ParticleInstance particleSystem);

    /// <summary>Free for the caller.</summary>
    public int Id { get; set; }

    public EParticleType particleType { get; set; }

    public SceneObject root => SceneObject;

    public Transform rootTran => Transform;

    /// <summary>Whether it is only a stand-in.</summary>
    public bool useFake { get; private set; }

    /// <summary>Whether there is no such effect.</summary>
    public bool loadFailed { get; private set; }

    /// <summary>Whether nothing is ever seen of it.</summary>
    public bool empty => useFake || loadFailed;

    /// <summary>How long it plays, in seconds.</summary>
    public float Duration => hasOwnDuration ? ownDuration : main != null ? main.Duration : UsualDuration;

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

    internal string ParticleKey => key;

    /// <summary>Whether the manager is to take it back at a time.</summary>
    internal bool IsRemovedLater { get; private set; }

    /// <summary>Shows an effect as soon as it is loaded.</summary>
    public void LoadRes(string key, bool useFake, int layer)
    {
        if (string.IsNullOrEmpty(key))
            return;
        (this.key, loadedLayer, this.useFake) = (key, layer, useFake);
        root.Name = key;
        if (!useFake)
            loading = ParticleResMgr.instance.LoadRes(key, OnParticleLoaded);
    }

    /// <summary>Takes the copy that was asked for; false when it is no longer wanted.</summary>
    public bool OnParticleLoaded(string key, SceneObject? gObj)
    {
        loading = null;
        if (string.IsNullOrEmpty(key) || key != this.key || useFake)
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
        effect = gObj;
        Transform place = gObj.Transform;
        place.SetParent(rootTran, keepWorld: false);
        (place.LocalPosition, place.LocalScale, place.LocalRotation) = (Vector3.Zero, scale, Quaternion.Identity);
        ObjectCommon.SetObjectAndChildrenLayer(gObj, loadedLayer);
        main = gObj.Get<ParticleEmitter>() ?? (place.ChildCount > 0 ? place.Child(0).SceneObject.Get<ParticleEmitter>() : null);
        helper = gObj.Get<ParticleHelper>();
        trails = gObj.GetAllBelow<DrawnTrail>(inactive: true);
        if (isPlaying)
            PlayEffect();
        LoadsuccessCallBack();
        SetHelperColor(color);
        return true;
    }

    /// <summary>Calls back once when the effect is there. Only the latest callback counts.</summary>
    public bool AddLoadedCallBack(ParticleLoadedComplete? callBack)
    {
        if (callBack == null)
            return false;
        loaded = callBack;
        return LoadsuccessCallBack();
    }

    public bool LoadsuccessCallBack()
    {
        if (effect == null)
            return true;
        ParticleLoadedComplete? told = loaded;
        loaded = null;
        told?.Invoke(this);
        return true;
    }

    /// <summary>Plays, if need be as soon as the effect is there. Its time begins now.</summary>
    public void Play()
    {
        startTime = Time.Now;
        isPlaying = true;
        if (effect != null)
            PlayEffect();
    }

    /// <param name="dealAnimator">Whether animators begin anew, too.</param>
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
        if (main != null)
            main.Stop(clear: true);
    }

    /// <summary>Lets the effect last so long instead of as long as it was made for, or without end.</summary>
    public void SetDuration(bool loop, float duration) => (isLoop, ownDuration, hasOwnDuration) = (loop, duration, duration > 0 || loop);

    public bool IsEnd() => !(isLoop && hasOwnDuration) && Time.Now > startTime + Duration;

    /// <summary>The seconds left, -1 without end.</summary>
    public float GetLeftTime() => isLoop && hasOwnDuration ? -1 : startTime + Duration - Time.Now;

    /// <summary>Has the manager take it back after so many seconds.</summary>
    /// <param name="unFollow">Whether it leaves what it is attached to.</param>
    public void SetAutoRemove(float durtion, bool unFollow)
    {
        IsRemovedLater = true;
        removeTime = Time.Now + durtion;
        if (unFollow)
            rootTran.SetParent(RootUtility.poolRootTran, keepWorld: false);
        Enabled = true;
    }

    /// <summary>True when its time had come.</summary>
    public bool AutoRemoveUpdate()
    {
        if (!IsRemovedLater || Time.Now <= removeTime)
            return false;
        IsRemovedLater = false;
        ParticleManager.Instance.AddCache(this);
        return true;
    }

    /// <summary>Gives the effect's copy back.</summary>
    public void UnLoadRes()
    {
        if (effect != null && ParticleResMgr.CheckInstance())
            ParticleResMgr.instance.AddCache(key, effect);
        // Whoever gets the copy next plays and colours it alone.
        StopRoutine(repeating);
        (effect, repeating, trails, main, helper) = (null, null, [], null, null);
    }

    /// <summary>Makes it as new.</summary>
    /// <param name="recycleObj">Whether the effect's copy is given back.</param>
    public void Clear(bool recycleObj)
    {
        if (loading != null && root.ActiveInTree && ParticleResMgr.CheckInstance())
            ParticleResMgr.instance.StopRoutine(loading);
        loading = null;
        (helper, color, scale, IsRemovedLater, removeTime) = (null, Color.White, Vector3.One, false, 0);
        Stop(false);
        loaded = null;
        if (ParticleManager.CheckInstance())
            ParticleManager.Instance.RemoveFromParticleCounter(this);
        if (recycleObj)
            UnLoadRes();
        (trails, main, key, loadedLayer, root.Layer) = ([], null, "", 0, 0);
        (useFake, isPlaying, loadFailed, hasOwnDuration, isLoop, ownDuration) = (false, false, false, false, false, 0);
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

    /// <summary>Only a stand-in from now on: its effect is gone until it is loaded again.</summary>
    internal void BecomeFake()
    {
        UnLoadRes();
        useFake = true;
    }

    protected override void OnDestroyed() => Clear(true);

    private void PlayEffect()
    {
        if (main != null)
        {
            if (!main.Loops && isLoop && particleType == EParticleType.Entity_LAST)
                RestartRoutine(ref repeating, Repeat());
            else
                main.Play();
        }

        foreach (DrawnTrail trail in trails)
        {
            if (trail == null)
                continue;
            trail.Clear();
            trail.Enabled = false;
            trail.Enabled = true;
        }
    }

    /// <summary>Plays an effect that ends by itself again and again.</summary>
    private IEnumerator Repeat()
    {
        float round = main!.Duration;
        while (round > ShortestRound && main != null)
        {
            main.Stop(clear: true);
            main.Play();
            yield return Wait.Seconds(round);
        }
    }
}
