using System.Net;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>Resolves a game server's host name.</summary>
internal static class ServerAddress
{
    /// <summary>Resolves a host name through DNS; tests replace it.</summary>
    internal static Func<string, IPAddress[]> LookUp { get; set; } = Dns.GetHostAddresses;

    /// <summary>Returns the first IPv6 address, else the first IPv4 address, else the input. Blocks on DNS.</summary>
    public static string Find(string host)
    {
        string found = IPAddress.TryParse(host, out IPAddress? address) ? address.ToString() : string.IsNullOrEmpty(host) ? "" : Resolve(host);
        Log.Info($"====>> parse game server ip:{found} {host}");
        return found;
    }

    private static string Resolve(string host)
    {
        try
        {
            IPAddress[] addresses = LookUp(host);
            IPAddress? chosen = Array.Find(addresses, static address => address.AddressFamily == AddressFamily.InterNetworkV6)
                ?? Array.Find(addresses, static address => address.AddressFamily == AddressFamily.InterNetwork);
            if (chosen != null)
                return chosen.ToString();
            Log.Error("can't find adress by hostname:" + host);
        }
        catch (Exception e)
        {
            Log.Error($"parse host failed:{host} {e.Message}");
        }

        return host;
    }
}
