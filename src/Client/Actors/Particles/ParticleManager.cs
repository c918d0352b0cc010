using Engine.Application;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>Rents out effect instances. Above the effect limit, or while effects are off, callers get fakes that show nothing.</summary>
public class ParticleManager : Singleton<ParticleManager>
{
    private const int DefaultMaxActiveEffects = 200;

    /// <summary>The quality of effects that are loaded from now on.</summary>
    public static int s_fx_level;
    /// <summary>The maximum number of real Entity and Entity_LAST instances.</summary>
    public static int s_maxActiveEffect = DefaultMaxActiveEffects;

    private static readonly int[] countedTypes = [(int)EParticleType.Entity, (int)EParticleType.Entity_LAST];

    private static readonly EParticleType[] switchedOff =
        [EParticleType.Unknown, EParticleType.Entity, EParticleType.Entity_LAST, EParticleType.Scene, EParticleType.Other];

    private static readonly EParticleType[] switchedOn = [EParticleType.Unknown, EParticleType.Entity_LAST, EParticleType.Scene, EParticleType.Other];

    private static bool areEffectsOff;

    private readonly Dictionary<string, ParticlePreloadInfo> preloaded = [];
    private readonly CommonCounter<int, ParticleInstance> real = new(), fake = new(), failed = new();
    // Instances that wait for their timed removal.
    private readonly List<ParticleInstance> leaving = [];
    private Transform? activeRoot;

    static ParticleManager() => App.Ended += static () =>
    {
        s_fx_level = 0;
        s_maxActiveEffect = DefaultMaxActiveEffects;
        areEffectsOff = false;
    };

    public enum EParticleState
    {
        State_Real = 0,
        State_Fake = 1,
        State_Failed = 2,
        State_All = 3,
    }

    /// <summary>Switches effects off and on. Running UI and Static effects stay, and Entity effects don't come back.</summary>
    public static bool disableEffect
    {
        get => areEffectsOff;
        set
        {
            if (areEffectsOff == value)
                return;
            areEffectsOff = value;
            if (value)
                Instance.DisableAllParticle();
            else
                Instance.EnableAllParticle();
        }
    }

    /// <summary>The persistent parent of rented instances.</summary>
    public Transform activeRootTran => RootUtility.Root(ref activeRoot, "Fx_Active");

    public void AttachFx(Transform? target)
    {
        if (target != null)
            target.SetParent(activeRootTran, keepWorld: true);
    }

    /// <summary>Rents an instance and starts its load; null only for an empty name. Return it with <see cref="AddCache(ParticleInstance?)"/>.</summary>
    public ParticleInstance? GetParticleInstance(string? name, EParticleType type, int sceneObjectLayer)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        bool useFake = hasFake(type);
        if (ComponentPool.Instance.GetStageBehaviour<ParticleInstance>() is not { } instance)
            return null;
        instance.rootTran.SetParent(activeRootTran, keepWorld: false);
        instance.root.Active = true;
        instance.particleType = type;
        instance.Enabled = false;
        instance.LoadRes(name, useFake, sceneObjectLayer);
        MoveTo(instance.loadFailed ? failed : useFake ? fake : real, instance);
        return instance;
    }

    /// <summary>Whether an effect of a kind would be a fake now.</summary>
    public bool hasFake(EParticleType type) => type switch
    {
        EParticleType.UI or EParticleType.PreLoad => false,
        _ when areEffectsOff => true,
        EParticleType.Static or EParticleType.Scene => false,
        _ => real.GetTypeCount(countedTypes) >= s_maxActiveEffect,
    };

    /// <summary>Returns an instance to the pool. A repeated call does nothing.</summary>
    public void AddCache(ParticleInstance? parInstance)
    {
        if (parInstance == null || parInstance.IsReturned)
            return;
        parInstance.IsReturned = true;
        parInstance.Clear(recycleObj: true);
        if (!parInstance.root.Active || parInstance.root.ActiveInTree)
            ComponentPool.Instance.Return(parInstance);
        else
            ParticleResMgr.instance.AddParticleInstanceToCache(parInstance);
    }

    /// <summary>Returns an instance after a delay in seconds; with 0 or less it is hidden at once.</summary>
    /// <param name="unFollow">Detaches it from its parent, so that it stays where it is.</param>
    public void AddCache(ParticleInstance? parInstance, float durtion, bool unFollow)
    {
        if (parInstance == null || parInstance.IsReturned)
            return;
        if (durtion <= 0)
            parInstance.root.Active = false;
        parInstance.SetAutoRemove(durtion, unFollow);
        leaving.Add(parInstance);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (ParticleResMgr.CheckInstance())
            ParticleResMgr.instance.DestroySurplus();
        UIParticleController.UpdateDuration();
        for (int i = leaving.Count - 1; i >= 0; i--)
        {
            // Also drops instances that were returned early or destroyed.
            if (leaving[i] == null || !leaving[i].IsAutoRemoveArmed || leaving[i].AutoRemoveUpdate())
                leaving.RemoveAt(i);
        }
    }

    /// <summary>Returns all instances of a kind.</summary>
    public void ClearType(EParticleType type)
    {
        foreach (ParticleInstance instance in GetParticleList(type))
            AddCache(instance);
    }

    /// <summary>Loads an effect before it is needed.</summary>
    public void PreLoad(string? key, ParticlePrealoadType preloadType)
    {
        if (string.IsNullOrEmpty(key))
            return;
        if (preloaded.TryGetValue(key, out ParticlePreloadInfo? info))
        {
            if (preloadType > info.type)
                info.type = preloadType;
            return;
        }

        if (preloadType == ParticlePrealoadType.Default)
        {
            ParticleResMgr.instance.LoadRes(key, static (name, copy) =>
            {
                ParticleResMgr.instance.AddCache(name, copy);
                return false;
            });
            return;
        }

        if (GetParticleInstance(key, EParticleType.PreLoad, 0) is not { } instance)
            return;
        instance.root.Active = false;
        preloaded.Add(key, new ParticlePreloadInfo(preloadType, instance));
    }

    /// <summary>Releases all preloads except those of the type Always.</summary>
    public void UnLoadPreload()
    {
        foreach ((string key, ParticlePreloadInfo info) in preloaded)
        {
            if (info.type == ParticlePrealoadType.Always)
                continue;
            // ClearType may have returned it, and by now it can show another effect.
            if (info.instance.particleType == EParticleType.PreLoad)
                AddCache(info.instance);
            preloaded.Remove(key);
        }
    }

    public int GetParticleCount(EParticleType type, EParticleState state) => state switch
    {
        EParticleState.State_Real => real.GetTypeCount((int)type),
        EParticleState.State_Fake => fake.GetTypeCount((int)type),
        EParticleState.State_Failed => failed.GetTypeCount((int)type),
        EParticleState.State_All => real.GetTypeCount((int)type) + fake.GetTypeCount((int)type) + failed.GetTypeCount((int)type),
        _ => 0,
    };

    /// <summary>The manager's own list, not a copy.</summary>
    public List<ParticleInstance>? GetParticleList(EParticleType type, EParticleState state) => state switch
    {
        EParticleState.State_Real => real.GetList((int)type),
        EParticleState.State_Fake => fake.GetList((int)type),
        EParticleState.State_Failed => failed.GetList((int)type),
        _ => null,
    };

    /// <summary>A new list of all effects of a kind.</summary>
    public List<ParticleInstance> GetParticleList(EParticleType type)
    {
        var all = new List<ParticleInstance>();
        CommonUtils.CopyFrom(all, real.GetList((int)type));
        CommonUtils.CopyFrom(all, fake.GetList((int)type));
        CommonUtils.CopyFrom(all, failed.GetList((int)type));
        return all;
    }

    public void DisableAllParticle()
    {
        foreach (EParticleType type in switchedOff)
            ChangeCounterToFake(type);
    }

    public void EnableAllParticle()
    {
        foreach (EParticleType type in switchedOn)
            ChangeCounterToActive(type);
    }

    /// <summary>Turns all real instances of a kind into fakes.</summary>
    public void ChangeCounterToFake(EParticleType type)
    {
        foreach (ParticleInstance instance in NewestFirst(real, type))
        {
            MoveTo(fake, instance);
            instance.BecomeFake();
        }
    }

    /// <summary>Loads the fakes of a kind, newest first, until the limit is reached.</summary>
    public void ChangeCounterToActive(EParticleType type)
    {
        foreach (ParticleInstance instance in NewestFirst(fake, type))
        {
            if (hasFake(type))
                return;
            // Counted first: the load may fail, or its callback may return the instance, before BecomeReal returns.
            MoveTo(real, instance);
            instance.BecomeReal();
        }
    }

    public void RemoveFromParticleCounter(ParticleInstance? instance)
    {
        // Not compared with ==, because a destroyed instance calls this for itself.
        if (instance?.CountedIn is not var (counter, type))
            return;
        counter.RemoveValue(type, instance);
        instance.CountedIn = null;
    }

    /// <summary>Called by an instance whose effect can't be loaded.</summary>
    public void ChangeCounterToFiled(ParticleInstance? instance)
    {
        if (instance != null)
            MoveTo(failed, instance);
    }

    /// <summary>Walks a snapshot and skips instances that have left the counter, since game callbacks run during the walk.</summary>
    private static IEnumerable<ParticleInstance> NewestFirst(CommonCounter<int, ParticleInstance> counter, EParticleType type) =>
        Enumerable.Reverse(counter.GetList((int)type)?.ToArray() ?? []).Where(instance => instance != null && instance.CountedIn == (counter, (int)type));

    private void MoveTo(CommonCounter<int, ParticleInstance> counter, ParticleInstance instance)
    {
        RemoveFromParticleCounter(instance);
        counter.AddValue((int)instance.particleType, instance, autoDelRepeat: false);
        instance.CountedIn = (counter, (int)instance.particleType);
    }
}
