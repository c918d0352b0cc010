/*
 * Runs two package updates one after the other and reports a single result. Step creates and
 * starts a child operation at the first call of each stage, then watches its Status at later
 * calls. The resources begin only after the configuration has succeeded, and a failure of either
 * child ends the whole operation with that child's error.
 */
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Updates both packages to the versions that the check found: the configuration first, then the resources.</summary>
public class UpdateVersionOperation : HotUpdateBaseOperation
{
    private ESteps steps;
    private UpdateCorvoCfgOperation? updateCfgOperation;
    private UpdateResOperation? updateResOperation;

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
        steps = ESteps.Begin;
    }

    private protected override void Step()
    {
        if (steps == ESteps.Begin)
        {
            (updateCfgOperation, updateResOperation) = (null, null);
            // The children were cleared just before, since a null child is what makes each stage
            // create and start a new one.
            steps = ESteps.UpdateConfig;
        }

        if (steps == ESteps.UpdateConfig)
            UpdateConfig();
        // Tested after the configuration's stage, so the resource update starts in the same call
        // that sees the configuration succeed.
        if (steps == ESteps.UpdateRes)
            UpdateRes();
    }

    internal override void InternalOnAbort()
    {
        // A child is null if its stage was not reached.
        updateCfgOperation?.SetAbort();
        updateResOperation?.SetAbort();
    }

    private void UpdateConfig()
    {
        // While the child is neither failed nor successful, no branch applies and the stage waits
        // for the next call.
        if (updateCfgOperation == null)
        {
            LogStep("ESteps.UpdateConfig");
            StartProgress.Begin(StartProgress.Step.UpdateConfiguration);
            updateCfgOperation = new UpdateCorvoCfgOperation();
            updateCfgOperation.AutoStart();
        }
        else if (updateCfgOperation.Status == EOperationStatus.Failed)
        {
            End(updateCfgOperation.Error, "UpdateCfg", "UpdateCfgFailed");
        }
        else if (updateCfgOperation.Status == EOperationStatus.Succeed)
        {
            // Recorded only after success; from here on GameVersion.GetCfgVersion prefers this
            // version, until another update record is set.
            GameVersion.SetUsedConfVersion(GameVersion.GetUpdateCfgVersion());
            steps = ESteps.UpdateRes;
        }
    }

    private void UpdateRes()
    {
        if (updateResOperation == null)
        {
            LogStep("ESteps.UpdateRes");
            StartProgress.Begin(StartProgress.Step.UpdateResources);
            // Until the next download begins, the tip would go on showing the speed of the last one.
            LoadingController.SetTipsLabel(SystemLangType.UPDATE_VERSION);
            updateResOperation = new UpdateResOperation();
            updateResOperation.AutoStart();
        }
        else if (updateResOperation.Status == EOperationStatus.Failed)
        {
            End(updateResOperation.Error, "UpdateRes", "updateResOperationFailed");
        }
        else if (updateResOperation.Status == EOperationStatus.Succeed)
        {
            steps = ESteps.None;
            Succeed();
        }
    }

    private void End(string error, string step, string eventName)
    {
        LogStep($"{step} Failed,Error:{error}");
        // With None, later calls of Step do nothing.
        steps = ESteps.None;
        Fail(error, eventName);
    }
}
