using Engine.Application;
using Engine.Assets;
using Engine.Scene;
using Engine.Ui;

namespace Desktop.Native;

/// <summary>
/// A message that covers everything until it is answered; the game goes on behind it.
/// The program draws it itself, because not every system's own box can write Chinese.
/// </summary>
public sealed class MessageBox : StageBehaviour
{
    private const float HighestText = 520;

    public Label? Title, Message;
    public UiRectangle? View;
    public SceneObject? Buttons;
    public Button? Pattern;

    /// <summary>Shows a message. A pressed button closes it and sends an engine message to its function: "object.method", or nothing.</summary>
    internal static MessageBox Show(string title, string message, params (string Text, string Function)[] buttons)
    {
        SceneObject template = BuiltIn.Load<SceneObject>("native/message")
            ?? throw new FileNotFoundException($"The program is incomplete, so nobody sees this message: {title}: {message}");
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
        // What is longer can be scrolled.
        View!.SizeDifference = View.SizeDifference with { Y = Math.Min(Message.PreferredHeight, HighestText) };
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
            Log.Warning($"The button's function \"{function}\" names no object: write \"object.method\".");
    }
}
