using System.Globalization;

namespace QUON.GameUtil;

/// <summary>The text of a value as the client shows it, whatever the machine's language.</summary>
internal static class DefaultText
{
    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    public static string Of(object? value) => Convert.ToString(value, culture) ?? "";
}
