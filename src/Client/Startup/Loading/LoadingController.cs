using Engine.Scene;

/// <summary>The loading screen.</summary>
public class LoadingController : StageBehaviour
{
    public static void SetProgress(float progress) { }

    public static void SetProgressTween(float progress, float duration) { }

    public static void SetTipsLabel(SystemLangType type) { }

    public static void SetTipsLabelWithParams(SystemLangType type, params object?[] parameters) { }
}
