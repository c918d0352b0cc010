using Engine.Scene;
using Engine.Ui;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>The view of a statistics mail: the reply form while the mail awaits a reply, otherwise the results.</summary>
public sealed class StatisticsShowUI : StageBehaviour
{
    public Button mFuncBtn = null!;
    public Label mTitleText = null!;
    public DropDown mChooseDropdown = null!;

    /// <summary>The scroll view of the result lines.</summary>
    public SceneObject mMessageShowSV = null!;

    /// <summary>The template of the result lines; carries a <see cref="TextField"/>.</summary>
    public SceneObject mMessageShowObject = null!;
    public SceneObject mMailStatisMessageCellBox = null!;

    internal readonly List<SceneObject> mailStatisMessageRecycleList = [];
    internal ORVKMailData? mCurShowMail;
    internal bool mWantReply;

    /// <summary>Opens the view for a mail.</summary>
    /// <param name="theMessage">The results; null shows no lines.</param>
    public void SetMailStatisticsMessage(ORVKMailData mail, ORVKStatisticsMessage? theMessage)
    {
        MailDataCache cache = MailDataCache.GetInstance();
        staticTemplate template = cache.mTemplete[0];
        SceneObject.Active = true;
        mCurShowMail = mail;
        mWantReply = cache.bNeedReplyStatistic(mail);
        mTitleText.Text = mWantReply ? template.mTitle1 : template.mTitle2;
        mChooseDropdown.SceneObject.Active = mWantReply;
        mMessageShowSV.Active = !mWantReply;
        if (mWantReply)
            SetOptions(template.mChooses);
        else
            ShowResults(theMessage);
        mFuncBtn.Bind(onFuncBtnClick);
    }

    /// <summary>Closes the view without replying.</summary>
    public void ResetMe()
    {
        DetachLines();
        SetOptions([]);
        SceneObject.Active = false;
        mCurShowMail = null;
        mWantReply = false;
    }

    // When the first opening is also the first activation, this hook comes after it and must not close the view again.
    protected override void OnStarted()
    {
        if (mCurShowMail == null)
            ResetMe();
    }

    // Detached lines are not below this object and would outlive it.
    protected override void OnDestroyed() => mailStatisMessageRecycleList.ForEach(line => Destroy(line));

    private void onFuncBtnClick()
    {
        if (mWantReply && mCurShowMail is { statisticData: { } statistics } mail)
            MailControllerMini.getInstance().StatisticsMailReply(mail.mailId, mChooseDropdown.Options[mChooseDropdown.Index], statistics.statisticId);
        ResetMe();
    }

    private void SetOptions(List<string> options)
    {
        mChooseDropdown.Options = [.. options];
        mChooseDropdown.Refresh();
    }

    private void ShowResults(ORVKStatisticsMessage? message)
    {
        DetachLines();
        if (message?.statisticData == null)
            return;
        int index = 0;
        foreach ((string key, string value) in message.statisticData)
        {
            SceneObject line = mailStatisMessageRecycleList.Reuse(index++, mMessageShowObject, mMailStatisMessageCellBox);
            line.Active = true;
            line.GetBelow<TextField>(inactive: true)!.Text = $"{key}:{value}";
        }
    }

    private void DetachLines()
    {
        foreach (SceneObject line in mailStatisMessageRecycleList)
        {
            line.Active = false;
            line.Transform.SetParent(null, keepWorld: false);
        }
    }
}
