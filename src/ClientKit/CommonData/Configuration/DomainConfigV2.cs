using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The addresses of the client-kit services and their secret: defaults until a configuration says otherwise.</summary>
public static class DomainConfigV2
{
    private const string TAG = nameof(DomainConfigV2);

    private static string? httpBase, websocketUrl, apiSecret;

    static DomainConfigV2() => App.Ended += static () => httpBase = websocketUrl = apiSecret = null;

    public static string GET_HTTP_BASE_DOMAIN => string.IsNullOrEmpty(httpBase) ? GetDefaultHttpDomain() : httpBase;

    public static string GET_WEBSOCKET_URL => string.IsNullOrEmpty(websocketUrl) ? GetDefaultWebSocketUrl() : websocketUrl;

    public static string CONFIG_REQUEST => GET_HTTP_BASE_DOMAIN + "/v2/configuration/client/get?";

    public static string GetDefaultHttpDomain() => CommonDataSDK.GetDefaultHttpDomain(CommonDataSDK.DomainType, CommonDataSDK.ServerType);

    public static string GetDefaultWebSocketUrl() => CommonDataSDK.GetDefaultWebSocketUrl(CommonDataSDK.DomainType, CommonDataSDK.ServerType);

    public static string GetDefaultCDNUrl() => CommonDataSDK.GetDefaultCDNUrl(CommonDataSDK.DomainType, CommonDataSDK.ServerType);

    public static void SetHttpBase(string? baseUrl)
    {
        if (string.IsNullOrEmpty(baseUrl))
            return;
        httpBase = baseUrl;
        CommonDataSDKLog.Log(TAG, "SetHttpBase：HTTP_DOMAIN : " + baseUrl);
    }

    public static void SetWebsocketUrl(string? wsUrl)
    {
        if (string.IsNullOrEmpty(wsUrl))
            return;
        websocketUrl = wsUrl;
        CommonDataSDKLog.Log(TAG, "SetWebsocketUrl：WEB_SOCKET_URL2 : " + wsUrl);
    }

    /// <summary>Both addresses as they are by default for the present identity.</summary>
    public static void SetDefault()
    {
        httpBase = GetDefaultHttpDomain();
        websocketUrl = GetDefaultWebSocketUrl();
    }

    /// <summary>Never logged.</summary>
    public static void SetServerApiSecret(string? serverApiSecret)
    {
        if (!string.IsNullOrEmpty(serverApiSecret))
            apiSecret = serverApiSecret;
    }

    /// <summary>Null until a configuration brought one.</summary>
    public static string? GetServerApiSecret() => apiSecret;
}
