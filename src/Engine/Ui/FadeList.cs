using Engine.Application;

namespace Engine.Ui;

/// <summary>Runs the opacity fades started by <see cref="UiGraphic.FadeAlpha"/>.</summary>
internal sealed class FadeList(Clocks clocks)
{
    private readonly List<Fade> fades = [];

    public void Start(UiMesh mesh, float alpha, float seconds)
    {
        fades.RemoveAll(fade => ReferenceEquals(fade.Mesh, mesh));
        if (seconds > 0)
            fades.Add(new Fade(mesh, mesh.Opacity, alpha, clocks.UnscaledNow, seconds));
        else
            mesh.Opacity = alpha;
    }

    public void Run()
    {
        for (int i = fades.Count - 1; i >= 0; i--)
        {
            Fade fade = fades[i];
            float done = Math.Min(1, (float)(clocks.UnscaledNow - fade.Start) / fade.Seconds);
            if (!fade.Mesh.IsRemoved)
                fade.Mesh.Opacity = done == 1 ? fade.To : fade.From + (fade.To - fade.From) * done;
            if (done == 1 || fade.Mesh.IsRemoved)
                fades.RemoveAt(i);
        }
    }

    private readonly record struct Fade(UiMesh Mesh, float From, float To, double Start, float Seconds);
}
