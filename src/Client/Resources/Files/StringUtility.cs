using System.Text;

namespace BrennAsset;

/// <summary>String helpers for paths and names. Main thread only: formatting uses a shared builder.</summary>
public static class StringUtility
{
    private static readonly StringBuilder _cacheBuilder = new(1024);

    public static string Format(string format, object? arg0) => Format(format, new ReadOnlySpan<object?>(in arg0));

    public static string Format(string format, object? arg0, object? arg1) => Format(format, [arg0, arg1]);

    public static string Format(string format, object? arg0, object? arg1, object? arg2) => Format(format, [arg0, arg1, arg2]);

    public static string Format(string format, params object?[] args)
    {
        ArgumentNullException.ThrowIfNull(args);
        return Format(format, args.AsSpan());
    }

    public static string RemoveFirstChar(string str) => string.IsNullOrEmpty(str) ? str : str[1..];

    public static string RemoveLastChar(string str) => string.IsNullOrEmpty(str) ? str : str[..^1];

    /// <summary>The text up to its last dot.</summary>
    public static string RemoveExtension(string str)
    {
        if (string.IsNullOrEmpty(str))
            return str;
        int dot = str.LastIndexOf('.');
        return dot < 0 ? str : str[..dot];
    }

    private static string Format(string format, ReadOnlySpan<object?> args)
    {
        ArgumentNullException.ThrowIfNull(format);
        return _cacheBuilder.Clear().AppendFormat(null, format, args).ToString();
    }
}
