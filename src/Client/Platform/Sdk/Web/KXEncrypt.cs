using System.Text;

namespace KXSDK.Common;

/// <summary>Checksums of texts.</summary>
public static class KXEncrypt
{
    /// <summary>In lower-case hexadecimal digits.</summary>
    public static string MD5(string input) => Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(Encoding.UTF8.GetBytes(input)));
}
