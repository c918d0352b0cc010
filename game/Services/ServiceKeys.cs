using System.Security.Cryptography;
using System.Text;

namespace Services;

/// <summary>The secret that the services share with their clients, and what is signed with it.</summary>
public sealed class ServiceKeys
{
    /// <summary>Made anew at each start; clients get it with their configuration.</summary>
    public string ApiSecret { get; } = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));

    /// <summary>Whether a query (a: application, t: time, s: signature) is signed with the secret.</summary>
    public bool Signed(IQueryCollection query) => query["s"] == Digest($"{query["a"]}{query["t"]}{ApiSecret}");

    public static string Digest(string text) => Digest(Encoding.UTF8.GetBytes(text));

    public static string Digest(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));
}
