using System.Text.Json;
using ClientController;
using Engine.Application;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>
/// Determines which versions this client should have: from the version service, else from its last saved reply, else from the built-in file.
/// The fallbacks apply only when the service can't be reached; a refusal or an invalid reply fails the operation.
/// </summary>
public class CheckVersionOperation : HotUpdateBaseOperation
{
    public int MAX_REQUEST_REMOTE_VERSION = 3;

    private ESteps steps;
    private int requestRemoteVersionCnt;
    private TextRequest? request;

    private enum ESteps
    {
        None = 0,
        Begin = 1,
        LoadClientVersion = 2,
        OnCheckClientVersion = 3,
        LoadServerlist = 4,
        OnCheckServerList = 5,
        LoadRemoteUpdateVersion = 6,
        OnCheckRemoteVersion = 7,
        LoadCachedUpdateVersion = 8,
        LoadLocalUpdateVersion = 9,
        OnCheckLocalVersion = 10,
        Done = 11,
    }

    internal override void InternalOnStart()
    {
        LogStep("InternalOnStart");
        steps = ESteps.Begin;
    }

    private protected override void Step()
    {
        while (Advance())
        {
        }
    }

    /// <summary>Runs the current step. True if the next one follows in the same frame.</summary>
    private bool Advance() => steps switch
    {
        ESteps.Begin => Begin(),
        ESteps.LoadClientVersion => LoadClientVersion(),
        ESteps.OnCheckClientVersion => CheckClientVersion(),
        ESteps.LoadServerlist => LoadServerList(),
        ESteps.OnCheckServerList => CheckServerList(),
        ESteps.LoadRemoteUpdateVersion => LoadRemoteVersion(),
        ESteps.OnCheckRemoteVersion => CheckRemoteVersion(),
        ESteps.LoadCachedUpdateVersion => LoadCachedVersion(),
        ESteps.LoadLocalUpdateVersion => LoadLocalVersion(),
        ESteps.OnCheckLocalVersion => CheckLocalVersion(),
        _ => false,
    };

    private bool Begin()
    {
        LogStep("ESteps.Begin");
        requestRemoteVersionCnt = 0;
        return ContinueWith(ESteps.LoadClientVersion);
    }

    private bool LoadClientVersion()
    {
        LogStep("ESteps.LoadClientVersion");
        if (GameVersion.ValidClientVersion())
            return ContinueNextFrame(ESteps.LoadServerlist);
        string path = GetStreamingRawConfigPath() + "client_version.json";
        LogStep($"ESteps.LoadClientVersion,path:{path}");
        request = TextRequest.Start(path, retryOnce: false);
        return ContinueWith(ESteps.OnCheckClientVersion);
    }

    private bool CheckClientVersion()
    {
        if (!request!.IsDone)
            return false;
        if (ReadRecord<ClientVersion>("client_version") is not { } record)
            return End("CheckClientVersionFailed");
        GameVersion.SetClientVersion(record);
        return ContinueWith(ESteps.LoadServerlist);
    }

    private bool LoadServerList()
    {
        LogStep("ESteps.LoadServerlist");
        if (GameVersion.ValidServerListConfig())
            return ContinueNextFrame(ESteps.LoadRemoteUpdateVersion);
        LoadingController.SetProgressTween(0.1f, 0.2f);
        LoadingController.SetTipsLabelWithParams(SystemLangType.LoadBaseConfig, "server_list.json");
        request = TextRequest.Start(GetStreamingRawConfigPath() + "server_list.json", retryOnce: false);
        return ContinueWith(ESteps.OnCheckServerList);
    }

    private bool CheckServerList()
    {
        if (!request!.IsDone)
            return false;
        if (ReadRecord<ServerListConfig>("server_list") is not { } record)
            return End("CheckServerListFailed");
        GameVersion.SetServerlistConfig(record);
        new PingDomainOperation(record.DomainList).AutoStart();
        return ContinueWith(ESteps.LoadRemoteUpdateVersion);
    }

    private bool LoadRemoteVersion()
    {
        if (!GameVersion.ValidServerListConfig())
        {
            LogStep("ESteps.LoadRemoteUpdateVersion,serverlist invalid");
            return ContinueNextFrame(ESteps.LoadCachedUpdateVersion);
        }

        string service = GameVersion.GetWebServerUrl();
        if (service.Length == 0)
        {
            LogStep("ESteps.LoadRemoteUpdateVersion,serverlist baseURL invalid");
            SDKBIBridge.SendEvent(SDKBIBridge.UpdateBaseUrlNull);
            return ContinueNextFrame(ESteps.LoadCachedUpdateVersion);
        }

        string url = GetRemoteVersionUrl(service);
        LogStep($"ESteps.LoadRemoteUpdateVersion,remoteVersionURL:{url}");
        BILaunchVersionRequest(url);
        requestRemoteVersionCnt++;
        request = TextRequest.Start(url, retryOnce: true);
        return ContinueWith(ESteps.OnCheckRemoteVersion);
    }

    private bool CheckRemoteVersion()
    {
        if (!request!.IsDone)
            return false;
        if (request.Text is not { } text)
        {
            Error = request.Error;
            GameVersion.SetUnreachable(request.Url);
            if (requestRemoteVersionCnt >= MAX_REQUEST_REMOTE_VERSION)
                return ContinueWith(ESteps.LoadCachedUpdateVersion);
            Log.Error($"{CommonDefine.HOTUPDATE} CheckVersionOperation To LoadRemoteUpdateVersion,cnt:{requestRemoteVersionCnt},Error:{Error}");
            return ContinueNextFrame(ESteps.LoadRemoteUpdateVersion);
        }

        if (ReadUpdateVersion(text) is not { } record)
            return End("CheckRemoteVersionFailed");
        // The last good reply is worth more to a later start without the service.
        if (HasVersions(record))
            GameVersion.SaveUpdateVersion2Cache(text);
        return End(record, GameVersion.EUpdateVersionFrom.REMOTE);
    }

    private bool LoadCachedVersion()
    {
        ReportFallback("LoadCachedUpdateVersion");
        Error = "";
        // A newly installed application is newer than the reply that an older one saved.
        return GameVersion.TryGetCachedUpdateVersion().UpdateVersion is { } record && IsUsable(record) && GameVersion.ValidUpdateVersion(record)
            ? End(record, GameVersion.EUpdateVersionFrom.CACHE)
            : ContinueWith(ESteps.LoadLocalUpdateVersion);
    }

    private bool LoadLocalVersion()
    {
        ReportFallback("LoadLocalUpdateVersion");
        request = TextRequest.Start(GetStreamingRawConfigPath() + "update_version.json", retryOnce: false);
        return ContinueWith(ESteps.OnCheckLocalVersion);
    }

    private bool CheckLocalVersion()
    {
        if (!request!.IsDone)
            return false;
        Error = request.Error;
        return request.Text is { } text && ReadUpdateVersion(AsReply(text)) is { } record
            ? End(record, GameVersion.EUpdateVersionFrom.LOCAL)
            : End("CheckLocalVersionFailed");
    }

    /// <summary>Parses the requested launch file. On failure, returns null and sets <see cref="QUON.Common.AsyncOperationBase.Error"/>.</summary>
    private T? ReadRecord<T>(string name) where T : class
    {
        Error = request!.Error;
        if (request.Text is not { } text)
            return null;
        LogStep($"ESteps.{steps},{name}:{GameVersion.Excerpt(text)}");
        try
        {
            T? record = Json.ReadReceived<T>(text);
            Error = record == null ? $"{name} invalid" : "";
            return record;
        }
        catch (Exception e)
        {
            Log.Error($"{CommonDefine.HOTUPDATE} CheckVersionOperation, {name}.json can't be read: {e.Message}");
            Error = e.Message;
            return null;
        }
    }

    private UpdateVersion? ReadUpdateVersion(string text)
    {
        LogStep($"ESteps.{steps},_updateVersionStr:{GameVersion.Excerpt(text)}");
        var (record, _, error) = GameVersion.ParseUpdateVersionData(text);
        if (record != null && !IsUsable(record))
            record = null;
        Error = record != null ? "" : string.IsNullOrEmpty(error) ? "update_version invalid" : error;
        return record;
    }

    /// <summary>True if the record has both content URLs, which the packages need. A forced application update needs none.</summary>
    private static bool IsUsable(UpdateVersion record) =>
        record is { resDownloadUrls.Length: > 0, confDownloadUrls.Length: > 0 } || record.GetAppUpdateStrategy() == EAppUpdateStrategy.ForceUpdate;

    private static bool HasVersions(UpdateVersion record) =>
        Common.Version.TryParse(record.resVersion, out _) && Common.Version.TryParse(record.confVersion, out _);

    /// <summary>Wraps a bare version record as a reply of the service; the built-in file may hold either.</summary>
    private static string AsReply(string text)
    {
        try
        {
            using JsonDocument file = JsonDocument.Parse(text);
            bool isRecord = file.RootElement.ValueKind == JsonValueKind.Object && file.RootElement.TryGetProperty(nameof(UpdateVersion.resVersion), out _);
            return isRecord ? $$"""{"retCode":0,"data":{{text}}}""" : text;
        }
        catch (JsonException)
        {
            // The caller's parser reports the error.
            return text;
        }
    }

    private void ReportFallback(string step)
    {
        LogStep($"ESteps.{step}");
        SDKBIBridge.SendBIEvent(step, new() { ["step"] = step });
    }

    private bool ContinueWith(ESteps next)
    {
        steps = next;
        return true;
    }

    private bool ContinueNextFrame(ESteps next)
    {
        steps = next;
        return false;
    }

    private bool End(UpdateVersion record, GameVersion.EUpdateVersionFrom from)
    {
        GameVersion.SetUpdateVersion(record, from);
        new PingDomainOperation(record.GetGateWays()).AutoStart();
        Succeed();
        return ContinueNextFrame(ESteps.Done);
    }

    private bool End(string failure)
    {
        Fail(Error, failure);
        return ContinueNextFrame(ESteps.Done);
    }
}
