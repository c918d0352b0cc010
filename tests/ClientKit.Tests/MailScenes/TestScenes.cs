using CustomScrollR;
using Engine.Scene;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime;
using Package.Runtime.MiniRunTime.DebugDemo;

namespace ClientKit.Tests.MailScenes;

/// <summary>Minimal scenes for the two test screens and their lists. Both lists show about four mails.</summary>
internal static class TestScenes
{
    public static (MiniGameUI Screen, MailListMini List) Live()
    {
        var root = new SceneObject("Live") { Active = false };
        MiniGameUI screen = Functions<MiniGameUI>(root);
        screen.mainGameUI = root.Hidden("Main");
        screen.funcionBtnBox = root.At("Functions");
        screen.functionBtnObj = root.Hidden("Function");
        var function = screen.functionBtnObj.Add<FunctionBtnShowMini>();
        function.mFuncBtn = screen.functionBtnObj.Add<Button>();
        function.mBtnText = screen.functionBtnObj.Add<Label>();
        screen.getMailUp = root.At("Up").Add<Button>();
        screen.getMailDown = root.At("Down").Add<Button>();
        screen.getMailNumInput = root.Input("Count");
        screen.getMailTypeListInput = root.Input("Types");
        root.At("Log/expandBtn").Add<Button>();

        MailListMini list = List<MailListMini>(root, root);
        list.mMailBtnCellBox = root.At("Cells");
        list.MailInfoShow = Cell<MailInfoBtnShowMini>(root);
        list.lockMail = root.At("Lock").Add<Button>();
        list.unlockMail = root.At("Unlock").Add<Button>();
        list.updateLockMailList = root.At("Locked").Add<Button>();
        list.uploadTest = root.At("Upload").Add<Button>();
        root.Active = true;
        return (screen, list);
    }

    public static (SimpleUIShow Screen, mailShowUI List) Older()
    {
        var root = new SceneObject("Older") { Active = false };
        SimpleUIShow screen = Functions<SimpleUIShow>(root);
        screen.mGetMailListUI = Form(root, "Query", "mailType", "mailCount");
        screen.mOperatingMailUI = Form(root, "Operate");
        root.Input("Operate/MailIdInput");
        root.At("Operate/tipText").Add<Label>();
        screen.mMailShowUI = root.Hidden("List");

        mailShowUI list = List<mailShowUI>(root, screen.mMailShowUI);
        list.mAllcountText = root.At("All").Add<Label>();
        var page = root.Hidden("Page").Add<MailTypeBtnShow>();
        page.mFuncBtn = page.SceneObject.Add<Button>();
        page.mBtnText = page.SceneObject.Add<Label>();
        page.mSelectPanel = root.At("Page/Chosen");
        var pages = TestControls.RecyclingList<MailTypeBtnGridLayout>(list.SceneObject, page.SceneObject, new(100, 1450));
        pages.inititemCall.Add(pages.InitItem);
        list.mMailTypeCellBox = pages.SceneObject;
        var cells = TestControls.RecyclingList<MailInfoBtnGridLayout>(list.SceneObject, Cell<MailInfoBtnShow>(root), new(100, 350));
        cells.inititemCall.Add(cells.InitItem);
        list.mMailBtnCellBox = cells.SceneObject;
        root.Active = true;
        return (screen, list);
    }

    /// <summary>The visible rows of the detail view as "label=value".</summary>
    public static string[] DetailRows(this MailListScreen list) =>
        [.. list.mMailPropertyCellBox.GetAllBelow<MailPropertyShow>().Select(row => $"{row.mPropertyLabel.Text}={row.mPropertyInput.Text}")];

    private static T Functions<T>(SceneObject root) where T : MailFunctionScreen
    {
        T screen = root.Add<T>();
        screen.mShowTextContent = root.Input("Log");
        screen.mBtnGroup = root.Hidden("Buttons");
        screen.mConfirmBtn = root.At("Buttons/Confirm").Add<Button>();
        screen.mCancleBtn = root.At("Buttons/Cancel").Add<Button>();
        screen.mStartMainUI = Form(root, "Start", "appId", "serverId", "userId", "serverType");
        root.At("Start/contentToggle").Add<Toggle>();
        screen.mSendMailUI = Form(root, "Send", "sender", "receiver", "title", "subTitle", "content", "type", "count");
        root.At("Send/countInfo/countLabel").Add<Label>();
        return screen;
    }

    private static SceneObject Form(SceneObject root, string name, params string[] inputs)
    {
        foreach (string input in inputs)
            root.Input($"{name}/{input}Info/{input}Input");
        return root.Hidden(name);
    }

    private static T List<T>(SceneObject root, SceneObject owner) where T : MailListScreen
    {
        T list = owner.Add<T>();
        list.mUnreadCountText = root.At("Unread").Add<Label>();
        list.mSelectAllBtn = root.At("SelectAll").Add<Button>();
        list.mReadBtn = root.At("Read").Add<Button>();
        list.mDeleteBtn = root.At("Delete").Add<Button>();
        list.mShowMailDetailUI = root.Hidden("Detail");
        list.mMailPropertyCellBox = root.At("Detail/Rows");
        foreach (string button in (string[])["closeBtn", "TJBtn", "lockBtn"])
            root.At("Detail/" + button).Add<Button>();
        root.At("Detail/lockBtn/Text").Add<Label>();
        list.mMailPropertyShowObject = root.Hidden("Row");
        var row = list.mMailPropertyShowObject.Add<MailPropertyShow>();
        row.mPropertyLabel = root.At("Row/Label").Add<Label>();
        row.mPropertyInput = root.Input("Row/Value");

        StatisticsShowUI statistics = list.mStatisticsShow = root.Hidden("Statistics").Add<StatisticsShowUI>();
        statistics.mFuncBtn = root.At("Statistics/Confirm").Add<Button>();
        statistics.mTitleText = root.At("Statistics/Title").Add<Label>();
        statistics.mChooseDropdown = root.At("Statistics/Choice").Add<DropDown>();
        statistics.mMessageShowSV = root.At("Statistics/Results");
        statistics.mMailStatisMessageCellBox = root.At("Statistics/Results/Lines");
        statistics.mMessageShowObject = root.Input("Templates/Line").SceneObject;
        return list;
    }

    private static SceneObject Cell<T>(SceneObject root) where T : MailCellView
    {
        SceneObject template = root.Hidden("Cell");
        T cell = template.Add<T>();
        cell.mFuncBtn = template.Add<Button>();
        cell.mSelectState = template.At("Toggle").Add<Toggle>();
        cell.mReadLabel = template.At("Read").Add<Label>();
        cell.mLockLabel = template.At("Lock").Add<Label>();
        cell.mTimeLabel = template.At("Time").Add<Label>();
        cell.mTypeText = template.At("Type").Add<Label>();
        cell.mMailIdText = template.At("Id").Add<Label>();
        cell.mTopOrderLabel = template.At("Top").Add<Label>();
        return template;
    }
}
