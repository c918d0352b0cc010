using System.Globalization;
using System.Text;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

/// <summary>Helpers for scene paths, number and colour strings, lists and render textures.</summary>
public static class CommonUtils
{
    public const float ROTATION_SPEED = 0.6f;

    private const int Kilo = 1024;
    private const int Mega = 1024 * 1024;

    /// <summary>Returns true to keep the item.</summary>
    public delegate bool FilterFunc<T>(T value);

    /// <summary>The object's path from the scene root, as "a/b/c"; empty for null.</summary>
    public static string GetFullPath(SceneObject? obj) => GetFullUIPath(obj, null);

    /// <summary>The object's path starting at <paramref name="rootObj"/>, or at the scene root when that is not an ancestor.</summary>
    public static string GetFullUIPath(SceneObject? obj, SceneObject? rootObj)
    {
        if (obj == null)
            return "";
        using var path = PooledText.Open();
        Append(path.Builder, obj.Transform, rootObj);
        return string.Intern(path.ToString());
    }

    /// <summary>Parses a string of 0s and 1s as a bit mask; the last character is bit 0.</summary>
    public static int GetMask(string? str)
    {
        int mask = 0;
        for (int i = 0, length = str?.Length ?? 0; i < length; i++)
        {
            if (str![length - 1 - i] == '1')
                mask |= 1 << i;
        }

        return mask;
    }

    /// <summary>Formats a string with comma-separated arguments. On a mismatch it logs an error and returns the format string.</summary>
    public static string SuperStringFormat(string str, string? fightParam)
    {
        if (string.IsNullOrEmpty(fightParam))
            return str;
        try
        {
            return string.Format(str, (object[])fightParam.Split(','));
        }
        catch (Exception e)
        {
            LeveledLog.Error("严重错误！！！ 字符串和参数不匹配" + e.StackTrace);
            return str;
        }
    }

    public static string[]? GetStrArr(string? str, char ch) => string.IsNullOrEmpty(str) ? null : str.Split(ch);

    public static int[]? GetIntArr(string? str) => GetIntArr(str, ':');

    /// <summary>Splits a string into integers; invalid parts become 0. Null for an empty string.</summary>
    public static int[]? GetIntArr(string? str, char ch) =>
        GetStrArr(str, ch) is not { } parts ? null : Array.ConvertAll(parts, static part =>
            int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number : 0);

    /// <summary>Splits a string at ':' into floats; invalid parts become 0. Null for an empty string.</summary>
    public static float[]? GetFloatArr(string? str) =>
        GetStrArr(str, ':') is not { } parts ? null : Array.ConvertAll(parts, static part =>
            float.TryParse(part, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out float number) ? number : 0);

    /// <summary>Formats a byte count as "900B", "13KB" or "1.5MB".</summary>
    public static string SizeConvertToString(long size) => size switch
    {
        < Kilo => string.Create(CultureInfo.InvariantCulture, $"{size}B"),
        < Mega => string.Create(CultureInfo.InvariantCulture, $"{size / (float)Kilo:0}KB"),
        _ => string.Create(CultureInfo.InvariantCulture, $"{size / (double)Mega:F1}MB"),
    };

    /// <summary>Formats channels from 0 to 255 as "#ff8000ff".</summary>
    public static string GetColorStringInt(int r, int g, int b, int a) => $"#{r:x2}{g:x2}{b:x2}{a:x2}";

    public static string GetColorString(float r, float g, float b, float a) =>
        GetColorStringInt((int)(r * 255), (int)(g * 255), (int)(b * 255), (int)(a * 255));

    public static string GetColorString(Color color) => GetColorString(color.R, color.G, color.B, color.A);

    /// <summary>Parses "#RRGGBBAA". Channels missing from a shorter string are 1.</summary>
    public static Color GetColorByFFFormat(string? colorFormat, Color defalutColor)
    {
        return string.IsNullOrEmpty(colorFormat) ? defalutColor : new Color(Channel(1), Channel(3), Channel(5), Channel(7));

        float Channel(int at) => at + 1 < colorFormat.Length ? (HexToDecimal(colorFormat[at]) * 16 + HexToDecimal(colorFormat[at + 1])) / 255f : 1;
    }

    /// <summary>The value of a hexadecimal digit, 15 for any other character.</summary>
    public static int HexToDecimal(char ch) => ch switch
    {
        >= '0' and <= '9' => ch - '0',
        >= 'A' and <= 'F' => ch - 'A' + 10,
        >= 'a' and <= 'f' => ch - 'a' + 10,
        _ => 15,
    };

    /// <summary>Creates an unpooled render texture, which the caller destroys.</summary>
    public static TargetTexture CreateDynamicAtlasRenderTexture(int width, int height, int depth, PixelFormat format)
    {
        var texture = new TargetTexture(width, height, depth, format) { Filter = Engine.Graphics.Filter.Linear, Wrap = Wrap.Clamp };
        texture.Create();
        return texture;
    }

    /// <summary>Rents a render texture; return it with <see cref="TargetTexture.GiveBack"/>. A size of 0 means the screen size.</summary>
    public static TargetTexture CreateRenderTexture(int width = 0, int height = 0, PixelFormat format = 0) => TargetTexture.Rent(width, height, 8, format);

    /// <summary>Appends the source's items; with <paramref name="autoUniqueness"/>, skips those already in the list.</summary>
    public static void CopyFrom<T>(List<T>? dest, IReadOnlyList<T>? src, bool autoUniqueness = true)
    {
        if (dest == null || src == null)
            return;
        for (int i = 0, count = src.Count; i < count; i++)
        {
            if (!autoUniqueness || !dest.Contains(src[i]))
                dest.Add(src[i]);
        }
    }

    /// <summary>Returns a new list of the items that pass the filter; null without a filter.</summary>
    public static List<T>? Filter<T>(List<T> collection, FilterFunc<T>? filterFunc)
    {
        if (filterFunc == null)
            return null;
        var kept = new List<T>();
        FilterNoGC(collection, kept, filterFunc);
        return kept;
    }

    /// <summary>Filters the list in place and removes duplicates.</summary>
    public static void FilterAdv<T>(List<T> collection, FilterFunc<T>? filterFunc)
    {
        if (Filter(collection, filterFunc) is not { } kept)
            return;
        collection.Clear();
        CopyFrom(collection, kept);
    }

    /// <summary>Appends the items that pass the filter to <paramref name="result"/>.</summary>
    public static void FilterNoGC<T>(List<T> collection, List<T> result, FilterFunc<T> filterFunc)
    {
        foreach (T item in collection)
        {
            if (filterFunc(item))
                result.Add(item);
        }
    }

    public static T? GetRandom<T>(List<T>? dest) => dest switch
    {
        null or [] => default,
        [var only] => only,
        _ => dest[App.Random.Next(dest.Count)],
    };

    private static void Append(StringBuilder path, Transform transform, SceneObject? root)
    {
        if (transform.Parent is { } parent && transform.SceneObject != root)
        {
            Append(path, parent, root);
            path.Append('/');
        }

        path.Append(transform.Name);
    }
}
