/*
 * Turns each native message into a call of the matching handler slot in KXInternal. A callback
 * logs its masked text, parses it through Read, InvokeWithFlag or KXJson, and then invokes the
 * handler if one is set. The slots aren't cleared afterwards, so a repeated message reaches the
 * same handler again. Account messages also update KXInternal.CurrentUser before their handler
 * runs.
 */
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
    /// <summary>
    /// InstantiationPlatform does nothing once the bridge exists, so a receiver lost with its scene
    /// would not be created again.
    /// </summary>
    protected override void OnCreated() => SceneObject.KeepAcrossScenes();

    public void InitCallback(string text)
    {
        LogCallback("InitCallback: ", text);
        // Sent before parsing, so receipt is reported even if the parsing throws.
        QuonSDK.Instance.TraceEvent(KXReportType.BI, "kx_stage_received_init_callback", []);
        KXResult result = Read<KXResult>(text);
        QuonSDK.Instance.TraceEvent(KXReportType.BI, "kx_stage_init_finish", []);
        // The handler set by KXInternal.Init loads KXConfig first and then calls the game's
        // handler.
        KXInternal.InitHandler?.Invoke(result);
    }

    public void AccountCallback(string text)
    {
        LogCallback("AccountCallback: ", text);
        // Text that isn't a JSON object ends here: no handler call, and the current user stays.
        if (KXJson.ReadObject(text) is not { } message)
            return;
        var type = KXJson.ReadEnum<AccountHandlerType>(KXJson.RequiredString(message, "type"));
        if (!message.TryGetValue("result", out object? content))
            throw new FormatException("The member \"result\" is missing.");
        // A missing "result" throws above, but a null or non-object one is dropped without telling
        // the handler.
        if (content is not Dictionary<string, object?> members)
            return;
        // Built by hand because "code" and "message" are mandatory here: a missing one throws,
        // whereas Read would leave the default.
        var result = new KXAccountResult
        {
            Code = int.Parse(KXJson.RequiredString(members, "code"), CultureInfo.InvariantCulture),
            Message = KXJson.RequiredString(members, "message"),
        };
        if (members.TryGetValue("data", out object? data))
            result.User = new KXUser().ToObject(data as Dictionary<string, object?>);
        // Must precede the handler, which may read KXInternal.CurrentUser and expect the new
        // state.
        SetCurrentUser(type, result);
        KXInternal.AccountHandler?.Invoke(type, result);
    }

    public void ExitCallback(string text)
    {
        LogCallback("ExitCallback: ", text);
        InvokeWithRecord(KXInternal.ExitHandler, text);
    }

    public void PushTokenCallback(string text)
    {
        // Masked, because the token allows sending push notifications to this device.
        LogCallback("PushTokenCallback: ", string.IsNullOrEmpty(text) ? text : "***");
        // The handler gets the real token; only the log is masked.
        KXInternal.PushDeviceTokenHandler?.Invoke(text);
    }

    public void ReceiveNotificationCallback(string text)
    {
        LogCallback("ReceiveNotificationCallback result=", text);
        InvokeWithRecord(KXInternal.RecvNotificationHandler, text);
    }

    public void UnreadMessageCallback(string text)
    {
        LogCallback("UnreadMessageCallback result=", text);
        InvokeWithRecord(KXInternal.UnreadMessageHandler, text);
    }

    public void ShareCallback(string text)
    {
        LogCallback("ShareCallback result=", text);
        InvokeWithRecord(KXInternal.ShareHandler, text);
    }

    public void FriendsCallback(string text)
    {
        LogCallback("FriendsCallback result=", text);
        InvokeWithRecord(KXInternal.FriendsHandler, text);
    }

    public void DeepLinkCallback(string text)
    {
        LogCallback("DeepLinkCallback result=", text);
        KXInternal.DeepLinkHandler?.Invoke(text);
    }

    public void HeadsetCallback(string text)
    {
        LogCallback("HeadsetCallback result=", text);
        InvokeWithFlag(KXInternal.HeadsetConnectHandler, text);
    }

    public void ScreenChangedCallback(string text)
    {
        LogCallback("ScreenChangedCallback result=", text);
        InvokeWithRecord(KXInternal.ScreenChangeHandler, text);
    }

    public void SilentModeCallback(string text)
    {
        LogCallback("SilentModeCallback result=", text);
        InvokeWithFlag(KXInternal.SilentModeHandler, text);
    }

    public void WebViewCallback(string text)
    {
        LogCallback("WebViewCallback result=", text);
        InvokeWithRecord(KXInternal.WebViewHandler, text);
    }

    public void RequestAuthorizationCallback(string text)
    {
        LogCallback("RequestAuthorizationCallback result=", text);
        InvokeWithFlag(KXInternal.RequestAuthorizationHandler, text);
    }

    public void AuthorizedCallback(string text)
    {
        LogCallback("AuthorizedCallback result=", text);
        InvokeWithFlag(KXInternal.AuthorizedHandler, text);
    }

    public void SafeVerifyCallback(string text)
    {
        LogCallback("SafeVerifyCallback result=", text);
        InvokeWithRecord(KXInternal.SafeVerifyHandler, text);
    }

    public void OpenLauncherPrivacyCallback(string text)
    {
        LogCallback("OpenLauncherPrivacyCallback result=", text);
        // Compares text instead of parsing a number, so anything but exactly "1", even empty text,
        // means false and doesn't throw.
        KXInternal.OpenLauncherPrivacyHandler?.Invoke(text == "1");
    }

    public void ReginCodeCallback(string text)
    {
        LogCallback("ReginCodeCallback result=", text);
        // These defaults reach the handler if the JSON is invalid or a member is absent. A member
        // that is present but null or of the wrong type throws instead.
        string regionCode = "";
        bool isEuropeanUnion = false;
        if (KXJson.ReadObject(text) is { } region)
        {
            if (region.TryGetValue("regionCode", out object? code))
                regionCode = code as string ?? throw new FormatException("The member \"regionCode\" is not a string.");
            if (region.TryGetValue("isEuropeanUnion", out object? isMember))
                isEuropeanUnion = isMember as bool? ?? throw new FormatException("The member \"isEuropeanUnion\" is not a boolean.");
        }

        KXInternal.RegionCodeHandler?.Invoke(regionCode, isEuropeanUnion);
    }

    public void RedeemCodeCallback(string text)
    {
        LogCallback("RedeemCodeCallback result=", text);
        InvokeWithRecord(KXInternal.RedeemCodeHandler, text);
    }

    public void AttributesCallback(string text)
    {
        LogCallback("AttributesCallback result=", text);
        // The handler receives null if the text isn't a JSON object.
        KXInternal.AttributesHandler?.Invoke(KXJson.ReadObject(text));
    }

    private static void LogCallback(string prefix, string? text) => Log.Info(prefix + Secrets.Mask(text));

    /// <summary>
    /// A successful deletion clears the user. A logout stores result.User whatever the code, which
    /// clears the user if the result has none. Other types replace the user only on success with a
    /// user present, so a failed login or deletion keeps the current one.
    /// </summary>
    private static void SetCurrentUser(AccountHandlerType type, KXAccountResult result)
    {
        if (type == AccountHandlerType.DeleteAccount && result.IsSuccess)
            KXInternal.CurrentUser = null;
        else if (type == AccountHandlerType.Logout || result is { IsSuccess: true, User: not null })
            KXInternal.CurrentUser = result.User;
    }

    /// <summary>
    /// Invalid JSON gives a null dictionary, from which ModelObject makes a record with default
    /// values, so handlers get a record and not null.
    /// </summary>
    private static T Read<T>(string? text) where T : KVObject => (T)KXJson.ReadObject(text).ModelObject(typeof(T))!;

    /// <summary>
    /// Without a handler, the argument isn't evaluated and the text isn't parsed.
    /// </summary>
    private static void InvokeWithRecord<T>(Action<T>? handler, string text) where T : KVObject => handler?.Invoke(Read<T>(text));

    /// <summary>
    /// "1" is true and other integers are false. Empty or non-numeric text throws, but only if a
    /// handler is set.
    /// </summary>
    private static void InvokeWithFlag(Action<bool>? handler, string text) => handler?.Invoke(int.Parse(text, CultureInfo.InvariantCulture) == 1);
}
