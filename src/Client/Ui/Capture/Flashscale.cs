using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace Shading.ImageEffects;

/// <summary>A post-processing effect that flashes the image of the camera on the same object.</summary>
public class Flashscale : StageBehaviour, IPictureEffect
{
    private const string ShaderName = "Hidden/Flashscale Effect";

    private static readonly int brightnessId = Shader.Property("_Brightness");

    /// <summary>The brightness added at the peak of a pulse; without pulsing, the constant brightness factor.</summary>
    public float brightness = 1;
    /// <summary>Whether the component disables itself after the last pulse.</summary>
    public bool isCloseFinish;
    /// <summary>Whether the brightness pulses; otherwise it is constant.</summary>
    public bool isPingDong = true;
    /// <summary>The number of pulses.</summary>
    public int times = 1;
    /// <summary>The duration of one pulse in seconds.</summary>
    public float oneLifeTime = 0.2f;
    public Shader? shaderRamp;

    private Material? material;
    private float passedTime;
    private int pulses;
    private bool isRising = true;

    public float curBrightness { get; private set; } = 1;

    /// <summary>Restarts the flash.</summary>
    public void play()
    {
        if (!CheckResources())
            return;
        reset();
        Enabled = true;
    }

    public void reset()
    {
        pulses = 0;
        curBrightness = 1;
        passedTime = 0;
        isRising = true;
    }

    /// <summary>Prepares the material. If the shader is missing or unsupported, disables the component and returns false.</summary>
    public bool CheckResources()
    {
        if (shaderRamp == null)
            shaderRamp = Shader.Find(ShaderName);
        if (shaderRamp.OrNull() is { IsSupported: true } shader)
        {
            if (material == null || material.Shader != shader)
                material = new Material(shader);
            return true;
        }

        if (shaderRamp != null)
            Log.Error($"The shader {shaderRamp} on effect {this} is not supported on this platform!", this);
        Log.Warning($"The image effect {this} has been disabled as it's not supported on the current platform.", this);
        material = null;
        Enabled = false;
        return false;
    }

    public void Apply(TargetTexture picture, TargetTexture result)
    {
        UpdateTime();
        if (material != null)
            material.Set(brightnessId, curBrightness);
        Drawing.Blit(picture, result, material);
    }

    protected override void OnStarted() => CheckResources();

    protected override void OnDestroyed() => Destroy(material);

    private void UpdateTime()
    {
        if (!isPingDong)
        {
            curBrightness = brightness;
            return;
        }

        float half = oneLifeTime * 0.5f;
        curBrightness = 1;
        if (passedTime <= half && half > 0)
        {
            curBrightness = 1 + brightness * (isRising ? passedTime : half - passedTime) / half;
            passedTime += Time.Delta;
            return;
        }

        isRising = !isRising;
        passedTime = 0;
        if (isRising)
            pulses++;
        if (pulses == times)
            OnFinish();
    }

    private void OnFinish()
    {
        reset();
        if (isCloseFinish)
            Enabled = false;
    }
}
