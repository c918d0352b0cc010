using Engine.Application;

namespace Engine.Ui;

/// <summary>Runs the opacity fades started by <see cref="UiGraphic.FadeAlpha"/>.</summary>
internal sealed class FadeList(Clocks clocks)
{
    private readonly List<UiMesh> fading = [];

    public void Start(UiMesh mesh, float alpha, float seconds)
    {
        if (!(seconds > 0) || float.IsInfinity(seconds))
        {
            mesh.Fade = null;
            mesh.Opacity = alpha;
            return;
        }

        mesh.Fade = new(mesh.Opacity, alpha, clocks.UnscaledNow, seconds);
        if (!mesh.IsFading)
            fading.Add(mesh);
        mesh.IsFading = true;
    }

    public void Run()
    {
        int kept = 0;
        for (int i = 0; i < fading.Count; i++)
        {
            UiMesh mesh = fading[i];
            if (mesh is { IsRemoved: false, Fade: { } fade })
            {
                float done = Math.Min(1, (float)(clocks.UnscaledNow - fade.Start) / fade.Seconds);
                mesh.Opacity = done == 1 ? fade.To : fade.From + (fade.To - fade.From) * done;
                if (done < 1)
                {
                    fading[kept++] = mesh;
                    continue;
                }
            }

            mesh.Fade = null;
            mesh.IsFading = false;
        }

        fading.RemoveRange(kept, fading.Count - kept);
    }
}

/// <summary>A change of opacity in progress.</summary>
internal readonly record struct Fade(float From, float To, double Start, float Seconds);
