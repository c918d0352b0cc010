using System.Security.Cryptography;
using System.Text;

namespace Services;

/// <summary>Holds the API secret that the services share with their clients, and verifies request signatures.</summary>
public sealed class ServiceKeys
{
    /// <summary>Generated at each start; clients receive it with their configuration.</summary>
    public string ApiSecret { get; } = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));

    /// <summary>Whether a query (a: application, t: time, s: signature) is signed with the secret.</summary>
    public bool Signed(IQueryCollection query) => query["s"] == Digest($"{query["a"]}{query["t"]}{ApiSecret}");

    public static string Digest(string text) => Digest(Encoding.UTF8.GetBytes(text));

    public static string Digest(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));
}
