using System.Globalization;
namespace Engine.Maths;

/// <summary>Formats vectors, quaternions and colours independently of the culture.</summary>
public static class TextForm
{
    /// <summary>Formats a vector, quaternion or colour as "(1.00, 2.00, 3.00)". Any other type throws <see cref="ArgumentException"/>.</summary>
    public static string Of(object value, string format = "F2") => value switch
    {
        Vector2 v => Join(format, v.X, v.Y),
        Vector3 v => Join(format, v.X, v.Y, v.Z),
        Vector4 v => Join(format, v.X, v.Y, v.Z, v.W),
        Quaternion q => Join(format, q.X, q.Y, q.Z, q.W),
        Color c => Join(format, c.R, c.G, c.B, c.A),
        _ => throw new ArgumentException($"No text form for {value?.GetType()}.", nameof(value)),
    };

    private static string Join(string format, params ReadOnlySpan<float> parts)
    {
        var texts = new string[parts.Length];
        for (int i = 0; i < parts.Length; i++)
            texts[i] = parts[i].ToString(format, CultureInfo.InvariantCulture);
        return "(" + string.Join(", ", texts) + ")";
    }
}
