using System.Net;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>Finds the address of a game server.</summary>
internal static class ServerAddress
{
    /// <summary>The first IPv6 address of a host, else its first IPv4 address, else the text itself. Waits for the name service.</summary>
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
            IPAddress[] addresses = Dns.GetHostAddresses(host);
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
