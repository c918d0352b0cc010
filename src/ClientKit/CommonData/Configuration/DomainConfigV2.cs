using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The service URLs and the API secret. The URLs have defaults, which the remote configuration overrides.</summary>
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

    /// <summary>Resets the HTTP and websocket URLs to the defaults for the current domain type and server type.</summary>
    public static void SetDefault()
    {
        httpBase = GetDefaultHttpDomain();
        websocketUrl = GetDefaultWebSocketUrl();
    }

    /// <summary>Sets the secret that signs service requests. An empty value is ignored, and the secret is never logged.</summary>
    public static void SetServerApiSecret(string? serverApiSecret)
    {
        if (!string.IsNullOrEmpty(serverApiSecret))
            apiSecret = serverApiSecret;
    }

    /// <summary>The secret that signs service requests; null until the configuration service has sent one.</summary>
    public static string? GetServerApiSecret() => apiSecret;
}
