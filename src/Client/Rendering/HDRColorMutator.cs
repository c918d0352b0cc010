namespace quon.engine.Utility;

/// <summary>Changes the exposure of an HDR colour and keeps its hue.</summary>
public class HDRColorMutator
{
    // The brightest channel of a base colour stays below 255, which leaves headroom.
    private const float MaxBaseByte = 191;
    private const int Alpha = 3;

    private readonly Color originalColor;
    private readonly float[] colorHdr = new float[4];
    private Color hdrBaseColor;
    private float intensity, baseIntensity;

    public HDRColorMutator(Color originalColor)
    {
        this.originalColor = originalColor;
        Reset();
    }

    public Color hdrColor => new(colorHdr[0], colorHdr[1], colorHdr[2], colorHdr[Alpha]);

    /// <summary>The exposure in stops: one more doubles the brightness.</summary>
    public float Intensity
    {
        get => intensity;
        set
        {
            if (Numbers.Near(value, intensity))
                return;
            intensity = value;
            float factor = MathF.Pow(2, value - baseIntensity);
            colorHdr[0] = hdrBaseColor.R * factor;
            colorHdr[1] = hdrBaseColor.G * factor;
            colorHdr[2] = hdrBaseColor.B * factor;
        }
    }

    /// <summary>Restores the original colour.</summary>
    public void Reset()
    {
        hdrBaseColor = originalColor;
        colorHdr[0] = originalColor.R;
        colorHdr[1] = originalColor.G;
        colorHdr[2] = originalColor.B;
        colorHdr[Alpha] = originalColor.A;
        DecomposeHdrColor(originalColor, out _, out intensity);
        baseIntensity = intensity;
    }

    /// <summary>Splits an HDR colour into an 8-bit base colour and an exposure.</summary>
    public static void DecomposeHdrColor(Color linearColorHdr, out Color32 baseLinearColor, out float exposure)
    {
        baseLinearColor = linearColorHdr.To32();
        float max = Math.Max(linearColorHdr.R, Math.Max(linearColorHdr.G, linearColorHdr.B));
        if (max is 0 or >= 1 / 255f and <= 1)
        {
            exposure = 0;
            baseLinearColor.R = Rounded(linearColorHdr.R);
            baseLinearColor.G = Rounded(linearColorHdr.G);
            baseLinearColor.B = Rounded(linearColorHdr.B);
            return;
        }

        float scale = MaxBaseByte / max;
        exposure = MathF.Log(255 / scale) / MathF.Log(2);
        baseLinearColor.R = Scaled(linearColorHdr.R, scale);
        baseLinearColor.G = Scaled(linearColorHdr.G, scale);
        baseLinearColor.B = Scaled(linearColorHdr.B, scale);
    }

    private static byte Rounded(float channel) => (byte)Math.Round((double)(channel * 255));

    private static byte Scaled(float channel, float scale) => (byte)Math.Min(MaxBaseByte, Math.Ceiling(channel * scale));

    /// <summary>Recomputes the exposure after a channel was changed. The base colour stays.</summary>
    internal void OnRgbaHdrChannelChanged(int channel)
    {
        if (channel != Alpha)
            DecomposeHdrColor(hdrColor, out _, out intensity);
    }
}
