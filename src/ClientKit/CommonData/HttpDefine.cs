namespace Plugins.ORVKCommonDataSDK;

/// <summary>The addresses of the user services; they follow the configuration.</summary>
public static class HttpDefine
{
    public static string USERINFO_GET_LIST => DomainConfigV2.GET_HTTP_BASE_DOMAIN + "/v2/chat/user/detail_info_list_get?";

    public static string GETDESTROYED_LIST => DomainConfigV2.GET_HTTP_BASE_DOMAIN + "/v2/chat/user/destroyed_list?";
}
