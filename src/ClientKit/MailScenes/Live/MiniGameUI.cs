/*
 * Runs the live client's test controls: function buttons, the send form, and paging through the
 * mailbox. OnHandleFunction lets a function through only when the SDK and the controller are both
 * started, except for the start itself. Once the SDK reports that it is ready, OnEvent asks for
 * the first page; RememberPage then records each page result, and the up and down buttons query
 * onward from the first or last recorded mail. This class keeps only ids and times for paging,
 * while MailListMini draws the same results. The two input fields change which types and how many
 * mails the next query asks for.
 */
using System.Globalization;
using Engine.Scene;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime.DebugDemo;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.MiniRunTime;

/// <summary>The test screen of the live mail client: starts it, sends mails and pages through the mailbox.</summary>
public sealed class MiniGameUI() : MailFunctionScreen(appId: "10000000", userId: "10000000401", serverType: 1)
{
    /// <summary>The two anchored heights between which the expand button moves the log box.</summary>
    public const float LogExpandedY = 870, LogCollapsedY = 155;

    /// <summary>
    /// The paging direction, sent with a query and read back from its result, where it decides at
    /// which end the mails are added.
    /// </summary>
    private const int Older = 0, Newer = 1;

    private static readonly SampleMail sample = new("10000000401", "10000000402", "小游戏邮件标题111", "小游戏邮件副标题222", "小游戏邮件正文333", "1000");

    public SceneObject mainGameUI = null!;
    public SceneObject funcionBtnBox = null!;

    /// <summary>The template of the function buttons; unused when <see cref="MailFunctionScreen.CellRecycleList"/> holds all of them.</summary>
    public SceneObject functionBtnObj = null!;
    public Button getMailUp = null!, getMailDown = null!;
    public TextField getMailNumInput = null!, getMailTypeListInput = null!;

    // The paging buttons continue from the first or last of these mails. Only page results change them, pushes and deletes do not.
    internal readonly Dictionary<string, ORVKMailData> _mailTimes = [];
    /// <summary>
    /// Holds the ids in display order, and each needs an entry in _mailTimes, where the paging
    /// buttons look up the time.
    /// </summary>
    internal readonly List<string> _orderedKeys = [];
    internal int[] _typeList = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 1000];
    internal int _getMailNum = 10;
    internal Button? expandBtn;

    public override void OnHandleFunction(EnumFunctionType fType)
    {
        mShowTextContent.Text = "";
        // Closes any open form first, so that at most the form of the chosen function is showing
        // afterwards.
        onCloseSubUI();
        bool isStarted = Sdk.IsInited();
        if (fType == EnumFunctionType.EFT_StartMail)
        {
            if (isStarted)
                ShowLogContent(AlreadyStarted);
            else
                ShowStartMailUI();
        }
        else if (!isStarted || !MailControllerMini.getInstance().isInited)
        {
            ShowLogContent(NotStarted);
        }
        else if (fType is EnumFunctionType.EFT_SendMail or EnumFunctionType.EFT_SendStatisticsMail)
        {
            ShowSendMailUI(fType == EnumFunctionType.EFT_SendStatisticsMail, sample);
            if (!bSendStatisticsMail)
                mCountInput?.Text = "1";
        }
    }

    public override void OnEvent(string type, object? data)
    {
        switch (type)
        {
            case CustomEventType.OnNotifyErrorLog:
                ShowErrorLog(data);
                break;
            case CustomEventType.OnTifySDKInitFinish:
                // No mail is known yet, so this query passes -1 where later ones pass the creation
                // time of a known mail.
                QueryPage(fromTime: -1, Older);
                break;
            case CustomEventType.OnQueryMailListResult when data is SerializableConfig.ORVKQueryMailListInfo page:
                RememberPage(page);
                break;
            case CustomEventType.OnNotifyGameMailStatisticsMessage:
                ShowResult<ORVKStatisticsMessage>(type, data);
                break;
        }
    }

    protected override void OnStarted()
    {
        mainGameUI.Active = true;
        onCloseSubUI();

        // The button is optional: without a child of this name the field stays null and the log
        // box keeps its height.
        expandBtn = mShowTextContent.SceneObject.Child<Button>("expandBtn");
        expandBtn?.Bind(OnExpandBtnClick);
        mCancleBtn.Bind(onCloseSubUI);
        getMailUp.Bind(getMailUpOnClick);
        getMailDown.Bind(getMailDownOnClick);

        getMailTypeListInput.EditingEnded.Add(_parseInput);
        getMailTypeListInput.Text = string.Join(",", _typeList);
        getMailNumInput.EditingEnded.Add(_getMailNumParseInput);
        getMailNumInput.Text = _getMailNum.ToString(CultureInfo.InvariantCulture);

        // Makes one button for each entry of mFTToText, in its order. SetEfType adds a click
        // handler, so this loop must run once per button.
        foreach ((int index, EnumFunctionType function) in mFTToText.Keys.Index())
            CellRecycleList.Reuse(index, functionBtnObj, funcionBtnBox).Get<FunctionBtnShowMini>()!.SetEfType(function, this);

        this.ListenTo(
            CustomEventType.OnNotifyErrorLog, CustomEventType.OnTifySDKInitFinish, CustomEventType.OnNotifyGameMarkAsRead,
            CustomEventType.OnNotifyLockedMailList, CustomEventType.OnNotifyGameMailStatisticsMessage, CustomEventType.OnQueryMailListResult);
    }

    private protected override void PlaceButtons(SceneObject form, UiRectangle buttons) =>
        buttons.AnchoredPosition = new(form.Get<UiRectangle>()!.AnchoredPosition.X, -33);

    internal void _parseInput(string text)
    {
        try
        {
            // The field is assigned only after every piece has been converted, so one bad piece
            // leaves the previous types in force. Spaces are trimmed: "1, 2" gives 1 and 2.
            _typeList = Array.ConvertAll(text.Split(',', StringSplitOptions.TrimEntries), Number<int>);
            ShowLogContent("Parsed numbers: " + string.Join(", ", _typeList));
        }
        catch (FormatException)
        {
            ShowLogContent("Invalid input format. Please enter numbers separated by commas.");
        }
        catch (OverflowException e)
        {
            ShowLogContent("Error parsing input: " + e.Message);
        }
    }

    internal void _getMailNumParseInput(string text)
    {
        // Text that is not an int leaves the previous count in force, without a message.
        if (int.TryParse(text, CultureInfo.InvariantCulture, out int count))
            _getMailNum = count;
    }

    private void OnExpandBtnClick()
    {
        UiRectangle log = mShowTextContent.SceneObject.Get<UiRectangle>()!;
        // The exact comparison works because the height is set from these same constants. Any
        // other height, such as a different one set in the scene, counts as collapsed, so the
        // first click expands.
        log.AnchoredPosition = log.AnchoredPosition with { Y = log.AnchoredPosition.Y == LogExpandedY ? LogCollapsedY : LogExpandedY };
    }

    private void getMailUpOnClick()
    {
        // Does nothing while no page has arrived, as there is no time to continue from.
        if (_orderedKeys is [var first, ..])
            QueryPage(_mailTimes[first].createTime, Newer);
    }

    private void getMailDownOnClick()
    {
        if (_orderedKeys is [.., var last])
            QueryPage(_mailTimes[last].createTime, Older);
    }

    /// <summary>
    /// Pages come without mail content; a cell fetches it when its mail is first clicked.
    /// </summary>
    private void QueryPage(long fromTime, int order) =>
        Sdk.QueryMailList(_typeList, needMailContent: false, fromTime, order, _getMailNum, mark: "", filterLockMail: false);

    private void RememberPage(SerializableConfig.ORVKQueryMailListInfo page)
    {
        foreach (ORVKMailData mail in page.mailList.Present())
        {
            // With the keys [a, b], a Newer page [c, d] gives [d, c, a, b], and the up button
            // continues from d. An Older page gives [a, b, c, d], and the down button continues
            // from d.
            _orderedKeys.Insert(page.order == Newer ? 0 : _orderedKeys.Count, mail.mailId);
            _mailTimes[mail.mailId] = mail;
        }
    }
}
