using System.Security.Cryptography;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Tests and conversions of texts, and digests of streams.</summary>
public static class OrvkUtilSDK
{
    public static bool IsNullOrEmpty(string? s) => StringExtend.IsNullOrEmpty(s);

    public static bool IsNotNullAndEmpty(string? s) => StringExtend.IsNotNullAndEmpty(s);

    public static bool IsPureNumber(string? s) => StringExtend.IsPureNumber(s);

    public static bool IsPureEmoji(string? s) => StringExtend.IsPureEmoji(s);

    public static string? RegPath(string? path) => StringExtend.RegPath(path);

    public static string ToHash(byte[] bytes) => Convert.ToHexStringLower(bytes);

    /// <summary>The MD5 of what is left of a stream, in small hexadecimal digits.</summary>
    public static string GetMD5Hash(Stream stream) => ToHash(MD5.HashData(stream));
}
