using System.Text;

namespace KXSDK.Common;

/// <summary>String hashing.</summary>
public static class KXEncrypt
{
    /// <summary>Returns the MD5 hash of the string's UTF-8 bytes in lower-case hex.</summary>
    public static string MD5(string input) => Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(Encoding.UTF8.GetBytes(input)));
}
