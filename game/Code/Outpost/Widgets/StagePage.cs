using Engine.Graphics;
using Engine.Rendering;
using Engine.Text;
using Engine.Video;
using Shading.ImageEffects;

namespace Outpost;

/// <summary>A small scene with UI particles, flash and blur, and a video player.</summary>
public sealed class StagePage : Panel
{
    private const string StoppedText = "No film is playing.";
    private const float StageHeight = 600;

    private SceneObject? stage;
    private Camera? camera;
    private CameraView? live;
    private TextureImage? still;
    private UIParticleController? embers;
    private VideoPlayControl? film;
    private Label? news;
    private Rect blurredArea;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack left = sides.Card("A stage").Growing();
        live = left.Fill<CameraView>("Stage").Growing(minHeight: 330);
        still = live.Fill<TextureImage>("Still picture");
        still.SceneObject.Active = false;
        var blur = still.SceneObject.Add<GaussBlurEffect>();
        blur.gaussMater = new Material(Shader.Find("Hidden/GaussianBlur")!);
        Stack keys = left.Row();
        keys.Button("Flash", Flash).Growing();
        keys.Button("Blur", ToggleBlur).Growing();
        keys.Button("Embers", ToggleEmbers).Growing();

        Stack right = sides.Card("A film").Growing();
        var screen = right.Fill<AspectFrame>("Screen").Growing(minHeight: 330);
        film = screen.Fill<VideoPlayControl>("Film");
        screen.Ratio = (float)film.videoWidth / film.videoHeight;
        film.videoPlayer = film.SceneObject.Add<VideoPlayer>();
        film.videoPlayer.Loop = true;
        news = right.Text(StoppedText, Look.SmallSize, Look.QuietText);
        Stack buttons = right.Row();
        buttons.Button("Play", PlayFilm).Growing();
        buttons.Button("Stop", StopFilm).Growing();
    }

    // Not in Build: if the player never opens the page, it is never created, and OnDestroyed doesn't run either.
    protected override void OnCreated()
    {
        MakeStage();
        live!.Camera = camera;
    }

    // On failure the video control invokes its callbacks as if it had played. This listener is added after its own, so the error text wins.
    protected override void OnStarted() => film!.videoPlayer!.Failed.Add((_, reason) => news!.Text = reason);

    protected override void OnEnabled()
    {
        camera!.Enabled = true;
        PlayFilm();
    }

    // After a resize, the blurred snapshot would be distorted.
    protected override void OnFrame()
    {
        if (live!.Rectangle.Rect != blurredArea)
            still!.SceneObject.Active = false;
    }

    protected override void OnDisabled()
    {
        camera!.Enabled = false;
        // The video control stops when it is disabled.
        news!.Text = StoppedText;
    }

    protected override void OnDestroyed()
    {
        ScreenShotter.SetActualCamera(camera, false);
        Destroy(stage);
    }

    /// <summary>Builds the scene out of sight of all other cameras.</summary>
    private void MakeStage()
    {
        stage = new SceneObject("Stage");
        stage.Transform.Position = new(5000, 0, 0);
        camera = new SceneObject("Camera", stage.Transform).Add<Camera>();
        camera.Enabled = false;
        camera.Far = 2000;
        camera.Background = Look.Well;
        camera.ClearsColor = true;
        var flash = camera.SceneObject.Add<Flashscale>();
        (flash.isCloseFinish, flash.Enabled) = (true, false);
        ScreenShotter.SetActualCamera(camera, true);

        var canvas = new SceneObject("Canvas", stage.Transform).Add<Canvas>();
        (canvas.Camera, canvas.Distance) = (camera, 500);
        var fitter = canvas.SceneObject.Add<CanvasFitter>();
        fitter.Reference = new(StageHeight);
        fitter.Match = 1;
        canvas.Fill<Cover>("Background").Texture = Library.Background;
        canvas.Text("The beacon", Look.TitleSize, Look.Gold, TextAnchor.UpperCenter).Rectangle.SizeDifference = new(0, -2 * Look.Gap);
        embers = canvas.Fill<UIParticleController>("Embers");
        embers.m_EffectName = "embers";
        embers.m_PlayMode = UIParticleController.EPlayMode.AutoPlay;
        UiRectangle place = embers.SceneObject.Get<UiRectangle>()!;
        (place.AnchorMin, place.AnchorMax) = (new(0.5f, 0.15f), new(0.5f, 0.15f));
    }

    private void PlayFilm()
    {
        news!.Text = "The film is about to start.";
        film!.PlayVideo("island.mp4", () => news.Text = "The film is playing.", () => news.Text = "And once more.");
    }

    private void StopFilm()
    {
        film!.Stop(true);
        news!.Text = StoppedText;
    }

    private void ToggleBlur()
    {
        blurredArea = live!.Rectangle.Rect;
        still!.SceneObject.Active = !still.SceneObject.Active;
    }

    // The blur is a snapshot, which would hide the flash and the embers.
    private void Flash()
    {
        still!.SceneObject.Active = false;
        camera!.SceneObject.Get<Flashscale>()!.play();
    }

    private void ToggleEmbers()
    {
        still!.SceneObject.Active = false;
        embers!.SceneObject.Active = !embers.SceneObject.Active;
    }
}
