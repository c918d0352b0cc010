using System.Globalization;

namespace QUON.GameUtil.Str;

/// <summary>Abbreviates byte sizes and large numbers.</summary>
public static class NumberFormatter
{
    private static readonly string[] units = ["B", "KB", "MB", "GB", "TB", "PB"];

    public static string ToBytesString(int n) => BytesConvertCommon(n);

    public static string ToBytesString(uint n) => BytesConvertCommon(n);

    public static string ToBytesString(long n) => BytesConvertCommon(n);

    public static string ToBytesString(ulong n) => BytesConvertCommon(n);

    /// <summary>Formats three significant digits and a unit. Divides by 1024 but switches units at 1000, so 1000 gives "0.977KB".</summary>
    public static string BytesConvertCommon(double num)
    {
        int unit = 0;
        for (; num >= 1000 && unit < units.Length - 1; unit++)
            num /= 1024;
        string number = num > 1000
            ? ((int)num).ToString(CultureInfo.InvariantCulture)
            : num.ToString("G3", CultureInfo.InvariantCulture);
        return number + units[unit];
    }

    /// <summary>
    /// Abbreviates a number with suffixes at powers of ten, such as K at 3 and M at 6,
    /// keeping at least <paramref name="integerCount"/> digits before the decimal point.
    /// </summary>
    public static string BriefNumber(long num, int[] divitionPosition, string[] divitionSign, int integerCount, int decimalPointCount)
    {
        if (decimalPointCount < 0 || integerCount <= 0 || divitionPosition.Length != divitionSign.Length || divitionPosition.Length == 0)
            return "";

        double value = num;
        string sign = "";
        int reached = 0;
        for (int i = 0; i < divitionPosition.Length; i++)
        {
            double factor = Pow(10, Math.Max(divitionPosition[i] - reached, 0));
            double shorter = value / factor;
            if (value < factor || shorter.ToString("F0", CultureInfo.InvariantCulture).Length < integerCount)
                break;
            value = shorter;
            sign = divitionSign[i];
            reached = divitionPosition[i];
        }

        string text = value.ToString("F" + decimalPointCount, CultureInfo.InvariantCulture);
        if (text.Contains('.'))
            text = text.TrimEnd('0').TrimEnd('.');
        return text + sign;
    }

    /// <summary>Returns 0 for a negative base or exponent.</summary>
    public static double Pow(double baseNum, int exponent)
    {
        if (baseNum < 0 || exponent < 0)
            return 0;
        double power = 1;
        for (int i = 0; i < exponent; i++)
            power *= baseNum;
        return power;
    }
}
