using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

/// <summary>Shows an effect in a panel: above its canvas, and cut off where the panel is.</summary>
public class UIParticleController : StageBehaviour
{
    private const int UnknownOrder = -1;

    /// <summary>The game's hook: whether the panels of a layer can be seen.</summary>
    public static Func<int, bool>? CheckUIShowFunc;

    public string m_EffectName = "";
    public EPlayMode m_PlayMode = EPlayMode.Play;
    public float mScale = 1;
    public bool m_IsLoop = true;
    /// <summary>Whether the effect is forgotten when it has ended.</summary>
    public bool m_AutoPlayEndRemoveEffectName;
    /// <summary>The canvas above which the effect is drawn; looked for until set.</summary>
    public Canvas? m_Canvas;
    /// <summary>The panel that knows the canvas; without a name it is the one above this object.</summary>
    public string panelName = "";
    /// <summary>How far above the canvas.</summary>
    public int m_SortingLayerAdd = 1;
    public UIParticleMask? m_ParticleMask;
    /// <summary>Whether the mask is looked for among the parents.</summary>
    public bool m_FindMaskFromParent;

    private static readonly List<UIParticleController> ending = [];

    private ParticleInstance? effect;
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
        /// <summary>When it is told to.</summary>
        Play = 1,
        /// <summary>While it is switched on.</summary>
        AutoPlay = 2,
    }

    private enum MaskState
    {
        Unknown,
        None,
        Found,
        Used,
    }

    /// <summary>The layer of its panel.</summary>
    public int uiLayer { get; private set; } = PanelLayerInfo.UNVALID_LAYER;

    public SceneObject CacheObj => SceneObject;

    /// <summary>Gives back the effects that have ended.</summary>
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

    /// <summary>False without an effect.</summary>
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

    public bool IsShow() => uiLayer == PanelLayerInfo.UNVALID_LAYER || CheckUIShowFunc?.Invoke(uiLayer) != false;

    /// <summary>Puts the effect on the drawing layer on which it is seen, or on the hidden one.</summary>
    public void DealUIParticle() => ChangeLayer(IsShow() ? LayerUtils.UILayer : LayerUtils.HideLayer);

    public void ChangeLayer(int layer)
    {
        if (renderers == null)
            return;
        foreach (Renderer renderer in renderers)
        {
            if (renderer != null)
                renderer.SceneObject.Layer = layer;
        }
    }

    public static void TryAddUpdateList(UIParticleController controller)
    {
        if (!controller.m_IsLoop && !ending.Contains(controller))
            ending.Add(controller);
    }

    public static void TryRemoveUpdateList(UIParticleController controller) => ending.Remove(controller);

    protected override void OnEnabled()
    {
        InitParticle();
        SetSortingLayer(true);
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
        SetSortingLayer(false);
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
            Play(true);
        else
            SetSortingLayer(true);
    }

    private void GetSortingLayer()
    {
        if (order > 0)
            return;
        Canvas? canvas = m_Canvas != null ? m_Canvas
            : string.IsNullOrEmpty(panelName) ? SceneObject.GetAbove<Canvas>()
            : CommonBridge.GetCanvasFromPanel(panelName);
        if (canvas == null)
            return;
        order = canvas.Order + m_SortingLayerAdd;
        uiLayer = PanelLayerInfo.GetLayerBySortingLayer(canvas.Order);
        UIParticleVisible.GetInstance().AddUIParticle(this);
    }

    /// <summary>Lifts the effect above its canvas, or back to where it was: others will borrow it.</summary>
    private void SetSortingLayer(bool setFlag)
    {
        if (order == UnknownOrder || renderers is not { Count: > 0 } || setFlag == isLifted)
            return;
        isLifted = setFlag;
        foreach (Renderer renderer in renderers)
        {
            if (renderer != null)
                renderer.Order += setFlag ? order : -order;
        }
    }

    private void PlayParticleInstance(bool rePlay)
    {
        if (effect == null)
            LoadEffect();
        if (effect == null)
            return;
        SetParticleMask();
        SetSortingLayer(true);
        if (rePlay)
            effect.Stop(true);
        if (maskState == MaskState.Used && m_ParticleMask != null)
            m_ParticleMask.UpdateClipArea();
        effect.Play();
    }

    private void LoadEffect()
    {
        effect = ParticleManager.Instance.GetParticleInstance(m_EffectName, EParticleType.UI, LayerUtils.UILayer);
        if (effect == null || effect.empty)
            return;
        effect.SetDuration(m_IsLoop, 0);
        Transform place = effect.rootTran;
        place.SetParent(Transform, keepWorld: false);
        (place.LocalPosition, place.LocalAngles, place.LocalScale) = (Vector3.Zero, Vector3.Zero, Vector3.One);
        effect.root.Layer = LayerUtils.UILayer;
        effect.AddLoadedCallBack(OnParticleLoadedComplete);
    }

    private void OnParticleLoadedComplete(ParticleInstance instance)
    {
        ClearParticleMask();
        ObjectCommon.GetRenderComponent(SceneObject, ref renderers);
        SetScale(mScale, true);
        SetParticleMask();
        SetSortingLayer(true);
        DealUIParticle();
    }

    private void UnLoadEffect()
    {
        if (effect != null)
        {
            SetSortingLayer(false);
            ParticleManager.Instance.AddCache(effect);
        }

        effect = null;
        ClearParticleMask();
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
