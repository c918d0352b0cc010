namespace Plugins.ORVKCommonDataSDK;

/// <summary>The URLs of the user service, relative to the currently configured base URL.</summary>
public static class HttpDefine
{
    public static string USERINFO_GET_LIST => DomainConfigV2.GET_HTTP_BASE_DOMAIN + "/v2/chat/user/detail_info_list_get?";

    public static string GETDESTROYED_LIST => DomainConfigV2.GET_HTTP_BASE_DOMAIN + "/v2/chat/user/destroyed_list?";
}
