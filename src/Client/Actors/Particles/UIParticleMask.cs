using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;

/// <summary>Clips the registered particle effects to its rectangle.</summary>
public class UIParticleMask : StageBehaviour
{
    /// <summary>A clip rectangle so large that it clips nothing.</summary>
    public static readonly Vector4 initVec4 = new(-9999, -9999, 9999, 9999);

    private static readonly PropertyBlock block = new();
    private static readonly Vector3[] corners = new Vector3[4];
    private static readonly int clipRect = Shader.Property("_ClipRect");

    private readonly Dictionary<int, List<Renderer>> effects = [];
    private Vector4 area;
    private bool isDirty = true;

    public static void ClipRevert(List<Renderer>? renderers) => Clip(renderers, initVec4);

    public void Register(UIParticleController? controller, List<Renderer>? renderers)
    {
        if (controller == null || renderers == null)
            return;
        effects[controller.InstanceId] = renderers;
        ClipOne(controller.InstanceId);
    }

    public void UnRegister(UIParticleController? controller)
    {
        if (controller is not null)
            effects.Remove(controller.InstanceId);
    }

    public void ClipOne(int id)
    {
        GetClipArea();
        Clip(effects.GetValueOrDefault(id), area);
    }

    public void UpdateClipArea()
    {
        foreach (int id in effects.Keys)
            ClipOne(id);
    }

    public void SetDirty() => isDirty = true;

    public void GetClipArea()
    {
        if (!isDirty)
            return;
        isDirty = false;
        area = default;
        if (SceneObject.Get<UiRectangle>() is not { } rectangle)
            return;
        rectangle.GetCorners(corners);
        area = new(corners[0].X, corners[0].Y, corners[2].X, corners[2].Y);
    }

    protected override void OnFrame()
    {
        if (!Transform.Changed)
            return;
        Transform.Changed = false;
        SetDirty();
        UpdateClipArea();
    }

    protected override void OnDestroyed() => effects.Clear();

    private static void Clip(List<Renderer>? renderers, Vector4 area)
    {
        if (renderers == null)
            return;
        foreach (Renderer renderer in renderers)
        {
            if (renderer == null)
                continue;
            renderer.ReadBlock(block);
            block.Set(clipRect, area);
            renderer.WriteBlock(block);
        }
    }
}
