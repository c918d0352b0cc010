using System.Collections;
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Text;

namespace Outpost;

/// <summary>A message over a blurred copy of the screen. The world's camera does the blurring and then rests until the dialog closes.</summary>
public sealed class BlurredDialog : StageBehaviour
{
    private const float Width = 820;

    private static readonly int blurred = Shader.Property("_BlurTexture_2");
    private static readonly Color shade = new(0.8f, 0.82f, 0.9f);

    private Camera? camera;
    private TargetTexture? screenshot;

    public static BlurredDialog Open(Component screen, Camera camera, string title, string text)
    {
        var dialog = screen.Fill<BlurredDialog>(title);
        dialog.camera = camera;
        dialog.SceneObject.Add<Box>().Color = Color.Clear;
        dialog.StartRoutine(dialog.BlurAndShow(title, text));
        return dialog;
    }

    public void Close() => Destroy(SceneObject);

    protected override void OnDestroyed()
    {
        if (camera != null)
            camera.Enabled = true;
        Destroy(screenshot);
    }

    private IEnumerator BlurAndShow(string title, string text)
    {
        yield return Wait.EndOfFrame;
        screenshot = new(Screen.Width, Screen.Height);
        using (var copy = new CommandList("Screenshot"))
        {
            copy.Blit(Target.Camera, screenshot);
            copy.Execute();
        }

        BlurBackgroundRenderFeature blur = BlurBackgroundRenderFeature.Instance!;
        blur.SetScreenShot(screenshot);
        blur.EnableCapture = true;
        yield return Wait.While(() => blur.EnableCapture);

        camera!.Enabled = false;
        // The feature's own material stretches the image over the window, whatever that is resized to.
        var backdrop = this.Fill<Cover>("Backdrop");
        backdrop.Texture = blur.frostMaterial!.GetTexture(blurred);
        backdrop.Ratio = (float)screenshot.Width / screenshot.Height;
        backdrop.Color = shade;
        Stack card = this.Card(title);
        card.FitsHeight = true;
        UiRectangle frame = card.SceneObject.Get<UiRectangle>()!;
        frame.AnchorMin = frame.AnchorMax = new(0.5f);
        frame.SizeDifference = new(Width, 0);
        card.Text(text, anchor: TextAnchor.UpperLeft);
        card.Button("Close", Close);
    }
}
