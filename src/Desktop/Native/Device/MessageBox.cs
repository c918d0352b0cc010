using Engine.Application;
using Engine.Assets;
using Engine.Scene;
using Engine.Ui;

namespace Desktop.Native;

/// <summary>
/// A modal dialog on top of all other UI; the game keeps running behind it. It uses the engine's UI because some systems' native message
/// boxes can't render Chinese.
/// </summary>
public sealed class MessageBox : StageBehaviour
{
    private const float MaxTextHeight = 520;

    public Label? Title, Message;
    public UiRectangle? View;
    public SceneObject? Buttons;
    public Button? Pattern;

    /// <summary>Shows a dialog. Each button closes it and, unless its function is empty, sends the engine message "object.method".</summary>
    internal static MessageBox Show(string title, string message, params (string Text, string Function)[] buttons)
    {
        SceneObject template = BuiltIn.Load<SceneObject>("native/message")
            ?? throw new FileNotFoundException($"The dialog template is missing, so this message can't be shown: {title}: {message}");
        MessageBox box = Clone(template).Get<MessageBox>()!;
        box.SceneObject.KeepAcrossScenes();
        box.Fill(title, message, buttons);
        return box;
    }

    private void Fill(string title, string message, (string Text, string Function)[] buttons)
    {
        Title!.Text = title;
        Title.SceneObject.Active = !string.IsNullOrEmpty(title);
        Message!.Text = message;
        // Longer messages scroll.
        View!.SizeDifference = View.SizeDifference with { Y = Math.Min(Message.PreferredHeight, MaxTextHeight) };
        Buttons!.Active = buttons.Length > 0;
        foreach (var (text, function) in buttons)
        {
            Button button = Clone(Pattern!, Buttons.Transform);
            button.SceneObject.GetBelow<Label>(inactive: true)!.Text = text;
            button.Clicked.Add(() => Press(function));
            button.SceneObject.Active = true;
        }
    }

    private void Press(string? function)
    {
        Destroy(SceneObject);
        if (string.IsNullOrEmpty(function))
            return;
        int dot = function.LastIndexOf('.');
        if (dot > 0)
            Messages.Send(function[..dot], function[(dot + 1)..], "");
        else
            Log.Warning($"The button's function \"{function}\" is invalid: expected \"object.method\".");
    }
}
