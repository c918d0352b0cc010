using Engine.Application;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>Hands out effects and takes them back. When there are too many, or effects are off, callers get stand-ins that show nothing.</summary>
public class ParticleManager : Singleton<ParticleManager>
{
    /// <summary>The quality of effects that are loaded from now on.</summary>
    public static int s_fx_level;
    /// <summary>How many effects of fighters there may be.</summary>
    public static int s_maxActiveEffect = 200;

    private static readonly int[] countedTypes = [(int)EParticleType.Entity, (int)EParticleType.Entity_LAST];

    private static readonly EParticleType[] switchedOff =
        [EParticleType.Unknown, EParticleType.Entity, EParticleType.Entity_LAST, EParticleType.Scene, EParticleType.Other];

    private static readonly EParticleType[] switchedOn = [EParticleType.Unknown, EParticleType.Entity_LAST, EParticleType.Scene, EParticleType.Other];

    private static bool areEffectsOff;

    private readonly Dictionary<string, ParticlePreloadInfo> preloaded = [];
    private readonly CommonCounter<int, ParticleInstance> real = new(), fake = new(), failed = new();
    // Those that are taken back when their time has come.
    private readonly List<ParticleInstance> leaving = [];
    private Transform? activeRoot;

    static ParticleManager() => App.Ended += static () => (s_fx_level, s_maxActiveEffect, areEffectsOff) = (0, 200, false);

    public enum EParticleState
    {
        State_Real = 0,
        State_Fake = 1,
        State_Failed = 2,
        State_All = 3,
    }

    /// <summary>Switches effects off and on. Those of panels stay.</summary>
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

    /// <summary>What holds all effects that are out.</summary>
    public Transform activeRootTran
    {
        get
        {
            if (activeRoot == null)
            {
                var root = new SceneObject("Fx_Active");
                root.KeepAcrossScenes();
                activeRoot = root.Transform;
            }

            return activeRoot;
        }
    }

    public void AttachFx(Transform? target)
    {
        if (target != null)
            target.SetParent(activeRootTran, keepWorld: true);
    }

    /// <summary>An effect by its name. Give it back with <see cref="AddCache(ParticleInstance?)"/>.</summary>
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
        CounterOf(instance).AddValue((int)type, instance);
        return instance;
    }

    /// <summary>Whether an effect of a kind would be a stand-in now.</summary>
    public bool hasFake(EParticleType type) => type switch
    {
        EParticleType.UI or EParticleType.PreLoad => false,
        _ when areEffectsOff => true,
        EParticleType.Static or EParticleType.Scene => false,
        _ => real.GetTypeCount(countedTypes) >= s_maxActiveEffect,
    };

    /// <summary>Takes an effect back.</summary>
    public void AddCache(ParticleInstance? parInstance)
    {
        if (parInstance == null)
            return;
        parInstance.Clear(true);
        if (!parInstance.root.Active || parInstance.root.ActiveInTree)
            ComponentPool.Instance.AddToCache(parInstance);
        else
            ParticleResMgr.instance.AddParticleInstanceToCache(parInstance);
    }

    /// <summary>Takes an effect back after so many seconds.</summary>
    /// <param name="unFollow">Whether it leaves what it is attached to.</param>
    public void AddCache(ParticleInstance? parInstance, float durtion, bool unFollow)
    {
        if (parInstance == null)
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
            // Some have been taken back before their time.
            if (leaving[i] == null || !leaving[i].IsRemovedLater || leaving[i].AutoRemoveUpdate())
                leaving.RemoveAt(i);
        }
    }

    /// <summary>Takes back all effects of a kind.</summary>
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

        if (GetParticleInstance(key, EParticleType.PreLoad, 0) is not { } instance)
            return;
        instance.root.Active = false;
        if (preloadType == ParticlePrealoadType.Default)
            AddCache(instance);
        else
            preloaded.Add(key, new ParticlePreloadInfo(preloadType, instance));
    }

    /// <summary>Gives up what was preloaded, unless it is to stay always.</summary>
    public void UnLoadPreload()
    {
        foreach ((string key, ParticlePreloadInfo info) in preloaded)
        {
            if (info.type == ParticlePrealoadType.Always)
                continue;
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

    /// <summary>Makes stand-ins of all effects of a kind.</summary>
    public void ChangeCounterToFake(EParticleType type)
    {
        List<ParticleInstance>? list = real.GetList((int)type);
        for (int i = (list?.Count ?? 0) - 1; i >= 0; i--)
        {
            if (list![i] is not { } instance || instance == null)
                continue;
            real.RemoveValue((int)type, instance);
            instance.BecomeFake();
            fake.AddValue((int)type, instance);
        }
    }

    /// <summary>Makes effects of the stand-ins of a kind, as many as there may be.</summary>
    public void ChangeCounterToActive(EParticleType type)
    {
        List<ParticleInstance>? list = fake.GetList((int)type);
        for (int i = (list?.Count ?? 0) - 1; i >= 0; i--)
        {
            if (list![i] is not { } instance || instance == null)
                continue;
            if (hasFake(type))
                return;
            fake.RemoveValue((int)type, instance);
            instance.LoadRes(instance.ParticleKey, false, instance.root.Layer);
            CounterOf(instance).AddValue((int)type, instance);
        }
    }

    public void RemoveFromParticleCounter(ParticleInstance? instance)
    {
        if (instance != null)
            CounterOf(instance).RemoveValue((int)instance.particleType, instance);
    }

    /// <summary>Called by an instance whose effect can't be loaded.</summary>
    public void ChangeCounterToFiled(ParticleInstance? instance)
    {
        if (instance == null)
            return;
        int type = (int)instance.particleType;
        failed.AddValue(type, instance);
        real.RemoveValue(type, instance);
        fake.RemoveValue(type, instance);
    }

    private CommonCounter<int, ParticleInstance> CounterOf(ParticleInstance instance) => instance.loadFailed ? failed : instance.useFake ? fake : real;
}
