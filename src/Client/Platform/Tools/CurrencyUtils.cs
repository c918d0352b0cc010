using System.Globalization;
using System.Text.RegularExpressions;

namespace Open.Tools.Utils;

/// <summary>Price formatting.</summary>
public static partial class CurrencyUtils
{
    /// <summary>Formats an amount for the current culture, but with the given currency symbol and number of decimals.</summary>
    public static string FormatMoney(decimal money, int decimalBit, string currencySymbol)
    {
        var culture = new CultureInfo(CultureInfo.CurrentCulture.Name);
        culture.NumberFormat.CurrencySymbol = currencySymbol;
        return money.ToString("C" + decimalBit, culture);
    }

    /// <summary>Extracts the currency symbol from a formatted price by removing digits, dots, commas and spaces.</summary>
    public static string? GetCurrencySymbolForFormatPrice(string? formatPrice) =>
        string.IsNullOrEmpty(formatPrice) ? formatPrice : string.Concat(Symbol().Matches(formatPrice).Select(static match => match.Value));

    [GeneratedRegex(@"[^\d., ]+")]
    private static partial Regex Symbol();
}
