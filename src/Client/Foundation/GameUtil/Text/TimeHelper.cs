using System.Globalization;
using Engine.Application;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.TimeAPI;

/// <summary>Date formatting and Unix timestamps. <see cref="DateTime.MinValue"/> means "no date".</summary>
public static class TimeHelper
{
    private static readonly string[] patterns =
    [
        "yyyy-MM-dd", "yyyy-MM-dd HH:mm:ss", "yyyy/MM/dd", "yyyy年MM月dd日", "MM-dd",
        "MM/dd", "MM月dd日", "yyyy-MM", "yyyy/MM", "yyyy年MM月",
    ];

    /// <summary>The Unix epoch in local time, with the UTC offset of 1970: daylight saving time is ignored.</summary>
    private static DateTime LocalEpoch => DateTime.UnixEpoch.ToLocalTime();

    public static string FormatTime(DateTime date) => Text(date, "yyyy-MM-dd HH:mm:ss");

    /// <summary>Formats a <see cref="DateTime.ToBinary"/> value, not a Unix timestamp.</summary>
    public static string FormatTime(double datetime) => FormatTime(DateTime.FromBinary((long)datetime));

    /// <summary>Formats year, month and day. <see cref="DateTime.MinValue"/> means today.</summary>
    public static int GetFormatDate(DateTime dt, char Separator, out string result)
    {
        dt = OrNow(dt);
        result = string.Join(Separator, Text(dt, "yyyy"), Text(dt, "MM"), Text(dt, "dd"));
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Formats hour (1 to 12), minute and second. <see cref="DateTime.MinValue"/> means now.</summary>
    public static int GetFormatTime(DateTime dt, char Separator, out string result)
    {
        dt = OrNow(dt);
        result = string.Join(Separator, Text(dt, "hh"), Text(dt, "mm"), Text(dt, "ss"));
        return CErrCode.ERR_CommonSuccess;
    }

    public static int FormatDate(DateTime dateTime1, int dateMode, out string result)
    {
        result = "";
        if (dateTime1 == DateTime.MinValue || (uint)dateMode >= patterns.Length)
            return CErrCode.ERR_BASE_TIMEDATE_PARAMETER_ERROR;
        result = Text(dateTime1, patterns[dateMode]);
        return CErrCode.ERR_CommonSuccess;
    }

    public static int GetMonthLastDate(int year, int month, out int result)
    {
        result = 0;
        if (year is < 1 or > 9999 || month is < 1 or > 12)
            return CErrCode.ERR_BASE_TIMEDATE_PARAMETER_ERROR;
        result = DateTime.DaysInMonth(year, month);
        return CErrCode.ERR_CommonSuccess;
    }

    public static int DateDiff(DateTime DateTime1, DateTime DateTime2, out TimeSpan result)
    {
        result = TimeSpan.Zero;
        if (DateTime1 == DateTime.MinValue || DateTime2 == DateTime.MinValue)
            return CErrCode.ERR_BASE_TIMEDATE_PARAMETER_ERROR;
        result = (DateTime1 - DateTime2).Duration();
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>
    /// Converts Unix seconds to local time, but with the UTC offset of 1970, which ignores daylight saving time. For times that players read, use
    /// <see cref="DateTimeOffset.FromUnixTimeSeconds"/> and its <see cref="DateTimeOffset.LocalDateTime"/>.
    /// </summary>
    public static DateTime ConvertTimeStampToTime(double timeStamp) => LocalEpoch.AddSeconds(timeStamp);

    /// <summary>The inverse of <see cref="ConvertTimeStampToTime"/>. It takes any time for local, also one in UTC.</summary>
    public static double ConvertTimeToTimestamp(DateTime time) => (time - LocalEpoch).TotalSeconds;

    private static DateTime OrNow(DateTime date) => date == DateTime.MinValue ? Time.UtcNow.ToLocalTime() : date;

    private static string Text(DateTime date, string pattern) => date.ToString(pattern, CultureInfo.InvariantCulture);
}
