using System.Collections;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;
using Engine.Video;
using QUON.Common;
using QUON.Resource;
using varn;

/// <summary>An image that plays a video by asset name, and is black while none is playing.</summary>
public class VideoPlayControl : TextureImage
{
    /// <summary>The player to use; without one, playback calls do nothing.</summary>
    public VideoPlayer? videoPlayer;
    /// <summary>The video that starts when the component is enabled, unless <see cref="playMode"/> is None.</summary>
    public string? videoRes;
    public EPlayMode playMode;
    public int videoWidth = 1280;
    public int videoHeight = 720;
    /// <summary>The downscale factor: the render target is <see cref="videoWidth"/> by <see cref="videoHeight"/> divided by this.</summary>
    public float ratio = 1;
    public bool showBlackIfNoVideo = true;

    private TargetTexture? renderTarget;
    private Action? readyCallBack, playEndCallBack;
    private Routine? waiting;
    private bool isInitialised, shouldPlay, showsVideo;
    private (bool IsMute, float Volume)? audio;

    public enum EPlayMode
    {
        None = 0,
        /// <summary>Plays when the component is enabled and stops when it is disabled.</summary>
        AutoPlayRestart = 1,
        /// <summary>Plays when the component is enabled and pauses when it is disabled.</summary>
        AutoPlayContinue = 2,
    }

    /// <summary>The name of the video that is rented from the asset pool, or null.</summary>
    public string? CurLoadResName { get; private set; }

    /// <summary>The file path of the rented video; null until it has loaded.</summary>
    public string? CurVideoResUrl { get; private set; }

    private bool IsPlaying => videoPlayer.OrNull() is { IsPrepared: true, IsPlaying: true };

    /// <summary>Loads and plays a video. The callbacks run on the main thread; if loading or playback fails, both are still invoked.</summary>
    /// <param name="readyCallBack">Invoked when the first frame is available.</param>
    /// <param name="playEndCallBack">Invoked when playback reaches the end.</param>
    /// <param name="res_name">The asset name; a file extension is ignored.</param>
    public void PlayVideo(string? res_name, Action? readyCallBack, Action? playEndCallBack)
    {
        if (videoPlayer == null)
            return;
        Init();
        (this.readyCallBack, this.playEndCallBack) = (readyCallBack, playEndCallBack);
        Stop(clearVideoPlayerClip: true);
        ReleaseResource();
        if (string.IsNullOrEmpty(res_name))
            return;
        shouldPlay = true;
        int dot = res_name.IndexOf('.');
        // Packages list assets without their file extension.
        CurLoadResName = dot > 0 ? res_name[..dot] : res_name;
        AssetResPoolManager.Instance.RentAsset(ResourceType.Video, CurLoadResName, OnResourceLoad);
    }

    public void Stop(bool clearVideoPlayerClip)
    {
        shouldPlay = false;
        Texture = null;
        if (videoPlayer == null)
            return;
        if (videoPlayer.IsPlaying)
        {
            videoPlayer.Stop();
            videoPlayer.Target = null;
        }

        if (clearVideoPlayerClip)
            videoPlayer.Source = null;
    }

    public void Pause()
    {
        if (videoPlayer.OrNull() is { IsPlaying: true } player)
            player.Pause();
    }

    /// <summary>Sets mute and volume for the current video and later ones.</summary>
    public void InitAudio(bool musicEnabled, float volume)
    {
        audio = (!musicEnabled, volume);
        ApplyAudio();
    }

    public void SetCallBack(Action? readyCallBack, Action? playEndCallBack)
    {
        (this.readyCallBack, this.playEndCallBack) = (readyCallBack, playEndCallBack);
        ReadyCallBackInternal();
    }

    public void PlayReadyCallBack() => Callbacks.Run(ref readyCallBack);

    public void PlayEndCallBack() => Callbacks.Run(ref playEndCallBack);

    /// <summary>Returns the render target to its pool.</summary>
    public void ClearRT()
    {
        if (renderTarget == null)
            return;
        if (Texture == renderTarget)
            Texture = null;
        if (videoPlayer != null && videoPlayer.Target == renderTarget)
            videoPlayer.Target = null;
        TargetTexture.GiveBack(renderTarget);
        renderTarget = null;
    }

    public void ReleaseResource()
    {
        if (CurLoadResName == null)
            return;
        CurVideoResUrl = null;
        AssetResPoolManager.Instance.RecycleAsset(ResourceType.Video, CurLoadResName, OnResourceLoad);
        CurLoadResName = null;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Init();
        if (playMode != EPlayMode.None && !string.IsNullOrEmpty(videoRes))
            PlayVideo(videoRes, null, null);
    }

    protected override void OnFrame()
    {
        // The player starts and stops asynchronously, so poll it to switch between video and black.
        if (showsVideo != IsPlaying)
            MarkVerticesDirty();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (playMode == EPlayMode.AutoPlayContinue)
            Pause();
        else
            Stop(clearVideoPlayerClip: false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Stop(clearVideoPlayerClip: true);
        ClearRT();
        ReleaseResource();
        if (!isInitialised || videoPlayer == null)
            return;
        videoPlayer.Prepared.Remove(PrepareCompletely);
        videoPlayer.EndReached.Remove(LoopPointReached);
        videoPlayer.Failed.Remove(ErrorReceived);
    }

    protected override void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        showsVideo = IsPlaying;
        if (showsVideo)
            base.BuildMesh(buffer);
        else if (showBlackIfNoVideo)
            AddBlack(buffer);
    }

    private void Init()
    {
        if (isInitialised || videoPlayer == null)
            return;
        isInitialised = true;
        videoPlayer.Prepared.Add(PrepareCompletely);
        videoPlayer.EndReached.Add(LoopPointReached);
        videoPlayer.Failed.Add(ErrorReceived);
    }

    private void OnResourceLoad(string key, AssetRequest? request)
    {
        if (request is not RawFileRequest { isError: false } file)
        {
            Stop(clearVideoPlayerClip: true);
            ReportFailure();
            return;
        }

        CurVideoResUrl = file.FilePath;
        if (shouldPlay)
            PlayVideoInternal();
    }

    private void PlayVideoInternal()
    {
        if (videoPlayer == null || string.IsNullOrEmpty(CurVideoResUrl))
            return;
        videoPlayer.Source = CurVideoResUrl;
        if (renderTarget == null)
            renderTarget = CommonUtils.CreateRenderTexture((int)MathF.Floor(videoWidth / ratio), (int)MathF.Floor(videoHeight / ratio), PixelFormat.Rgba8);
        Blacken(renderTarget);
        if (videoPlayer.IsPrepared)
            PrepareCompletely(videoPlayer);
        else
            videoPlayer.Prepare();
    }

    /// <summary>Clears the render target, which still holds the end of the last video, or what its last owner drew.</summary>
    private static void Blacken(TargetTexture target)
    {
        var black = new Texture(1, 1);
        black.Write([new Color32(0, 0, 0)]);
        Drawing.Blit(black, target);
        Destroy(black);
    }

    private void PrepareCompletely(VideoPlayer player)
    {
        Texture = renderTarget;
        player.Target = renderTarget;
        ApplyAudio();
        if (shouldPlay)
            player.Play();
        if (SceneObject.ActiveInTree)
            RestartRoutine(ref waiting, WaitForFirstFrame());
    }

    private IEnumerator WaitForFirstFrame()
    {
        while (videoPlayer != null && videoPlayer.Frame < 0)
            yield return null;
        waiting = null;
        ReadyCallBackInternal();
    }

    private void ReadyCallBackInternal()
    {
        if (readyCallBack == null || videoPlayer.OrNull() is not { IsPrepared: true, Frame: >= 0 } player)
            return;
        PlayReadyCallBack();
        if (showsVideo)
            return;
        Log.Warning("Rendering Error ========== ", this);
        player.Target = null;
        player.Target = renderTarget;
    }

    private void LoopPointReached(VideoPlayer player) => PlayEndCallBack();

    private void ErrorReceived(VideoPlayer player, string message) => ReportFailure();

    private void ReportFailure()
    {
        PlayReadyCallBack();
        PlayEndCallBack();
    }

    private void ApplyAudio()
    {
        if (audio is not var (isMute, volume) || videoPlayer == null)
            return;
        for (int track = 0; track < videoPlayer.TrackCount; track++)
        {
            videoPlayer.SetMute(track, isMute);
            videoPlayer.SetVolume(track, volume);
        }
    }

    private void AddBlack(VertexBuffer buffer)
    {
        Rect area = Rectangle.Rect;
        float right = area.X + area.Width, top = area.Y + area.Height;
        var corner = new UiVertex { Color = new(0, 0, 0) };
        buffer.AddQuad([
            corner with { Position = new(area.X, top, 0) }, corner with { Position = new(right, top, 0) },
            corner with { Position = new(right, area.Y, 0) }, corner with { Position = new(area.X, area.Y, 0) },
        ]);
    }
}
