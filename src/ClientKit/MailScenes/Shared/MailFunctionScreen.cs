using System.Globalization;
using System.Numerics;
using System.Text;
using Engine.Application;
using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>What the two test screens with function buttons share: calling notifyQueue every frame, the start form, the send form and the log box.</summary>
public abstract class MailFunctionScreen : StageBehaviour, IEventHandler
{
    /// <summary>The longest log text that is kept when a line is added.</summary>
    public const int mLimitWorldLen = 40960;

    private protected const string AlreadyStarted = "已经执行过(初始化邮件)操作", NotStarted = "请先执行(初始化邮件)操作";

    /// <summary>The labels of the function buttons, in button order. The other functions have none.</summary>
    public static readonly OrderedDictionary<EnumFunctionType, string> mFTToText = new()
    {
        [EnumFunctionType.EFT_StartMail] = "初始化邮件",
        [EnumFunctionType.EFT_FinishMail] = "结束邮件",
        [EnumFunctionType.EFT_SendMail] = "发送邮件",
        [EnumFunctionType.EFT_SendStatisticsMail] = "发送统计邮件",
    };

    /// <summary>The log box.</summary>
    public TextField mShowTextContent = null!;

    /// <summary>Holds the confirm and cancel buttons, and moves into whichever form is open.</summary>
    public SceneObject mBtnGroup = null!;
    public Button mConfirmBtn = null!, mCancleBtn = null!;
    public SceneObject mStartMainUI = null!, mSendMailUI = null!;
    public List<SceneObject> CellRecycleList = [];

    // Looked up by child name when their form first opens, unless the scene sets them.
    public TextField? mAppIdInput, mServerIdInput, mUserIdInput, mServerTypeInput;
    public Toggle? mContentToggle;
    public TextField? mSenderIdInput, mReciverIdInput, mTitleInput, mSubTitleInput, mContentInput, mTypeInput, mCountInput;
    public Label? mCountLabel;

    // The identity that the start form offers.
    public string appId, serverId = "1", userId;
    public int serverType;

    internal readonly StringBuilder mLogBuilder = new();
    internal bool bSendStatisticsMail;

    /// <summary>The second, since 1970 UTC, of the last accepted start confirm.</summary>
    internal long mLastClick;

    private protected MailFunctionScreen(string appId, string userId, int serverType)
    {
        this.appId = appId;
        this.userId = userId;
        this.serverType = serverType;
    }

    private protected static ORVKStageMailSDK Sdk => ORVKStageMailSDK.Instance;

    /// <summary>Clears the log, closes the forms and runs the function or opens its form.</summary>
    public abstract void OnHandleFunction(EnumFunctionType fType);

    public abstract void OnEvent(string type, object? data);

    /// <summary>Hides all forms.</summary>
    public virtual void onCloseSubUI()
    {
        mStartMainUI.Active = false;
        mSendMailUI.Active = false;
    }

    /// <summary>Appends a line to the log box and scrolls to it. Once the box is over the limit, the line replaces everything.</summary>
    public void ShowLogContent(string text)
    {
        mLogBuilder.Clear();
        if (mShowTextContent.Text.Length is > 0 and <= mLimitWorldLen)
            mLogBuilder.Append(mShowTextContent.Text).Append('\n');
        int lineStart = mLogBuilder.Length;
        // Scroll to the top first: anywhere else the box lays out whole paragraphs, which is too slow for a huge line.
        mShowTextContent.ScrollTo(0);
        mShowTextContent.Text = mLogBuilder.Append(text).ToString();
        if (text.Length <= mLimitWorldLen)
            mShowTextContent.ScrollTo(lineStart);
        mLogBuilder.Clear();
    }

    protected override void OnFrame() => Sdk.notifyQueue();

    protected override void OnDestroyed() => CustomEventManager.GetInstance().RemoveEventListener(this);

    /// <summary>Positions the button group, which has just become a child of the form.</summary>
    private protected abstract void PlaceButtons(SceneObject form, UiRectangle buttons);

    private protected void OpenForm(SceneObject form, Action confirm)
    {
        form.Active = true;
        mBtnGroup.Transform.SetParent(form.Transform, keepWorld: false);
        PlaceButtons(form, mBtnGroup.Get<UiRectangle>()!);
        mBtnGroup.Active = true;
        mConfirmBtn.Bind(() => Confirm(confirm));
    }

    private protected void ShowStartMailUI()
    {
        OpenForm(mStartMainUI, StartMail);
        mStartMainUI.FindInput(ref mAppIdInput, "appIdInfo/appIdInput", appId);
        mStartMainUI.FindInput(ref mServerIdInput, "serverIdInfo/serverIdInput", serverId);
        mStartMainUI.FindInput(ref mUserIdInput, "userIdInfo/userIdInput", userId);
        mStartMainUI.FindInput(ref mServerTypeInput, "serverTypeInfo/serverTypeInput", serverType.ToString(CultureInfo.InvariantCulture));
        mContentToggle ??= mStartMainUI.Child<Toggle>("contentToggle");
    }

    /// <summary>Called when the start form has started the SDK.</summary>
    private protected virtual void OnMailStarted() { }

    /// <param name="sample">The texts that the inputs get when they are looked up; null leaves them as they are.</param>
    private protected void ShowSendMailUI(bool bStatistics, SampleMail? sample)
    {
        bSendStatisticsMail = bStatistics;
        OpenForm(mSendMailUI, startSendMail);
        mSendMailUI.FindInput(ref mSenderIdInput, "senderInfo/senderInput", sample?.Sender, "请输入发送者userId(整数)");
        mSendMailUI.FindInput(ref mReciverIdInput, "receiverInfo/receiverInput", sample?.Receiver, "请输入接收者userId(整数)");
        mSendMailUI.FindInput(ref mTitleInput, "titleInfo/titleInput", sample?.Title, "请输入邮件标题");
        mSendMailUI.FindInput(ref mSubTitleInput, "subTitleInfo/subTitleInput", sample?.SubTitle, "请输入邮件副标题");
        mSendMailUI.FindInput(ref mContentInput, "contentInfo/contentInput", sample?.Content, "请输入邮件正文");
        mSendMailUI.FindInput(ref mTypeInput, "typeInfo/typeInput", sample?.Type, "请输入邮件类型(整数)");
        mSendMailUI.FindInput(ref mCountInput, "countInfo/countInput");
        mCountLabel ??= mSendMailUI.Child<Label>("countInfo/countLabel");
        mCountLabel?.Text = bStatistics ? "统计时间" : "发送数量";
        mCountInput.SetPlaceholder(bStatistics ? "请输入统计时间(秒数-整数)" : "请输入邮件数量(整数)");
    }

    /// <summary>Logs a result as JSON. Data of another type is an engine error, and is logged as "null".</summary>
    private protected void ShowResult<T>(string type, object? data) where T : class
    {
        if (data is not T)
            Log.Error(type + " data is NULL");
        ShowResult(type, data as T);
    }

    private protected void ShowResult(string type, object? data) => ShowLogContent($"{type}:\n{data.ToJson()}");

    private protected void ShowErrorLog(object? data)
    {
        if (data is string { Length: > 0 } text)
            ShowLogContent(text);
    }

    /// <exception cref="FormatException">The text is no decimal number.</exception>
    /// <exception cref="OverflowException">The number is out of range.</exception>
    private protected static T Number<T>(string text) where T : IBinaryInteger<T> => T.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);

    // Every handler parses before it calls the SDK, so a bad number sends nothing and leaves the form open.
    private void Confirm(Action handler)
    {
        try
        {
            handler();
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            ShowLogContent("Error parsing input: " + e.Message);
        }
    }

    private void StartMail()
    {
        long now = TimeHelper.ClientNowSeconds();
        if (now - mLastClick < 1)
            return;
        mLastClick = now;

        appId = mAppIdInput.TextOr(appId);
        serverId = mServerIdInput.TextOr(serverId);
        userId = mUserIdInput.TextOr(userId);
        if (mServerTypeInput.TextOr("") is { Length: > 0 } typed)
            serverType = Number<int>(typed);

        var gameConfig = new ORVKMailGameConfig { needContent = mContentToggle != null && mContentToggle.IsOn };
        Sdk.initMailSDK(
            appId, deviceId: "", Number<int>(serverId), serverType, roleId: Number<long>(userId), allianceId: "", allianceRank: 0, cityLevel: 0, lordLevel: 0,
            ORVKLanguage.ZH_CN, userExtra: null, gameConfig, new ORVKMailNotificationObserverClass(), domainType: 0);
        OnMailStarted();
        mStartMainUI.Active = false;
    }

    private void startSendMail()
    {
        const string userdata = "test data";
        long fromRoleId = Number<long>(mSenderIdInput.TextOr("604"));
        long[] toRoleIds = Array.ConvertAll(mReciverIdInput.Parts(), Number<long>);
        string title = mTitleInput.TextOr("sendMail title");
        string subTitle = mSubTitleInput.TextOr("sendMail sub title");
        string content = mContentInput.TextOr("sendMail content");
        int mailType = Number<int>(mTypeInput.TextOr("3000"));
        int count = Number<int>(mCountInput.TextOr("1"));

        if (bSendStatisticsMail)
        {
            Sdk.SendStatisticsMailV1(
                fromRoleId, toRoleIds, ["Statistics flag"], title, content, mailType, statisticsTime: count, userdata, lifetime: 0, version: "", subTitle);
        }
        else
        {
            Sdk.sendMailV1(fromRoleId, toRoleIds, ["mail flag"], title, content, mailType, count, userdata, lifetime: 0, version: "", subTitle);
        }

        bSendStatisticsMail = false;
        mSendMailUI.Active = false;
    }

    private protected sealed record SampleMail(string Sender, string Receiver, string Title, string SubTitle, string Content, string Type);
}
