using System.Globalization;

namespace QUON.GameUtil;

/// <summary>Formats values as en-US, whatever the machine's culture.</summary>
internal static class DefaultText
{
    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    public static string Of(object? value) => Convert.ToString(value, culture) ?? "";
}
