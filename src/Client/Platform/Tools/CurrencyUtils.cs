using System.Globalization;
using System.Text.RegularExpressions;

namespace Open.Tools.Utils;

/// <summary>Prices as texts.</summary>
public static partial class CurrencyUtils
{
    /// <summary>An amount in the form of the current culture, with another currency's symbol.</summary>
    public static string FormatMoney(decimal money, int decimalBit, string currencySymbol)
    {
        var culture = new CultureInfo(CultureInfo.CurrentCulture.Name);
        culture.NumberFormat.CurrencySymbol = currencySymbol;
        return money.ToString("C" + decimalBit, culture);
    }

    /// <summary>What remains of a price without its digits, points, commas and blanks.</summary>
    public static string? GetCurrencySymbolForFormatPrice(string? formatPrice) =>
        string.IsNullOrEmpty(formatPrice) ? formatPrice : string.Concat(Symbol().Matches(formatPrice).Select(static match => match.Value));

    [GeneratedRegex(@"[^\d., ]+")]
    private static partial Regex Symbol();
}
