namespace BrennAsset;

/// <summary>The start of a package. It shows on the loading screen how far it is.</summary>
public abstract class InitializationOperation : PackageOperation
{
    protected static void SetProgress(float progress, float duration) => LoadingController.SetProgressTween(progress, duration);

    protected static void SetProgressImmediately(float progress) => LoadingController.SetProgressTween(progress, 0);

    /// <summary>Tells the player that and why the start failed.</summary>
    protected void SetErrorTip()
    {
        if (Error.Length > 0)
            BrennLogger.Error(Error);
        LoadingController.SetTipsLabelWithParams(SystemLangType.InitResSystem, ErrorCode.ToString());
    }
}
