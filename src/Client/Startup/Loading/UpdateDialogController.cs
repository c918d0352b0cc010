using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>The launcher's modal dialog, with one to three buttons.</summary>
public class UpdateDialogController : StageBehaviour
{
    public Label? m_Title, m_MessageLab;
    public SceneObject? m_LeftBtnObj, m_MiddleBtnObj, m_RightBtnObj;
    public Label? m_LeftBtnLab, m_MiddleBtnLab, m_RightBtnLab;

    private static UpdateDialogController? stored;
    private Action? leftCallback, middleCallback, rightCallback;

    static UpdateDialogController() => App.Ended += static () => stored = null;

    public enum DialogMode
    {
        Single = 0,
        Two = 1,
        Three = 2,
    }

    /// <summary>The dialog, shown or hidden; null if no loaded scene has one.</summary>
    public static UpdateDialogController? Instance => stored.OrNull() ?? (stored = SceneObject.FindFirst<UpdateDialogController>(inactive: true));

    public void SetTitle(string title) => SetText(m_Title, title);

    public void ShowDialog(string message, string btnName, Action? callback)
    {
        Begin(DialogMode.Single, message);
        middleCallback = callback;
        SetText(m_MiddleBtnLab, btnName);
        SceneObject.Active = true;
    }

    public void ShowDialog(string message, string lBtnName, string rBtnName, Action? lCallback, Action? rCallback)
    {
        Begin(DialogMode.Two, message);
        (leftCallback, rightCallback) = (lCallback, rCallback);
        SetText(m_LeftBtnLab, lBtnName);
        SetText(m_RightBtnLab, rBtnName);
        SceneObject.Active = true;
    }

    public void ShowDialog(string message, string lBtnName, string midBtnName, string rBtnName, Action? lAction, Action? mAction, Action? rAction)
    {
        Begin(DialogMode.Three, message);
        leftCallback = lAction;
        middleCallback = mAction;
        rightCallback = rAction;
        SetText(m_LeftBtnLab, lBtnName);
        SetText(m_MiddleBtnLab, midBtnName);
        SetText(m_RightBtnLab, rBtnName);
        SceneObject.Active = true;
    }

    /// <summary>Shows the buttons of a mode.</summary>
    public void SetDialogMode(DialogMode mode)
    {
        if (!Enum.IsDefined(mode))
            return;
        SetShown(m_LeftBtnObj, mode != DialogMode.Single);
        SetShown(m_MiddleBtnObj, mode != DialogMode.Two);
        SetShown(m_RightBtnObj, mode != DialogMode.Single);
    }

    public void ClearCallBack() => leftCallback = middleCallback = rightCallback = null;

    public void OnLeftBtnClick() => Close(leftCallback);

    public void OnMiddleClick() => Close(middleCallback);

    public void OnRightClick() => Close(rightCallback);

    protected override void OnCreated() => stored = this;

    protected override void OnDestroyed() => stored = null;

    private static void SetText(Label? label, string text)
    {
        if (label != null)
            label.Text = text;
    }

    private static void SetShown(SceneObject? button, bool shown)
    {
        if (button != null)
            button.Active = shown;
    }

    private void Begin(DialogMode mode, string message)
    {
        SetDialogMode(mode);
        ClearCallBack();
        SetText(m_MessageLab, message);
        SetTitle("");
    }

    private void Close(Action? pressed)
    {
        SceneObject.Active = false;
        ClearCallBack();
        try
        {
            pressed?.Invoke();
        }
        catch (Exception e)
        {
            Log.Warning(e.ToString());
        }
    }
}
