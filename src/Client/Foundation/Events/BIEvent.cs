/// <summary>The names of the startup's analytics events.</summary>
public static class BIEvent
{
    public const string BI_Event_LaunchAwake = "LaunchAwake";
    public const string BI_Event_LaunchStartBegin = "LaunchStartBegin";
    public const string BI_Event_LaunchStartEnd = "LaunchStartEnd";
    public const string BI_Event_GameStartStateEnterBegin = "GameStartStateEnterBegin";
    public const string BI_Event_GameStartStateEnterFinish = "GameStartStateEnterFinish";
    public const string BI_Event_InitSDKBegin = "InitSDKBegin";
    public const string BI_Event_InitSDKFail = "InitSDKFail";
    public const string BI_Event_InitSDKSuccess = "InitSDKSuccess";
    public const string BI_Event_LoadingBegin = "LoadingBegin";
    public const string BI_Event_LoadingFinish = "LoadingFinish";
    public const string KXSDKLogin = "KXSDKLogin";
}
