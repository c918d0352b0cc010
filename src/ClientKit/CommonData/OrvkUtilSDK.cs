using System.Security.Cryptography;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>String checks, path normalization and MD5 hashing.</summary>
public static class OrvkUtilSDK
{
    public static bool IsNullOrEmpty(string? s) => StringExtend.IsNullOrEmpty(s);

    public static bool IsNotNullAndEmpty(string? s) => StringExtend.IsNotNullAndEmpty(s);

    public static bool IsPureNumber(string? s) => StringExtend.IsPureNumber(s);

    public static bool IsPureEmoji(string? s) => StringExtend.IsPureEmoji(s);

    public static string? RegPath(string? path) => StringExtend.RegPath(path);

    public static string ToHash(byte[] bytes) => Convert.ToHexStringLower(bytes);

    /// <summary>Returns the MD5 of the stream from its current position, in lowercase hex. The stream stays open.</summary>
    public static string GetMD5Hash(Stream stream) => ToHash(MD5.HashData(stream));
}
