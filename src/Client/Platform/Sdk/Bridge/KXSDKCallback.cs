using System.Globalization;
using Engine.Application;
using Engine.Scene;
using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Interface;

namespace KXSDK.Internal;

/// <summary>Receives the native SDK's callbacks as engine messages on the main thread, parses them and invokes the registered handlers.</summary>
public class KXSDKCallback : StageBehaviour
{
    protected override void OnCreated() => SceneObject.KeepAcrossScenes();

    public void InitCallback(string text)
    {
        Note("InitCallback: ", text);
        QuonSDK.Instance.TraceEvent(KXReportType.BI, "kx_stage_received_init_callback", []);
        KXResult result = Read<KXResult>(text);
        QuonSDK.Instance.TraceEvent(KXReportType.BI, "kx_stage_init_finish", []);
        KXInternal.InitHandler?.Invoke(result);
    }

    public void AccountCallback(string text)
    {
        Note("AccountCallback: ", text);
        if (KXJson.ReadObject(text) is not { } answer)
            return;
        var type = KXJson.ReadEnum<AccountHandlerType>(KXJson.Demand(answer, "type"));
        if (!answer.TryGetValue("result", out object? content))
            throw new FormatException("The member \"result\" is missing.");
        if (content is not Dictionary<string, object?> members)
            return;
        var result = new KXAccountResult
        {
            Code = int.Parse(KXJson.Demand(members, "code"), CultureInfo.InvariantCulture),
            Message = KXJson.Demand(members, "message"),
        };
        if (members.TryGetValue("data", out object? data))
            result.User = new KXUser().ToObject(data as Dictionary<string, object?>);
        SetCurrentUser(type, result);
        KXInternal.AccountHandler?.Invoke(type, result);
    }

    public void ExitCallback(string text)
    {
        Note("ExitCallback: ", text);
        Answer(KXInternal.ExitHandler, text);
    }

    public void PushTokenCallback(string text)
    {
        // Masked, because the token allows sending push notifications to this device.
        Note("PushTokenCallback: ", string.IsNullOrEmpty(text) ? text : "***");
        KXInternal.PushDeviceTokenHandler?.Invoke(text);
    }

    public void ReceiveNotificationCallback(string text)
    {
        Note("ReceiveNotificationCallback result=", text);
        Answer(KXInternal.RecvNotificationHandler, text);
    }

    public void UnreadMessageCallback(string text)
    {
        Note("UnreadMessageCallback result=", text);
        Answer(KXInternal.UnreadMessageHandler, text);
    }

    public void ShareCallback(string text)
    {
        Note("ShareCallback result=", text);
        Answer(KXInternal.ShareHandler, text);
    }

    public void FriendsCallback(string text)
    {
        Note("FriendsCallback result=", text);
        Answer(KXInternal.FriendsHandler, text);
    }

    public void DeepLinkCallback(string text)
    {
        Note("DeepLinkCallback result=", text);
        KXInternal.DeepLinkHandler?.Invoke(text);
    }

    public void HeadsetCallback(string text)
    {
        Note("HeadsetCallback result=", text);
        AnswerFlag(KXInternal.HeadsetConnectHandler, text);
    }

    public void ScreenChangedCallback(string text)
    {
        Note("ScreenChangedCallback result=", text);
        Answer(KXInternal.ScreenChangeHandler, text);
    }

    public void SilentModeCallback(string text)
    {
        Note("SilentModeCallback result=", text);
        AnswerFlag(KXInternal.SilentModeHandler, text);
    }

    public void WebViewCallback(string text)
    {
        Note("WebViewCallback result=", text);
        Answer(KXInternal.WebViewHandler, text);
    }

    public void RequestAuthorizationCallback(string text)
    {
        Note("RequestAuthorizationCallback result=", text);
        AnswerFlag(KXInternal.RequestAuthorizationHandler, text);
    }

    public void AuthorizedCallback(string text)
    {
        Note("AuthorizedCallback result=", text);
        AnswerFlag(KXInternal.AuthorizedHandler, text);
    }

    public void SafeVerifyCallback(string text)
    {
        Note("SafeVerifyCallback result=", text);
        Answer(KXInternal.SafeVerifyHandler, text);
    }

    public void OpenLauncherPrivacyCallback(string text)
    {
        Note("OpenLauncherPrivacyCallback result=", text);
        KXInternal.OpenLauncherPrivacyHandler?.Invoke(text == "1");
    }

    public void ReginCodeCallback(string text)
    {
        Note("ReginCodeCallback result=", text);
        string regionCode = "";
        bool isEuropeanUnion = false;
        if (KXJson.ReadObject(text) is { } region)
        {
            if (region.TryGetValue("regionCode", out object? code))
                regionCode = code as string ?? throw new FormatException("The member \"regionCode\" is no text.");
            if (region.TryGetValue("isEuropeanUnion", out object? isMember))
                isEuropeanUnion = isMember as bool? ?? throw new FormatException("The member \"isEuropeanUnion\" is neither true nor false.");
        }

        KXInternal.RegionCodeHandler?.Invoke(regionCode, isEuropeanUnion);
    }

    public void RedeemCodeCallback(string text)
    {
        Note("RedeemCodeCallback result=", text);
        Answer(KXInternal.RedeemCodeHandler, text);
    }

    public void AttributesCallback(string text)
    {
        Note("AttributesCallback result=", text);
        KXInternal.AttributesHandler?.Invoke(KXJson.ReadObject(text));
    }

    private static void Note(string what, string? text) => Log.Info(what + Secrets.Mask(text));

    private static void SetCurrentUser(AccountHandlerType type, KXAccountResult result)
    {
        if (type == AccountHandlerType.DeleteAccount && result.IsSuccess)
            KXInternal.CurrentUser = null;
        else if (type == AccountHandlerType.Logout || result is { IsSuccess: true, User: not null })
            KXInternal.CurrentUser = result.User;
    }

    private static T Read<T>(string? text) where T : KVObject => (T)KXJson.ReadObject(text).ModelObject(typeof(T))!;

    private static void Answer<T>(Action<T>? handler, string text) where T : KVObject => handler?.Invoke(Read<T>(text));

    private static void AnswerFlag(Action<bool>? handler, string text) => handler?.Invoke(int.Parse(text, CultureInfo.InvariantCulture) == 1);
}
