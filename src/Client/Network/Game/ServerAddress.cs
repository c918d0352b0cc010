using System.Net;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>Resolves a game server's host name.</summary>
internal static class ServerAddress
{
    /// <summary>Resolves a host name through DNS; tests replace it.</summary>
    internal static Func<string, IPAddress[]> LookUp { get; set; } = Dns.GetHostAddresses;

    /// <summary>The addresses of a host, those of IPv6 first. Empty if there are none. Blocks on DNS.</summary>
    public static IPAddress[] Find(string host)
    {
        IPAddress[] found = IPAddress.TryParse(host, out IPAddress? address) ? [address] : Resolve(host);
        Log.Info($"====>> parse game server ip:{found.FirstOrDefault()} {host}");
        return found;
    }

    private static IPAddress[] Resolve(string host)
    {
        try
        {
            IPAddress[] addresses = [.. LookUp(host).OrderByDescending(static address => address.AddressFamily == AddressFamily.InterNetworkV6)];
            if (addresses.Length == 0)
                Log.Error("can't find adress by hostname:" + host);
            return addresses;
        }
        catch (Exception e)
        {
            Log.Error($"parse host failed:{host} {e.Message}");
            return [];
        }
    }
}
