using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Brings both packages to the versions that the version service named: the configuration, then the resources.</summary>
public class UpdateVersionOperation : HotUpdateBaseOperation
{
    private ESteps _steps;
    private UpdateCorvoCfgOperation? _updateCfgOperation;
    private UpdateResOperation? _updateResOperation;

    private enum ESteps
    {
        None = 0,
        Begin = 1,
        UpdateConfig = 2,
        UpdateRes = 3,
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
            (_updateCfgOperation, _updateResOperation) = (null, null);
            _steps = ESteps.UpdateConfig;
        }

        if (_steps == ESteps.UpdateConfig)
            UpdateConfig();
        if (_steps == ESteps.UpdateRes)
            UpdateRes();
    }

    private void UpdateConfig()
    {
        if (_updateCfgOperation == null)
        {
            LogStep("ESteps.UpdateConfig");
            _updateCfgOperation = new UpdateCorvoCfgOperation();
            _updateCfgOperation.AutoStart();
        }
        else if (_updateCfgOperation.Status == EOperationStatus.Failed)
        {
            End(_updateCfgOperation.Error, "UpdateCfg", "UpdateCfgFailed");
        }
        else if (_updateCfgOperation.Status == EOperationStatus.Succeed)
        {
            GameVersion.SetUsedConfVersion(GameVersion.GetUpdateCfgVersion());
            _steps = ESteps.UpdateRes;
        }
    }

    private void UpdateRes()
    {
        if (_updateResOperation == null)
        {
            LogStep("ESteps.UpdateRes");
            _updateResOperation = new UpdateResOperation();
            _updateResOperation.AutoStart();
        }
        else if (_updateResOperation.Status == EOperationStatus.Failed)
        {
            End(_updateResOperation.Error, "UpdateRes", "updateResOperationFailed");
        }
        else if (_updateResOperation.Status == EOperationStatus.Succeed)
        {
            _steps = ESteps.None;
            Succeed();
        }
    }

    private void End(string error, string step, string eventName)
    {
        LogStep($"{step} Failed,Error:{error}");
        _steps = ESteps.None;
        Fail(error, eventName);
    }
}
