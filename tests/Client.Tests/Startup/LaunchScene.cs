using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Startup;

/// <summary>The launcher's loading screen and dialog without graphics. Localized texts show as their keys.</summary>
internal sealed class LaunchScene
{
    public LaunchScene()
    {
        var screen = new SceneObject("Loading") { Active = false };
        Screen = screen.Add<LoadingController>();
        Screen.m_StaticUI = new SceneObject("Static", screen.Transform);
        Screen.m_DynLoadUI = new SceneObject("Extra", screen.Transform);
        Screen.m_Content = new SceneObject("Content", screen.Transform);
        Screen.m_Slider = Part<Slider>("Bar");
        Screen.m_PercentV = Part<Label>("Percent");
        Screen.m_Tips = Part<Label>("Tips");
        Screen.m_Desc = Part<Label>("Description");
        Whole = Part<StartProgress>("Whole");
        Whole.Bar = Part<Slider>("WholeBar");
        Whole.Percent = Part<Label>("WholePercent");

        var dialog = new SceneObject("Dialog") { Active = false };
        Dialog = dialog.Add<UpdateDialogController>();
        Dialog.m_Title = Part<Label>("Title");
        Dialog.m_MessageLab = Part<Label>("Message");
        Dialog.m_LeftBtnObj = new("Left");
        Dialog.m_MiddleBtnObj = new("Middle");
        Dialog.m_RightBtnObj = new("Right");
        Dialog.m_LeftBtnLab = Part<Label>("LeftText");
        Dialog.m_MiddleBtnLab = Part<Label>("MiddleText");
        Dialog.m_RightBtnLab = Part<Label>("RightText");
        Update = new SceneObject("Update").Add<UpdateUIController>();
        Update.m_UpdateDialogUI = Dialog;

        T Part<T>(string name) where T : Component => new SceneObject(name, screen.Transform).Add<T>();
    }

    public LoadingController Screen { get; }

    /// <summary>The progress that the player sees.</summary>
    public StartProgress Whole { get; }

    public UpdateDialogController Dialog { get; }

    public UpdateUIController Update { get; }

    /// <summary>The open dialog: its message, then its buttons; empty when none is open.</summary>
    public string Shown
    {
        get
        {
            if (!Dialog.SceneObject.Active)
                return "";
            var texts = new List<string> { Dialog.m_MessageLab!.Text };
            foreach (var (button, label) in new[] { (Dialog.m_LeftBtnObj!, Dialog.m_LeftBtnLab!), (Dialog.m_MiddleBtnObj!, Dialog.m_MiddleBtnLab!),
                (Dialog.m_RightBtnObj!, Dialog.m_RightBtnLab!) })
            {
                if (button.Active)
                    texts.Add(label.Text);
            }

            return string.Join("|", texts);
        }
    }
}
