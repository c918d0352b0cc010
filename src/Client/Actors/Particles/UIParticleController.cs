using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

/// <summary>
/// Plays a pooled particle effect in a panel, sorted above the panel's canvas and optionally clipped by a mask.
/// Without a camera for that canvas, the effect can't be seen.
/// </summary>
public class UIParticleController : StageBehaviour
{
    private const int UnknownOrder = -1;

    /// <summary>Set by the game: returns whether a panel layer is visible.</summary>
    public static Func<int, bool>? CheckUIShowFunc;

    public string m_EffectName = "";
    public EPlayMode m_PlayMode = EPlayMode.Play;
    /// <summary>Canvas units per unit of the effect. At 1, an effect that was made for the world is too small to see.</summary>
    public float mScale = 1;
    public bool m_IsLoop = true;
    /// <summary>Whether <see cref="m_EffectName"/> is cleared when the effect ends.</summary>
    public bool m_AutoPlayEndRemoveEffectName;
    /// <summary>The canvas above which the effect is drawn; if unset, it is found through <see cref="panelName"/>.</summary>
    public Canvas? m_Canvas;
    /// <summary>The panel whose canvas is used; if empty, the nearest ancestor canvas is used.</summary>
    public string panelName = "";
    /// <summary>Added to the canvas's sort order to give the effect's.</summary>
    public int m_SortingLayerAdd = 1;
    public UIParticleMask? m_ParticleMask;
    /// <summary>Whether the ancestors are searched for a mask when <see cref="m_ParticleMask"/> is unset.</summary>
    public bool m_FindMaskFromParent;

    private static readonly List<UIParticleController> ending = [];

    private Lease<ParticleInstance> rented;
    private List<Renderer>? renderers;
    private MaskState maskState;
    private int order = UnknownOrder;
    private bool hasStarted, isLifted;

    static UIParticleController() => App.Ended += static () =>
    {
        CheckUIShowFunc = null;
        ending.Clear();
    };

    public enum EPlayMode
    {
        /// <summary>The effect plays only when Play is called.</summary>
        Play = 1,
        /// <summary>The effect plays while the component is enabled.</summary>
        AutoPlay = 2,
    }

    private enum MaskState
    {
        Unknown,
        None,
        Found,
        Used,
    }

    private ParticleInstance? effect => rented.Value;

    /// <summary>The panel layer of the effect's canvas.</summary>
    public int uiLayer { get; private set; } = PanelLayerInfo.UNVALID_LAYER;

    public SceneObject CacheObj => SceneObject;

    /// <summary>Returns the non-looping effects that have ended to the pool.</summary>
    public static void UpdateDuration()
    {
        for (int i = 0; i < ending.Count; i++)
        {
            UIParticleController controller = ending[i];
            if (controller.effect == null || !controller.effect.IsEnd())
                continue;
            controller.UnLoadEffect();
            if (controller.m_AutoPlayEndRemoveEffectName)
                controller.m_EffectName = "";
        }
    }

    /// <summary>Plays <see cref="m_EffectName"/>, loading it if needed; returns false if the name is empty.</summary>
    public bool Play(bool rePlay)
    {
        if (string.IsNullOrEmpty(m_EffectName))
            return false;
        PlayParticleInstance(rePlay);
        return true;
    }

    public bool Play(string name, bool rePlay)
    {
        if (name != m_EffectName)
        {
            UnLoadEffect();
            m_EffectName = name;
            rePlay = true;
        }

        PlayParticleInstance(rePlay);
        return true;
    }

    public void Stop() => UnLoadEffect();

    public void SetScale(float scale, bool force)
    {
        if (effect == null || !force && MathfUtils.Approximately(scale, mScale))
            return;
        mScale = scale;
        effect.SetScale(scale);
    }

    public void SetScale(Vector3 scale)
    {
        if (effect != null)
            effect.SetScale(scale);
    }

    public void SetLoop(bool loop)
    {
        if (m_IsLoop == loop)
            return;
        m_IsLoop = loop;
        if (loop)
            TryRemoveUpdateList(this);
        else if (IsActive)
            TryAddUpdateList(this);
        if (effect != null)
            effect.SetDuration(loop, 0);
    }

    public bool IsShow() => uiLayer == PanelLayerInfo.UNVALID_LAYER || CheckUIShowFunc is not { } check || check(uiLayer);

    /// <summary>Moves the effect to the UI render layer or the hidden one, depending on whether its panel layer is visible.</summary>
    public void DealUIParticle() => ChangeLayer(IsShow() ? LayerUtils.UILayer : LayerUtils.HideLayer);

    public void ChangeLayer(int layer)
    {
        if (renderers == null)
            return;
        foreach (Renderer renderer in renderers)
        {
            if (IsShownHere(renderer))
                renderer.SceneObject.Layer = layer;
        }
    }

    public static void TryAddUpdateList(UIParticleController controller)
    {
        if (!controller.m_IsLoop && !ending.Contains(controller))
            ending.Add(controller);
    }

    public static void TryRemoveUpdateList(UIParticleController controller) => ending.Remove(controller);

    protected override void OnCreated()
    {
        // A clone of a playing controller has a copy of its effect, which no one would stop.
        foreach (ParticleInstance below in SceneObject.GetAllBelow<ParticleInstance>(inactive: true))
        {
            if (below.CountedIn == null)
                DestroyNow(below.SceneObject);
        }
    }

    protected override void OnEnabled()
    {
        InitParticle();
        SetSortingLayer(setFlag: true);
        TryAddUpdateList(this);
        UIParticleVisible.GetInstance().AddUIParticle(this);
    }

    protected override void OnStarted()
    {
        hasStarted = true;
        InitParticle();
    }

    protected override void OnDisabled()
    {
        SetSortingLayer(setFlag: false);
        if (m_PlayMode == EPlayMode.AutoPlay)
            UnLoadEffect();
        order = UnknownOrder;
        UIParticleVisible.GetInstance().RemoveUIParticle(this);
        TryRemoveUpdateList(this);
    }

    protected override void OnDestroyed()
    {
        UnLoadEffect();
        UIParticleVisible.GetInstance().RemoveUIParticle(this);
    }

    private void InitParticle()
    {
        if (!hasStarted)
            return;
        GetSortingLayer();
        if (m_PlayMode == EPlayMode.AutoPlay)
            Play(rePlay: true);
        else
            SetSortingLayer(setFlag: true);
    }

    private void GetSortingLayer()
    {
        if (order > 0)
            return;
        Canvas? canvas = m_Canvas.OrNull()
            ?? (string.IsNullOrEmpty(panelName) ? SceneObject.GetAbove<Canvas>() : CommonBridge.GetCanvasFromPanel(panelName));
        if (canvas == null)
            return;
        order = canvas.Order + m_SortingLayerAdd;
        uiLayer = PanelLayerInfo.GetLayerBySortingLayer(canvas.Order);
        UIParticleVisible.GetInstance().AddUIParticle(this);
    }

    /// <summary>Adds the sort order offset to the renderers, or removes it again before the pool reuses the effect.</summary>
    private void SetSortingLayer(bool setFlag)
    {
        if (order == UnknownOrder || renderers is not { Count: > 0 } || setFlag == isLifted)
            return;
        isLifted = setFlag;
        foreach (Renderer renderer in renderers)
        {
            if (IsShownHere(renderer))
                renderer.Order += setFlag ? order : -order;
        }
    }

    /// <summary>False once someone else has returned the effect, which may have another owner by now.</summary>
    private bool IsShownHere(Renderer renderer) => renderer != null && renderer.Transform.IsBelow(Transform);

    private void PlayParticleInstance(bool rePlay)
    {
        if (effect == null)
        {
            // Also after someone else has returned the effect.
            UnLoadEffect();
            LoadEffect();
        }

        if (effect == null)
            return;
        SetParticleMask();
        SetSortingLayer(setFlag: true);
        if (rePlay)
            effect.Stop(true);
        if (maskState == MaskState.Used && m_ParticleMask != null)
            m_ParticleMask.UpdateClipArea();
        effect.Play();
    }

    private void LoadEffect()
    {
        rented = new(ParticleManager.Instance.GetParticleInstance(m_EffectName, EParticleType.UI, LayerUtils.UILayer));
        if (effect is not { empty: false } loading)
            return;
        loading.SetDuration(m_IsLoop, 0);
        Transform place = loading.rootTran;
        place.SetParent(Transform, keepWorld: false);
        place.LocalPosition = Vector3.Zero;
        place.LocalAngles = Vector3.Zero;
        place.LocalScale = Vector3.One;
        loading.root.Layer = LayerUtils.UILayer;
        loading.AddLoadedCallBack(OnParticleLoadedComplete);
    }

    private void OnParticleLoadedComplete(ParticleInstance instance)
    {
        ClearParticleMask();
        ObjectCommon.GetRenderComponent(SceneObject, ref renderers);
        SetScale(mScale, force: true);
        SetParticleMask();
        SetSortingLayer(setFlag: true);
        DealUIParticle();
    }

    private void UnLoadEffect()
    {
        ParticleInstance? used = effect;
        SetSortingLayer(setFlag: false);
        isLifted = false;
        rented = default;
        ClearParticleMask();
        ParticleManager.Instance.AddCache(used);
    }

    private void TryGetParticleMask()
    {
        if (maskState != MaskState.Unknown)
            return;
        if (m_ParticleMask == null && m_FindMaskFromParent)
            m_ParticleMask = SceneObject.GetAbove<UIParticleMask>(inactive: !SceneObject.ActiveInTree);
        maskState = m_ParticleMask == null ? MaskState.None : MaskState.Found;
    }

    private void SetParticleMask()
    {
        if (maskState == MaskState.Used)
            return;
        TryGetParticleMask();
        if (renderers is not { Count: > 0 })
            return;
        if (m_ParticleMask != null)
        {
            m_ParticleMask.SetDirty();
            m_ParticleMask.Register(this, renderers);
        }
        else
        {
            UIParticleMask.ClipRevert(renderers);
        }

        maskState = MaskState.Used;
    }

    private void ClearParticleMask()
    {
        renderers?.Clear();
        if (m_ParticleMask != null && maskState != MaskState.Unknown)
            m_ParticleMask.UnRegister(this);
        maskState = MaskState.Unknown;
    }
}
