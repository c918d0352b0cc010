using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace Plugins.ORVKChatSDKV2;

/// <summary>A debug panel for trying out the chat SDK. Its buttons are placeholders and do nothing.</summary>
public class ORVKChatSDKDemo : StageBehaviour, IDebugPanel
{
    private static readonly string[] labels =
        ["初始化", "打开国家聊天", "打开联盟会话", "打开私聊会话", "获取最新消息", "获取历史消息", "发送分享消息", "聊天是否已打开", "分享消息到聊天"];

    private DebugStyle? style;

    public string appId = "100001";
    public string userId = "10000001";
    public string userName = "Player1";
    public string headPic = "head_1";
    public string extraUserInfo = """{"messageBubbleId":"1","headBoxImageId":"1","modGMFlag":0,"monthCardEnable":false}""";
    public string extraSeasonInfo =
        """{"seasonChatId":"season_1","seasonId":1,"channelList":{"1":{"channelId":"battle_1","battleType":1},"2":{"channelId":"battle_2","battleType":2}}}""";

    public void DrawDebug()
    {
        DebugStyle button = DebugUi.ButtonStyle;
        style ??= new DebugStyle
        {
            FontSize = 23,
            Color = button.Color,
            Anchor = button.Anchor,
            Background = button.Background,
            PressedBackground = button.PressedBackground,
        };
        DebugUi.Begin(new(0, 0, Screen.Width, Screen.Height));
        foreach (string label in labels)
            DebugUi.Button(label, style);
        DebugUi.End();
    }
}
