namespace BrennAsset;

/// <summary>Base of the operations that initialize a package and show their progress on the loading screen.</summary>
public abstract class InitializationOperation : PackageOperation
{
    protected static void SetProgress(float progress, float duration) => LoadingController.SetProgressTween(progress, duration);

    protected static void SetProgressImmediately(float progress) => LoadingController.SetProgressTween(progress, 0);

    /// <summary>Logs the error and shows its code on the loading screen.</summary>
    protected void SetErrorTip()
    {
        if (Error.Length > 0)
            BrennLogger.Error(Error);
        LoadingController.SetTipsLabelWithParams(SystemLangType.InitResSystem, ErrorCode.ToString());
    }
}
