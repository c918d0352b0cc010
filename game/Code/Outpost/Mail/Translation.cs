/*
 * Compares the text of a watched label with the last one seen in every late frame, and on a change
 * looks up the English for a second label. AddTo creates that second label as a child of the
 * watched one, and OnStarted relies on this to find both.
 */
using Engine.Text;

namespace Outpost;

/// <summary>Shows the English for what a test screen writes into a label in Chinese.</summary>
public sealed class Translation : StageBehaviour
{
    private static readonly Dictionary<string, string> english = new()
    {
        ["发送者userId"] = "Sender",
        ["接收者userId"] = "Receiver",
        ["邮件Id"] = "Mail id",
        ["标题"] = "Title",
        ["正文"] = "Content",
        ["类型"] = "Type",
        ["锁定状态"] = "Lock",
        ["创建时间"] = "Created",
        ["更新时间"] = "Updated",
        ["奖励状态"] = "Reward status",
        ["统计结束时间"] = "Poll ends",
        ["奖励信息"] = "Reward",
        ["发件箱邮件"] = "sent",
        ["非发件箱邮件"] = "received",
        ["已锁定"] = "locked",
        ["未锁定"] = "unlocked",
        ["已奖励"] = "claimed",
        ["未奖励"] = "not claimed",
        ["发送数量"] = "Copies",
        ["统计时间"] = "Seconds until the poll ends",
        ["你打疫苗了吗"] = "Have you been vaccinated?",
        ["打过疫苗的信息"] = "The answers so far",
    };

    /// <summary>
    /// Trim takes these characters off both ends, so "标题(2)" finds 标题. A space is not among them
    /// and would stop the trimming.
    /// </summary>
    private static readonly char[] aroundTerm = [.. "0123456789-()"];

    private Label source = null!, target = null!;
    private string? translated;

    /// <summary>The translation stands at the right end of the label.</summary>
    public static void AddTo(Label label, int size = MailParts.TinySize) =>
        label.Text("", size, Look.Text, TextAnchor.MiddleRight).SceneObject.Add<Translation>();

    protected override void OnStarted()
    {
        source = Transform.Parent!.SceneObject.Get<Label>()!;
        target = SceneObject.Get<Label>()!;
    }

    protected override void OnLateFrame()
    {
        if (source.Text == translated)
            return;
        // Remembered before the lookup, so a text without an entry is looked up once and leaves
        // the translation empty.
        translated = source.Text;
        target.Text = english.GetValueOrDefault(translated.Trim(aroundTerm), "");
    }
}
