using System.Collections;
using Engine.Application;
using Engine.Scene;
using Engine.Tweening;
using Engine.Ui;
using QUON.Resource;
using varn;

/// <summary>The loading screen: a background of one of four kinds, a progress bar, a tip and a description.</summary>
public class LoadingController : StageBehaviour
{
    /// <summary>Set by the game; returns the progress of its scene load, from 0 to 1.</summary>
    public static Func<float>? SceneLoadProgressFunc;

    public SceneObject? m_StaticUI;
    public UITexture? m_DynBg;
    public VideoPlayControl? m_VideoPlayer;
    /// <summary>The parent of the objects that <see cref="SetDynLoadUI"/> instantiates.</summary>
    public SceneObject? m_DynLoadUI;
    /// <summary>The parent of the progress bar, percentage, tip and description.</summary>
    public SceneObject? m_Content;
    /// <summary>Whether objects from <see cref="SetDynLoadUI"/> are kept for reuse when they are hidden.</summary>
    public bool useCached = true;
    public Slider? m_Slider;
    public Label? m_PercentV, m_Desc, m_Tips;

    /// <summary>Invoked when the screen appears, so that the game can close its chat.</summary>
    public Action? CloseChatEvent;
    /// <summary>True if the caller sets the progress instead of <see cref="SceneLoadProgressFunc"/>. <see cref="Show"/> resets it.</summary>
    public bool customProgress;

    private const float CloseDelay = 0.01f;

    private static LoadingController? stored;

    private readonly Dictionary<AssetRequest, SceneObject> mCache = [];
    private SceneObject? dynLoadObj;
    private string dynLoadObjResName = "";
    private AssetRequest? loaderBatch;
    private bool closing, isLoadingScene, waitAllResReady, hideProgressUI;
    private Routine? closeRoutine;
    private int intPercent = -1;
    private ELoadingType loadingType;
    private Tween? tw;
    private string? dynResName, videoResName;

    static LoadingController() => App.Ended += static () =>
    {
        stored = null;
        isLoading = false;
        SceneLoadProgressFunc = null;
    };

    public enum ELoadingType
    {
        StaticUI = 0,
        /// <summary>The first that has been set of texture, video and template; else the static background.</summary>
        Auto = 1,
        VideoUI = 2,
        DynamicUI = 3,
        DynLoadObj = 4,
    }

    /// <summary>Whether the screen is shown.</summary>
    public static bool isLoading { get; private set; }

    /// <summary>The loading screen, shown or hidden; null if no loaded scene has one.</summary>
    public static LoadingController? Instance => stored.OrNull() ?? (stored = SceneObject.FindFirst<LoadingController>(inactive: true));

    public static void SetProgress(float progress) => Instance?.SetProgressValue(progress);

    /// <summary>Animates the bar to a value over <paramref name="duration"/> seconds.</summary>
    public static void SetProgressTween(float progress, float duration)
    {
        if (Instance is not { } screen)
            return;
        screen.KillTween();
        if (duration <= 0)
        {
            screen.SetProgressValue(progress);
            return;
        }

        StartProgress.Report(progress);
        float start = screen.GetProgressValue();
        screen.tw = Tween.Value(0f, 1f, duration, ratio => screen.ShowProgress(start + (progress - start) * ratio));
    }

    public static void SetTipsLabel(SystemLangType type) => Instance?.SetTips(SystemLangMrg.GetSystemLang(type));

    /// <summary>Sets the tip to a localized format string, filled with the parameters.</summary>
    public static void SetTipsLabelWithParams(SystemLangType type, params object?[] parameters) =>
        Instance?.SetTips(string.Format(SystemLangMrg.GetSystemLang(type), parameters));

    /// <summary>Shows the screen, or resets it if it is shown already.</summary>
    public void Show(bool loadingScene, ELoadingType loadingType)
    {
        // Cancel a pending close, which would hide the screen again.
        StopRoutine(closeRoutine);
        (closeRoutine, closing) = (null, false);
        if (isLoading)
        {
            ClearProgress();
        }
        else
        {
            SceneObject.Active = true;
            Callbacks.Run(ref CloseChatEvent);
        }

        SetActive(m_Content, true);
        SetBgUI(loadingType);
        isLoadingScene = loadingScene;
        customProgress = false;
        SetTips("");
        SetDesc("");
        SetActive(m_Content, !hideProgressUI);
    }

    public void ClearProgress() => SetProgressValue(0);

    /// <summary>Selects the background. Every type except <see cref="ELoadingType.Auto"/> selects the static one.</summary>
    public void SetBgUI(ELoadingType loadingType)
    {
        this.loadingType = loadingType == ELoadingType.Auto ? GetActualLoadingType() : ELoadingType.StaticUI;
        SetActive(m_StaticUI, this.loadingType == ELoadingType.StaticUI);
        SetActive(m_DynLoadUI, this.loadingType == ELoadingType.DynLoadObj);
        if (m_DynBg != null)
        {
            m_DynBg.SceneObject.Active = this.loadingType == ELoadingType.DynamicUI;
            if (this.loadingType == ELoadingType.DynamicUI)
                m_DynBg.SetTexture(dynResName, syn: true);
        }

        if (m_VideoPlayer != null)
        {
            m_VideoPlayer.SceneObject.Active = this.loadingType == ELoadingType.VideoUI;
            if (this.loadingType == ELoadingType.VideoUI)
                m_VideoPlayer.PlayVideo(videoResName, null, null);
        }
    }

    public ELoadingType GetActualLoadingType() =>
        !string.IsNullOrEmpty(dynResName) ? ELoadingType.DynamicUI
        : !string.IsNullOrEmpty(videoResName) ? ELoadingType.VideoUI
        : dynLoadObj != null ? ELoadingType.DynLoadObj
        : ELoadingType.StaticUI;

    public void SetTips(string text) => SetText(m_Tips, text);

    public void SetDesc(string text) => SetText(m_Desc, text);

    /// <summary>Sets the progress, from 0 to 1. The bar and the label change only when the whole percentage does.</summary>
    public void SetProgressValue(float percent)
    {
        StartProgress.Report(percent);
        ShowProgress(percent);
    }

    public float GetProgressValue() => m_Slider != null ? m_Slider.Value : 0;

    /// <summary>Sets the background texture for the next <see cref="Show"/> with <see cref="ELoadingType.Auto"/>.</summary>
    public void SetDynTex(string? resName, bool hideProgressUI) => (dynResName, this.hideProgressUI) = (resName, hideProgressUI);

    /// <summary>Sets the background video for the next <see cref="Show"/> with <see cref="ELoadingType.Auto"/>, and optionally plays it now.</summary>
    public void SetVideoRes(string? resName, bool hideProgressUI, bool playImmediately)
    {
        (videoResName, this.hideProgressUI) = (resName, hideProgressUI);
        if (!playImmediately || m_VideoPlayer == null)
            return;
        m_VideoPlayer.showBlackIfNoVideo = false;
        m_VideoPlayer.SceneObject.Active = true;
        m_VideoPlayer.PlayVideo(videoResName, null, null);
    }

    public void StopVideo()
    {
        if (m_VideoPlayer is not { SceneObject.Active: true })
            return;
        videoResName = null;
        m_VideoPlayer.Stop(clearVideoPlayerClip: true);
        m_VideoPlayer.SceneObject.Active = false;
    }

    /// <summary>Loads and instantiates a panel template as the background. The next <see cref="Show"/> decides whether it is visible.</summary>
    public void SetDynLoadUI(string resName, bool hideProgressUI)
    {
        this.hideProgressUI = hideProgressUI;
        if (resName != dynLoadObjResName)
        {
            HideDynLoadObj();
            dynLoadObjResName = resName;
        }

        if (loaderBatch != null)
            return;
        // ForceUnloadAllAssets unloads the pictures of cached objects too.
        if (useCached && mCache.Keys.FirstOrDefault(request => request.resKey == resName && request.loadState != LoadState.Unload) is { } known)
        {
            loaderBatch = known;
            mCache.Remove(known, out SceneObject? hidden);
            Present(hidden!);
            return;
        }

        loaderBatch = AssetsManager.LoadAssetAsync(resName, ResourceType.PanelTemplate, OnResLoaded);
    }

    /// <summary>Hides the screen after a short delay. With <paramref name="waitAllResReady"/>, pending loads get one more frame.</summary>
    public void Close(bool waitAllResReady)
    {
        if (!SceneObject.Active)
            return;
        this.waitAllResReady = waitAllResReady;
        if (closing)
            return;
        closing = true;
        closeRoutine = StartRoutine(CloseLater());
    }

    public void KillTween()
    {
        tw?.Kill();
        tw = null;
    }

    protected override void OnEnabled()
    {
        isLoading = true;
        intPercent = -1;
        ClearProgress();
    }

    protected override void OnFrame()
    {
        if (isLoadingScene && !closing && !customProgress && SceneLoadProgressFunc != null)
            SetProgressValue(SceneLoadProgressFunc());
    }

    protected override void OnDisabled()
    {
        closing = isLoading = hideProgressUI = false;
        KillTween();
    }

    protected override void OnDestroyed()
    {
        foreach (AssetRequest request in mCache.Keys)
            Release(request);
        mCache.Clear();
    }

    private static void SetActive(SceneObject? part, bool active)
    {
        if (part != null)
            part.Active = active;
    }

    private static void SetText(Label? label, string text)
    {
        if (label != null)
            label.Text = text;
    }

    private void ShowProgress(float percent)
    {
        percent = Math.Clamp(percent, 0, 1);
        int whole = (int)(percent * 100);
        if (whole == intPercent)
            return;
        intPercent = whole;
        if (m_Slider != null)
            m_Slider.Value = percent;
        if (m_PercentV != null)
            m_PercentV.Text = $"{whole}%";
    }

    private void Release(AssetRequest request)
    {
        request.RemoveCompleteCallBack(OnResLoaded);
        request.Release();
    }

    private void OnResLoaded(AssetRequest request)
    {
        if (request.isError || request.GetAsset<SceneObject>() is not { } template)
            return;
        template.Active = false;
        SceneObject shown = Clone(template);
        shown.Name = request.resKey;
        Present(shown);
    }

    private void Present(SceneObject shown)
    {
        dynLoadObj = shown;
        shown.Transform.SetParent(m_DynLoadUI?.Transform, keepWorld: false);
        shown.Transform.LocalPosition = Vector3.Zero;
        shown.Active = true;
    }

    /// <summary>Caches or destroys the current background object, or cancels its load.</summary>
    private void HideDynLoadObj()
    {
        if (loaderBatch is { } request)
        {
            if (useCached && dynLoadObj != null)
            {
                dynLoadObj.Active = false;
                mCache[request] = dynLoadObj;
            }
            else
            {
                Destroy(dynLoadObj);
                Release(request);
            }
        }

        (loaderBatch, dynLoadObj) = (null, null);
    }

    private IEnumerator CloseLater()
    {
        if (waitAllResReady && AssetsManager.HasLoadAssets())
            yield return null;
        yield return Wait.RealSeconds(CloseDelay);
        if (m_DynBg != null && !string.IsNullOrEmpty(dynResName))
            m_DynBg.SetTexture(null, syn: false);
        dynResName = videoResName = null;
        AssetsManager.SetNormalLoadCount();
        SceneObject.Active = false;
        HideDynLoadObj();
    }
}
