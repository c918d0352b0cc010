using Engine.Application;

namespace quon.engine.Utility;

/// <summary>Makes a colour brighter or darker by whole powers of two and keeps its hue, beyond what a screen can show.</summary>
public class HDRColorMutator
{
    // A base colour leaves room above it, so that it can still be made brighter.
    private const float MaxBaseByte = 191;
    private const int Alpha = 3;

    private readonly Color m_OriginalColor;
    private readonly float[] m_ColorHdr = new float[4];
    private Color m_HDRBaseColor;
    private float m_Intensity, m_BaseIntensity;

    public HDRColorMutator(Color originalColor)
    {
        m_OriginalColor = originalColor;
        Reset();
    }

    public Color hdrColor => new(m_ColorHdr[0], m_ColorHdr[1], m_ColorHdr[2], m_ColorHdr[Alpha]);

    /// <summary>The exposure, in powers of two.</summary>
    public float Intensity
    {
        get => m_Intensity;
        set
        {
            if (Numbers.Near(value, m_Intensity))
                return;
            m_Intensity = value;
            float factor = MathF.Pow(2, value - m_BaseIntensity);
            m_ColorHdr[0] = m_HDRBaseColor.R * factor;
            m_ColorHdr[1] = m_HDRBaseColor.G * factor;
            m_ColorHdr[2] = m_HDRBaseColor.B * factor;
        }
    }

    /// <summary>Back to the first colour.</summary>
    public void Reset()
    {
        m_HDRBaseColor = m_OriginalColor;
        (m_ColorHdr[0], m_ColorHdr[1], m_ColorHdr[2], m_ColorHdr[Alpha]) = (m_OriginalColor.R, m_OriginalColor.G, m_OriginalColor.B, m_OriginalColor.A);
        DecomposeHdrColor(m_OriginalColor, out _, out m_Intensity);
        m_BaseIntensity = m_Intensity;
    }

    /// <summary>Splits a colour into one that a screen can show and an exposure.</summary>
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

    /// <summary>A channel was changed from outside: the exposure follows, the base colour stays.</summary>
    private void OnRgbaHdrChannelChanged(int channel)
    {
        if (channel != Alpha)
            DecomposeHdrColor(hdrColor, out _, out m_Intensity);
    }
}
