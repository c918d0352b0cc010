using Engine.Application;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Queries the version service while the game runs, without applying or saving the reply.</summary>
public class ReCheckVersionOperation : HotUpdateBaseOperation
{
    public int MAX_REQUEST_REMOTE_VERSION = 3;

    private ESteps steps;
    private int requestRemoteVersionCnt;
    private TextRequest? request;
    private UpdateVersion? updateVersion;

    private enum ESteps
    {
        None = 0,
        Begin = 1,
        LoadRemoteUpdateVersion = 2,
        OnCheckRemoteVersion = 3,
        Done = 4,
    }

    /// <summary>True if the reply forces an application update or differs from a version in use; either requires a restart.</summary>
    public bool IsAnyVersionChanged()
    {
        if (updateVersion is not { } remote)
            return false;
        string cfgVersion = GameVersion.GetCfgVersion(), resVersion = GameVersion.GetResVersion(), protoVersion = GameVersion.GetProtoVersion();
        bool isForced = remote.GetAppUpdateStrategy() == EAppUpdateStrategy.ForceUpdate;
        bool hasNewCfg = remote.confVersion != cfgVersion, hasNewRes = remote.resVersion != resVersion, hasNewProto = remote.protoVersion != protoVersion;
        if (!isForced && !hasNewCfg && !hasNewRes && !hasNewProto)
            return false;

        GameVersion.EUpdateVersionFrom from = GameVersion.GetUpdateVersionFrom();
        LogChange($"appForceUpdate:{isForced},confVersionChanged:{hasNewCfg},resVersionChanged:{hasNewRes},protoersionChanged:{hasNewProto}");
        LogChange($"remoteCfgVersion:{remote.confVersion},currCfgVersion:{cfgVersion} currUpdateVersionFrom:{from}");
        LogChange($"remoteResVersion:{remote.resVersion},currResVersion:{resVersion} currUpdateVersionFrom:{from}");
        LogChange($"remoteProtoVersion:{remote.protoVersion},currProtoVersion:{protoVersion} currUpdateVersionFrom:{from}");
        return true;

        static void LogChange(string text) => Log.Info($"{CommonDefine.HOTUPDATE},IsAnyVersionChanged,{text}");
    }

    internal override void InternalOnStart()
    {
        LogStep("InternalOnStart");
        steps = ESteps.Begin;
    }

    private protected override void Step()
    {
        if (steps == ESteps.Begin)
        {
            LogStep("ESteps.Begin");
            requestRemoteVersionCnt = 0;
            steps = ESteps.LoadRemoteUpdateVersion;
        }

        if (steps == ESteps.LoadRemoteUpdateVersion)
            LoadRemoteVersion();
        if (steps == ESteps.OnCheckRemoteVersion && request!.IsDone)
            CheckRemoteVersion();
    }

    private void LoadRemoteVersion()
    {
        if (!GameVersion.ValidServerListConfig())
        {
            LogStep("ESteps.LoadRemoteUpdateVersion,serverlist invalid");
            End("serverlist invalid");
            return;
        }

        string service = GameVersion.GetWebServerUrl();
        if (service.Length == 0)
        {
            LogStep("ESteps.LoadRemoteUpdateVersion,serverlist baseURL invalid");
            SDKBIBridge.SendEvent(SDKBIBridge.UpdateBaseUrlNull);
            End("serverlist baseURL invalid");
            return;
        }

        SDKBIBridge.SendEvent(SDKBIBridge.LaunchVersion);
        string url = GetRemoteVersionUrl(service);
        LogStep($"ESteps.LoadRemoteUpdateVersion,remoteVersionURL:${url}");
        BILaunchVersionRequest(url);
        requestRemoteVersionCnt++;
        request = TextRequest.Start(url, retryOnce: true);
        steps = ESteps.OnCheckRemoteVersion;
    }

    private void CheckRemoteVersion()
    {
        if (request!.Text is not { } text)
        {
            GameVersion.SetUnreachable(request.Url);
            if (requestRemoteVersionCnt >= MAX_REQUEST_REMOTE_VERSION)
            {
                End(request.Error);
                return;
            }

            Log.Error($"{CommonDefine.HOTUPDATE} ReCheckVersionOperation To LoadRemoteUpdateVersion,cnt:{requestRemoteVersionCnt},Error:{request.Error}");
            steps = ESteps.LoadRemoteUpdateVersion;
            return;
        }

        LogStep($"ESteps.OnCheckLoadRemoteVersion,_updateVersionStr:${GameVersion.Excerpt(text)}");
        (updateVersion, _, string? error) = GameVersion.ParseUpdateVersionData(text);
        if (updateVersion == null)
            End(string.IsNullOrEmpty(error) ? "update version invalid" : error);
        else
            End("");
    }

    private void End(string error)
    {
        Error = error;
        Status = error.Length == 0 ? EOperationStatus.Succeed : EOperationStatus.Failed;
        steps = ESteps.Done;
    }
}
