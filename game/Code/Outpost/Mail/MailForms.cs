using Engine.Text;
using Package.Runtime.DebugDemo;

namespace Outpost;

/// <summary>
/// The forms of the mail test screens, with the child names that the screens look up. A form is laid out by anchors, not by a stack,
/// because the screens move their confirm and cancel buttons into it and position them.
/// </summary>
internal static class MailForms
{
    /// <summary>The distance from a form's bottom edge to its buttons.</summary>
    public const float ButtonsBottom = 30;

    private const float CaptionHeight = 32, RowHeight = CaptionHeight + MailParts.InputHeight + 2;

    /// <summary>Adds what both screens have: the start form, the send form and the button group.</summary>
    /// <param name="groupBottom">The distance from a form's bottom edge at which the screen puts the button group.</param>
    public static void AddCommon(Stack parent, MailFunctionScreen screen, float groupBottom)
    {
        Box start = Form(parent, "Start form", rows: 3, ("appId", "Application id"), ("serverId", "Server id"), ("userId", "Role id"),
            ("serverType", "Server type"));
        UiRectangle toggle = start.Checkbox().Named("contentToggle").AtTop(0.02f, 0.02f, Top(2) + Look.Gap, 0).Rectangle();
        toggle.Pivot = Vector2.UnitY;
        toggle.SizeDifference = new(44);
        start.Note("Fetch the contents with the mails").AtTop(0.02f, 1, Top(2) + Look.Gap, 44).Rectangle().AnchoredPosition += new Vector2(54, 0);
        screen.mStartMainUI = start.SceneObject;

        Box send = Form(parent, "Send form", rows: 4, ("sender", "Sender"), ("receiver", "Receivers, separated by commas"), ("title", "Title"),
            ("subTitle", "Subtitle"), ("content", "Content"), ("type", "Mail type"), ("count", ""));
        Translation.AddTo(send.Transform.Find("countInfo/countLabel")!.SceneObject.Get<Label>()!);
        screen.mSendMailUI = send.SceneObject;

        UiRectangle group = start.Fill<UiRectangle>("Buttons").AtBottom(0.12f, 0.88f, groupBottom, MailParts.ButtonHeight);
        Stack buttons = group.Row().AtBottom(0, 1, ButtonsBottom - groupBottom, MailParts.ButtonHeight);
        screen.mBtnGroup = group.SceneObject;
        screen.mConfirmBtn = buttons.SmallButton("Confirm", Look.Green);
        screen.mCancleBtn = buttons.SmallButton("Cancel", Look.QuietText);
    }

    public static SceneObject Query(Stack parent) =>
        Form(parent, "Query form", rows: 1, ("mailType", "Mail type"), ("mailCount", "Number of mails")).SceneObject;

    public static SceneObject Operate(Stack parent)
    {
        Box form = Form(parent, "Operate form", rows: 1.4f);
        form.Note("Mail ids, or mail types for Unclaimed, separated by commas").AtTop(0.01f, 0.99f, Top(0), CaptionHeight);
        form.Note().Named("tipText").AtTop(0.01f, 0.99f, Top(0) + CaptionHeight, CaptionHeight);
        form.SmallInput("MailIdInput").AtTop(0.01f, 0.99f, Top(0) + 2 * CaptionHeight + 4, MailParts.InputHeight);
        return form.SceneObject;
    }

    private static float Top(float row) => MailParts.Gap + row * RowHeight;

    private static Box Form(Stack parent, string name, float rows, params (string Name, string Caption)[] inputs)
    {
        Box form = parent.Fill<Box>(name).Sized(0, Top(rows) + MailParts.Gap + MailParts.ButtonHeight + ButtonsBottom).Hidden();
        form.Color = Look.Card;
        form.Edge = Look.CardEdge;
        form.EdgeWidth = 2;
        form.Round = Look.LowRound;
        for (int i = 0; i < inputs.Length; i++)
        {
            float left = 0.01f + i % 2 * 0.49f;
            Stack group = form.Column(spacing: 0).Named(inputs[i].Name + "Info").AtTop(left, left + 0.49f, Top(i / 2), RowHeight);
            group.Note(inputs[i].Caption).Sized(0, CaptionHeight).Named(inputs[i].Name + "Label").Vertical = TextOverflow.Overflow;
            group.SmallInput(inputs[i].Name + "Input");
        }

        return form;
    }
}
