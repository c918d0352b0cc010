using System.Collections;
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;

/// <summary>A debug panel with buttons for three ways of saving a screenshot.</summary>
public class CaptureUtil : StageBehaviour, IDebugPanel
{
    private const float ButtonHeight = 30;

    private static readonly Rect captureArea = new(0, 0, 1024, 768);

    /// <summary>The camera that the third button captures.</summary>
    public Transform? CameraTrans;

    private string firstPath = "", secondPath = "", thirdPath = "";

    public void DrawDebug()
    {
        if (DebugUi.Button("截图方式1", height: ButtonHeight))
            CaptureByStage(firstPath);
        if (DebugUi.Button("截图方式2", height: ButtonHeight))
            StartRoutine(CaptureByRect(captureArea, secondPath));
        if (DebugUi.Button("截图方式3", height: ButtonHeight) && CameraTrans != null && CameraTrans.SceneObject.Get<Camera>() is { } camera)
        {
            Camera? main = Camera.Main;
            camera.Enabled = true;
            if (main != null)
                main.Enabled = false;
            StartRoutine(CaptureByCamera(camera, captureArea, thirdPath));
        }
    }

    /// <summary>Saves a screenshot of the whole screen.</summary>
    public void CaptureByStage(string fileName)
    {
        MakeFolder(fileName);
        Drawing.Capture(fileName);
    }

    /// <summary>A coroutine that saves a region of the screen as a PNG at the end of the frame.</summary>
    public IEnumerator CaptureByRect(Rect rect, string fileName)
    {
        yield return Wait.EndOfFrame;
        Save(null, rect, fileName);
    }

    /// <summary>A coroutine that renders a camera at the end of the frame and saves the result as a PNG.</summary>
    public IEnumerator CaptureByCamera(Camera camera, Rect rect, string fileName)
    {
        yield return Wait.EndOfFrame;
        var target = new TargetTexture((int)rect.Width, (int)rect.Height);
        camera.Target = target;
        camera.Render();
        Save(target, rect, fileName);
        camera.Target = null;
        Destroy(target);
    }

    protected override void OnStarted()
    {
        string folder = Path.Combine(Folders.Program, "ScreenShot");
        firstPath = Path.Combine(folder, "ScreenShot1.png");
        secondPath = Path.Combine(folder, "ScreenShot2.png");
        thirdPath = Path.Combine(folder, "ScreenShot3.png");
    }

    private static void Save(TargetTexture? source, Rect rect, string fileName)
    {
        Texture part = Texture.ReadBack(source, new IntRect((int)rect.X, (int)rect.Y, (int)rect.Width, (int)rect.Height));
        // Drop the alpha channel, which is meaningless in a screenshot.
        var screenshot = new Texture(part.Width, part.Height, PixelFormat.Rgb8);
        screenshot.Write(part.Read());
        MakeFolder(fileName);
        File.WriteAllBytes(fileName, screenshot.ToPng());
        Destroy(part);
        Destroy(screenshot);
    }

    private static void MakeFolder(string fileName)
    {
        if (Path.GetDirectoryName(fileName) is { Length: > 0 } folder)
            Directory.CreateDirectory(folder);
    }
}
