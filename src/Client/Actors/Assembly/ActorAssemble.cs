using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;
using QUON.Common;
using SlotAnimUtil;
using varn;

namespace QUON.Resource;

/// <summary>Invoked on the main thread once all resources of a build have loaded or failed.</summary>
public delegate void InstanceLoadedCallBack();

/// <summary>Builds one model from a descriptor: loads its resources, generates it from pooled clones, and returns everything on <see cref="Clear"/>.</summary>
public class ActorAssemble
{
    public static readonly int S_FlagColor = Shader.Property("_FlagColor");
    public static readonly int S_DissolveColor = Shader.Property("_DissolveColor");

    /// <summary>The position in the assembly queue, highest first.</summary>
    public int resPriority;
    /// <summary>Animates through <see cref="SlotAnimatorControl"/> instead of a prepared controller. Set it before the model is generated.</summary>
    public bool m_IsUseDynamicAnim;

    protected const int SlotCount = (int)EActorElementType.Actor_Count;

    protected readonly List<ActorElement> mActorElementList = [];
    protected SceneObject? sceneObject;
    protected InstanceLoadedCallBack? mInstanceLoadedCallBack;
    protected SceneObject? mActorObj;
    protected RendererData?[]? mRenderDatas;

    private BuildResources build;
    // Set while the model of an earlier Create is still on screen.
    private BuildResources? previousBuild;

    public ActorAssemble() => build = new BuildResources(this);

    /// <summary>The model's slot animation component; null without dynamic animation.</summary>
    public SlotAnimControl? SlotAnimatorControl { get; set; }

    /// <summary>True when every listed resource has loaded or failed.</summary>
    public bool isDone => mActorElementList.TrueForAll(static element => element.loaded);

    public bool IsVisible => mRenderDatas is not null && Array.Exists(mRenderDatas, static slot => slot is { IsVisible: true });

    /// <summary>The holder of the instance that asked for the build.</summary>
    public SceneObject? GetSceneObj() => sceneObject;

    public virtual EActorType GetInstanceType() => EActorType.Type_Count;

    /// <summary>Starts loading. May be called again: a model that was already generated stays until the next <see cref="Generate"/>.</summary>
    public virtual bool Create(ActorResDataBase? actorResData, SceneObject? parentObj, InstanceLoadedCallBack? fun) => true;

    /// <summary>Lists a resource to load. False for an empty key.</summary>
    public bool AddResData(string? key, EAssetType assetType, int priority)
    {
        if (string.IsNullOrEmpty(key))
            return false;
        ActorElement element = SimplePool.Rent<ActorElement>();
        element.resPath = key;
        element.loaded = false;
        element.assetType = assetType;
        element.priority = priority;
        mActorElementList.Add(element);
        return true;
    }

    public bool CreateForActorElementData(ActorElementData? elementData)
    {
        if (elementData is null)
            return false;
        AddResData(elementData.mesh, EAssetType.Asset_Mesh, elementData.resPriority);
        return true;
    }

    /// <summary>Starts the load of every listed resource and takes a hold on each.</summary>
    public bool CreateCallBackForList(SceneObject? parentObj)
    {
        Action<AssetRequest?> onLoaded = OnActorLoaded;
        foreach (ActorElement element in mActorElementList)
            ManagerOf(element)?.LoadRes(element.resPath, this, GetInstanceType(), onLoaded, element.priority);
        return true;
    }

    /// <summary>Marks the element that waits for this request as loaded. Null stands for a key that the packages don't know.</summary>
    public void OnActorLoaded(AssetRequest? resource)
    {
        if (resource is { isDone: false })
            return;
        foreach (ActorElement element in mActorElementList)
        {
            if (!element.loaded && ManagerOf(element)?.IsRequestOf(element.resPath, resource) == true)
            {
                element.loaded = true;
                return;
            }
        }
    }

    public virtual bool OnResouceComplete()
    {
        InstanceLoadedCallBack? callback = mInstanceLoadedCallBack;
        mInstanceLoadedCallBack = null;
        callback?.Invoke();
        return true;
    }

    /// <summary>Builds the model, which the assembler owns until <see cref="Clear"/>. Null when its template failed to load.</summary>
    public virtual SceneObject? Generate(SceneObject? parentObj) => null;

    /// <summary>Hands the animator over to a <see cref="SlotAnimControl"/> on the model.</summary>
    public virtual void DynamicLoadAnimation(Animator? animator, SceneObject? parentObj)
    {
        if (mActorObj == null || animator == null)
            return;
        animator.MovesRoot = false;
        animator.Controller = null;
        SlotAnimatorControl = ObjectCommon.GetOrAddComponent<SlotAnimControl>(mActorObj);
    }

    public virtual void SetRendersLayer(int layer)
    {
        foreach (RendererData? slot in mRenderDatas.AsSpan())
            slot?.SetRendersLayer(layer);
    }

    public void SetSortingLayer(int sortingLayer)
    {
        foreach (RendererData? slot in mRenderDatas.AsSpan())
            slot?.SetSortingLayer(sortingLayer);
    }

    public void SetMaterialInt(int nameId, int value)
    {
        foreach (RendererData? slot in mRenderDatas.AsSpan())
            slot?.SetMaterialInt(nameId, value);
    }

    public void SetMaterialFloat(int nameId, float value)
    {
        foreach (RendererData? slot in mRenderDatas.AsSpan())
            slot?.SetMaterialFloat(nameId, value);
    }

    public void SetMaterialColor(int nameId, Color value)
    {
        foreach (RendererData? slot in mRenderDatas.AsSpan())
            slot?.SetMaterialColor(nameId, value);
    }

    public void RecycleResData()
    {
        foreach (ActorElement element in mActorElementList)
            SimplePool.Recycle(element);
        mActorElementList.Clear();
    }

    /// <summary>Returns the model and its parts to their pools and releases every hold taken in this assembler's name.</summary>
    public virtual void Clear()
    {
        RecycleResData();
        ReleasePreviousBuild();
        ForgetModel();
        build.Release();
        resPriority = 0;
        sceneObject = null;
        mInstanceLoadedCallBack = null;
    }

    internal void RecordHold(IActorRes manager, string key) => build.RecordHold(manager, key);

    internal void ForgetHold(IActorRes manager, string key)
    {
        if (!build.ForgetHold(manager, key))
            previousBuild?.ForgetHold(manager, key);
    }

    /// <summary>The common start of every <see cref="Create"/>: abandons a build that is still loading.</summary>
    private protected void BeginBuild(SceneObject? holder, InstanceLoadedCallBack? onLoaded)
    {
        RecycleResData();
        if (build.HasClones)
        {
            previousBuild = build;
            build = new BuildResources(this);
        }
        else
        {
            build.Release();
        }

        sceneObject = holder;
        mInstanceLoadedCallBack = onLoaded;
    }

    private protected SceneObject? TakeClone(IActorRes manager, string? key) => build.TakeClone(manager, key);

    private protected void ReleasePreviousBuild()
    {
        if (previousBuild is not { } previous)
            return;
        previousBuild = null;
        ForgetModel();
        previous.Release();
    }

    /// <summary>Drops every reference into the model, which is about to get another owner.</summary>
    private protected virtual void ForgetModel()
    {
        if (SlotAnimatorControl != null)
            SlotAnimatorControl.Clear();
        SlotAnimatorControl = null;
        mActorObj = null;
        mRenderDatas = null;
    }

    private static IActorRes? ManagerOf(ActorElement element) => element.assetType switch
    {
        EAssetType.Asset_Bone => ActorBoneRes.GetInstance(),
        EAssetType.Asset_Mesh => ActorMeshRes.GetInstance(),
        EAssetType.Asset_Anim => ActorAnimRes.GetInstance(),
        EAssetType.Asset_SceneObject => ActorSceneObjectRes.GetInstance(),
        _ => null,
    };
}
