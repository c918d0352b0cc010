using System.Buffers.Binary;
using System.Collections;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.TypeChange;

/// <summary>Converts the strings of configuration tables to typed values and back.</summary>
public static class TypeChangeHelper
{
    public const char KEY_VALUE_SPRITER = ':';
    public const char MAP_SPRITER = ',';
    public const char LIST_SPRITER = ',';
    public const int READER_FRAME_SIZE = 32;

    /// <summary>
    /// Parses numbers, strings, enums (by number), lists and dictionaries. As a bool, any string but "0" is true.
    /// Other types succeed with their default value.
    /// </summary>
    public static int TryConvertValue<T>(string? value, out T? result)
    {
        int code = Convert(value, typeof(T), out object? converted);
        result = code == CErrCode.ERR_CommonSuccess ? (T?)converted : default;
        return code;
    }

    /// <summary>Splits a string into a list, skipping parts that don't convert.</summary>
    public static int ConvertStringToAnyList<T>(string? srcStr, out List<T> result, char listSpriter = LIST_SPRITER)
    {
        result = [];
        if (string.IsNullOrWhiteSpace(srcStr))
            return CErrCode.ERR_BASE_STRING_PARAMETER_ERROR;
        foreach (string piece in srcStr.Trim().Split(listSpriter))
        {
            if (TryConvertValue(piece, out T? item) == CErrCode.ERR_CommonSuccess)
                result.Add(item!);
        }

        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Parses "key:value,key:value", skipping entries that don't convert. Of duplicate keys the first wins.</summary>
    public static int ConvertStringToAnyMap<K, V>(
        string? srcStr, out Dictionary<K, V> result, char keyValueSpriter = KEY_VALUE_SPRITER, char mapSpriter = MAP_SPRITER) where K : notnull
    {
        result = [];
        if (string.IsNullOrWhiteSpace(srcStr))
            return CErrCode.ERR_BASE_STRING_PARAMETER_ERROR;
        using var reader = new StringReader(srcStr.Trim());
        foreach (string entry in ReadStringFromReader(reader, mapSpriter))
        {
            string[] parts = entry.Split(keyValueSpriter);
            if (parts.Length != 2
                || TryConvertValue(parts[0], out K? key) != CErrCode.ERR_CommonSuccess
                || TryConvertValue(parts[1], out V? value) != CErrCode.ERR_CommonSuccess)
                continue;
            if (key is null)
                return CErrCode.ERR_BASE_TYPE_CHANGE_ERROR;
            result.TryAdd(key, value!);
        }

        return CErrCode.ERR_CommonSuccess;
    }

    public static int ParseListToString(IEnumerable? list, out string result, char listSpriter = LIST_SPRITER)
    {
        result = "";
        if (list == null)
            return CErrCode.ERR_BASE_STRING_PARAMETER_ERROR;
        result = string.Join(listSpriter, list.Cast<object?>().Select(DefaultText.Of));
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Lazily splits a reader's text at a separator. An empty last part is omitted; the reader stays open.</summary>
    public static IEnumerable<string> ReadStringFromReader(TextReader reader, char splitor)
    {
        var piece = new StringBuilder();
        char[] frame = new char[READER_FRAME_SIZE];
        for (int length; (length = reader.Read(frame, 0, frame.Length)) > 0;)
        {
            int start = 0;
            for (int end; (end = Array.IndexOf(frame, splitor, start, length - start)) >= 0; start = end + 1)
            {
                yield return piece.Append(frame, start, end - start).ToString();
                piece.Clear();
            }

            piece.Append(frame, start, length - start);
        }

        if (piece.Length > 0)
            yield return piece.ToString();
    }

    /// <summary>Converts an integer between the bases 2, 8, 10 and 16. Binary results of three to seven digits are padded to eight.</summary>
    public static int ConvertBase(string? value, int from, int to, out string outdata)
    {
        outdata = "";
        if (from is not (2 or 8 or 10 or 16) || to is not (2 or 8 or 10 or 16))
            return CErrCode.ERR_BASE_TYPE_CHANGE_PARAMETER_ERROR;
        if (string.IsNullOrEmpty(value))
            return CErrCode.ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR;
        try
        {
            outdata = System.Convert.ToString(System.Convert.ToInt32(value, from), to);
        }
        catch (Exception e) when (e is FormatException or OverflowException or ArgumentException)
        {
            return CErrCode.ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR;
        }

        if (to == 2 && outdata.Length > 2)
            outdata = outdata.PadLeft(8, '0');
        return CErrCode.ERR_CommonSuccess;
    }

    public static int RepairZero(string? text, int limitedLength, out string result)
    {
        result = (text ?? "").PadLeft(Math.Max(limitedLength, 0), '0');
        return CErrCode.ERR_CommonSuccess;
    }

    public static int BytesToInt32(byte[]? data, out int result) =>
        BinaryPrimitives.TryReadInt32LittleEndian(data, out result) ? CErrCode.ERR_CommonSuccess : CErrCode.ERR_BASE_TYPECOVER_LENGTH_ERROR;

    public static object? GetDefault(Type type) =>
        type.IsValueType && Nullable.GetUnderlyingType(type) == null ? RuntimeHelpers.GetUninitializedObject(type) : null;

    private static int Convert(string? text, Type type, out object? value)
    {
        value = null;
        if (string.IsNullOrEmpty(text))
            return CErrCode.ERR_BASE_TYPE_CHANGE_ERROR;
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>))
            return ConvertMap(text, type, out value);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return ConvertList(text, type, out value);

        // An enum has the type code of its underlying type.
        bool isValid = Type.GetTypeCode(type) switch
        {
            TypeCode.SByte => ParseInteger<sbyte>(text, out value),
            TypeCode.Byte => ParseInteger<byte>(text, out value),
            TypeCode.Int16 => ParseInteger<short>(text, out value),
            TypeCode.UInt16 => ParseInteger<ushort>(text, out value),
            TypeCode.Int32 => ParseInteger<int>(text, out value),
            TypeCode.UInt32 => ParseInteger<uint>(text, out value),
            TypeCode.Int64 => ParseInteger<long>(text, out value),
            TypeCode.UInt64 => ParseInteger<ulong>(text, out value),
            TypeCode.Single => Parse<float>(text, NumberStyles.Float, out value),
            TypeCode.Double => Parse<double>(text, NumberStyles.Float, out value),
            TypeCode.Boolean => Accept(text != "0", out value),
            TypeCode.String => Accept(text, out value),
            _ => Accept(GetDefault(type), out value),
        };
        if (!isValid)
            return CErrCode.ERR_BASE_TYPE_CHANGE_ERROR;
        if (type.IsEnum)
            value = Enum.ToObject(type, value!);
        return CErrCode.ERR_CommonSuccess;
    }

    private static int ConvertList(string text, Type type, out object? value)
    {
        value = null;
        int code = ConvertStringToAnyList(text, out List<string> pieces);
        if (code != CErrCode.ERR_CommonSuccess)
            return code;
        Type itemType = type.GetGenericArguments()[0];
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (string piece in pieces)
        {
            if (Convert(piece, itemType, out object? item) == CErrCode.ERR_CommonSuccess)
                list.Add(item);
        }

        value = list;
        return CErrCode.ERR_CommonSuccess;
    }

    private static int ConvertMap(string text, Type type, out object? value)
    {
        value = null;
        int code = ConvertStringToAnyMap(text, out Dictionary<string, string> pairs);
        if (code != CErrCode.ERR_CommonSuccess)
            return code;
        Type[] types = type.GetGenericArguments();
        var map = (IDictionary)Activator.CreateInstance(type)!;
        foreach ((string keyText, string valueText) in pairs)
        {
            if (Convert(keyText, types[0], out object? key) != CErrCode.ERR_CommonSuccess || key == null
                || Convert(valueText, types[1], out object? item) != CErrCode.ERR_CommonSuccess)
                continue;
            if (map.Contains(key))
                return CErrCode.ERR_BASE_TYPE_CHANGE_ERROR;
            map.Add(key, item);
        }

        value = map;
        return CErrCode.ERR_CommonSuccess;
    }

    private static bool ParseInteger<N>(string text, out object? value) where N : struct, INumberBase<N> =>
        Parse<N>(text, NumberStyles.Integer, out value);

    private static bool Parse<N>(string text, NumberStyles style, out object? value) where N : struct, INumberBase<N>
    {
        // TryParse returns infinity on floating-point overflow.
        bool isValid = N.TryParse(text, style, CultureInfo.InvariantCulture, out N number) && !N.IsInfinity(number);
        value = number;
        return isValid;
    }

    private static bool Accept(object? accepted, out object? value)
    {
        value = accepted;
        return true;
    }
}
