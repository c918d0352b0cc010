using Engine.Application;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Asks the version service while the game runs, and keeps the answer to itself.</summary>
public class ReCheckVersionOperation : HotUpdateBaseOperation
{
    public int MAX_REQUEST_REMOTE_VERSION = 3;

    private ESteps _steps;
    private int _requestRemoteVersionCnt;
    private TextRequest? request;
    private UpdateVersion? _updateVersion;

    private enum ESteps
    {
        None = 0,
        Begin = 1,
        LoadRemoteUpdateVersion = 2,
        OnCheckRemoteVersion = 3,
        Done = 4,
    }

    /// <summary>Whether something has changed for which the program has to begin anew.</summary>
    public bool IsAnyVersionChanged()
    {
        if (_updateVersion is not { } remote)
            return false;
        string cfgVersion = GameVersion.GetCfgVersion(), resVersion = GameVersion.GetResVersion(), protoVersion = GameVersion.GetProtoVersion();
        bool isForced = remote.GetAppUpdateStrategy() == EAppUpdateStrategy.ForceUpdate;
        bool hasNewCfg = remote.confVersion != cfgVersion, hasNewRes = remote.resVersion != resVersion, hasNewProto = remote.protoVersion != protoVersion;
        if (!isForced && !hasNewCfg && !hasNewRes && !hasNewProto)
            return false;

        GameVersion.EUpdateVersionFrom from = GameVersion.GetUpdateVersionFrom();
        Tell($"appForceUpdate:{isForced},confVersionChanged:{hasNewCfg},resVersionChanged:{hasNewRes},protoersionChanged:{hasNewProto}");
        Tell($"remoteCfgVersion:{remote.confVersion},currCfgVersion:{cfgVersion} currUpdateVersionFrom:{from}");
        Tell($"remoteResVersion:{remote.resVersion},currResVersion:{resVersion} currUpdateVersionFrom:{from}");
        Tell($"remoteProtoVersion:{remote.protoVersion},currProtoVersion:{protoVersion} currUpdateVersionFrom:{from}");
        return true;

        static void Tell(string text) => Log.Info($"{CommonDefine.HOTUPDATE},IsAnyVersionChanged,{text}");
    }

    internal override void InternalOnStart()
    {
        LogStep("InternalOnStart");
        _steps = ESteps.Begin;
    }

    internal override void InternalOnUpdate()
    {
        if (_steps == ESteps.Begin)
        {
            LogStep("ESteps.Begin");
            _requestRemoteVersionCnt = 0;
            _steps = ESteps.LoadRemoteUpdateVersion;
        }

        if (_steps == ESteps.LoadRemoteUpdateVersion)
            LoadRemoteVersion();
        if (_steps == ESteps.OnCheckRemoteVersion && request!.IsDone)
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
        _requestRemoteVersionCnt++;
        request = TextRequest.Start(url, retryOnce: true);
        _steps = ESteps.OnCheckRemoteVersion;
    }

    private void CheckRemoteVersion()
    {
        if (request!.Text is not { } text)
        {
            if (_requestRemoteVersionCnt >= MAX_REQUEST_REMOTE_VERSION)
            {
                End(request.Error);
                return;
            }

            Log.Error($"{CommonDefine.HOTUPDATE} ReCheckVersionOperation To LoadRemoteUpdateVersion,cnt:{_requestRemoteVersionCnt},Error:{request.Error}");
            _steps = ESteps.LoadRemoteUpdateVersion;
            return;
        }

        LogStep($"ESteps.OnCheckLoadRemoteVersion,_updateVersionStr:${text}");
        (_updateVersion, _, string? error) = GameVersion.ParseUpdateVersionData(text);
        if (_updateVersion == null)
            End(string.IsNullOrEmpty(error) ? "update version invalid" : error);
        else
            End("");
    }

    private void End(string error)
    {
        Error = error;
        Status = error.Length == 0 ? EOperationStatus.Succeed : EOperationStatus.Failed;
        _steps = ESteps.Done;
    }
}
