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

/// <summary>Shows a video by its name, and black while none is playing.</summary>
public class VideoPlayControl : TextureImage
{
    /// <summary>What plays the videos; without it nothing does.</summary>
    public VideoPlayer? videoPlayer;
    /// <summary>Played by itself, if the mode says so.</summary>
    public string? videoRes;
    public EPlayMode playMode;
    public int videoWidth = 1280;
    public int videoHeight = 720;
    /// <summary>By how much the pictures are smaller than the video.</summary>
    public float ratio = 1;
    public bool showBlackIfNoVideo = true;

    private TargetTexture? picture;
    private Action? readyCallBack, playEndCallBack;
    private Routine? waiting;
    private bool isInitialised, isWanted, showsVideo;
    private (bool IsMute, float Volume)? audio;

    public enum EPlayMode
    {
        None = 0,
        /// <summary>Played while it is switched on.</summary>
        AutoPlayRestart = 1,
        /// <summary>The same, but only paused when it is switched off.</summary>
        AutoPlayContinue = 2,
    }

    /// <summary>The video that is borrowed from the pool.</summary>
    public string? CurLoadResName { get; private set; }

    /// <summary>Its file.</summary>
    public string? CurVideoResUrl { get; private set; }

    private bool IsPlaying => videoPlayer is { IsPrepared: true, IsPlaying: true } player && player != null;

    /// <summary>Plays a video. Both callbacks are called also when that fails, so that nobody waits for ever.</summary>
    /// <param name="readyCallBack">The first picture is there.</param>
    /// <param name="playEndCallBack">The last one is over.</param>
    public void PlayVideo(string? res_name, Action? readyCallBack, Action? playEndCallBack)
    {
        if (videoPlayer == null)
            return;
        Init();
        (this.readyCallBack, this.playEndCallBack) = (readyCallBack, playEndCallBack);
        Stop(true);
        ReleaseResource();
        if (string.IsNullOrEmpty(res_name))
            return;
        isWanted = true;
        int dot = res_name.IndexOf('.');
        // Without its ending, which packages don't know.
        CurLoadResName = dot > 0 ? res_name[..dot] : res_name;
        AssetResPoolManager.Instance.RentAsset(ResourceType.Video, CurLoadResName, OnResourceLoad);
    }

    public void Stop(bool clearVideoPlayerClip)
    {
        isWanted = false;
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
        if (videoPlayer is { IsPlaying: true } player && player != null)
            player.Pause();
    }

    /// <summary>How loud videos are, this one and those to come.</summary>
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

    public void PlayReadyCallBack() => readyCallBack?.Invoke();

    public void PlayEndCallBack() => playEndCallBack?.Invoke();

    public void ClearRT()
    {
        TargetTexture.GiveBack(picture);
        picture = null;
    }

    public void ReleaseResource()
    {
        if (CurLoadResName == null)
            return;
        CurVideoResUrl = null;
        AssetResPoolManager.Instance.RecycleAsset(ResourceType.Video, CurLoadResName, OnResourceLoad);
        CurLoadResName = null;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Init();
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
        // The player begins and ends by itself.
        if (showsVideo != IsPlaying)
            MarkVerticesDirty();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (playMode == EPlayMode.AutoPlayContinue)
            Pause();
        else
            Stop(false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Stop(true);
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
            Stop(true);
            PlayReadyCallBack();
            PlayEndCallBack();
            return;
        }

        CurVideoResUrl = file.FilePath;
        if (isWanted)
            PlayVideoInternal();
    }

    private void PlayVideoInternal()
    {
        if (videoPlayer == null || string.IsNullOrEmpty(CurVideoResUrl))
            return;
        videoPlayer.Source = CurVideoResUrl;
        if (picture == null)
            picture = MakePicture();
        if (videoPlayer.IsPrepared)
            PrepareCompletely(videoPlayer);
        else
            videoPlayer.Prepare();
    }

    /// <summary>Black at first: what the pool gives shows something of somebody else.</summary>
    private TargetTexture MakePicture()
    {
        TargetTexture made = CommonUtils.CreateRenderTexture((int)MathF.Floor(videoWidth / ratio), (int)MathF.Floor(videoHeight / ratio), PixelFormat.Rgba8);
        var black = new Texture(1, 1);
        black.Write([new Color32(0, 0, 0)]);
        Drawing.Blit(black, made);
        Destroy(black);
        return made;
    }

    private void PrepareCompletely(VideoPlayer player)
    {
        Texture = picture;
        player.Target = picture;
        ApplyAudio();
        if (isWanted)
            player.Play();
        StopRoutine(waiting);
        waiting = null;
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
        if (readyCallBack == null || videoPlayer is not { IsPrepared: true, Frame: >= 0 } player || player == null)
            return;
        PlayReadyCallBack();
        if (showsVideo)
            return;
        Log.Warning("Rendering Error ========== ", this);
        player.Target = null;
        player.Target = picture;
    }

    private void LoopPointReached(VideoPlayer player) => PlayEndCallBack();

    private void ErrorReceived(VideoPlayer player, string message)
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
