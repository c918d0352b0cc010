/*
 * Builds the inactive templates that the mail lists clone, and the two closed sheets that cover a
 * list. Each method creates its objects and assigns them to the fields of a cell, page, list or
 * statistics class, which fills them in later. AddDetail makes the detail sheet, the template of
 * its property rows and, through Statistics, the poll sheet. The sheets share their look through
 * Sheet and their space above the foot buttons through AboveButtons. Templates and sheets are
 * created hidden, and nothing here shows them again.
 */
using Engine.Text;
using Package.Runtime.DebugDemo;

namespace Outpost;

/// <summary>The cell templates and the views that lie on top of a mail list.</summary>
internal static class MailViews
{
    /// <summary>
    /// The two numbers also set the scroll distances: ScrollKeeper adds them up to a pitch of 86,
    /// while RecyclingList casts the gap to an int. The gap must stay a whole number, or the two
    /// would disagree about where a line begins.
    /// </summary>
    public const float CellHeight = 80, CellGap = 6;

    /// <summary>An inactive mail button to clone.</summary>
    public static T Cell<T>(Component parent) where T : MailCellView
    {
        Stack row = parent.Row(Look.Gap * 0.7f).Named("Mail").Sized(0, CellHeight).Hidden();
        row.Padding = 6;
        var box = row.SceneObject.Add<Box>();
        box.Color = Look.CardEdge with { A = 0.45f };
        box.Round = Look.LowRound;

        // The fields of the cell are still null at this point and are filled in below. The row is
        // already hidden by then.
        var cell = row.SceneObject.Add<T>();
        cell.mFuncBtn = row.SceneObject.Add<Button>();
        row.Fill<UiRectangle>("Indent");
        cell.mSelectState = row.Checkbox();
        Stack texts = row.Column(spacing: 0).Growing();
        Stack upper = texts.Row(MailParts.Gap).Growing(1.2f), lower = texts.Row(MailParts.Gap).Growing();
        // The id and the time take the width that the fixed columns leave over, 190 for the three
        // upper labels and 130 for the lower one.
        cell.mMailIdText = Line(upper, Look.SmallSize, Look.Text).Growing();
        cell.mMailIdText.Style = TextStyle.Bold;
        cell.mTopOrderLabel = Line(upper, Look.SmallSize, Look.Gold).Sized(70, 0);
        cell.mLockLabel = Line(upper, Look.SmallSize, Look.QuietText).Sized(60, 0);
        cell.mReadLabel = Line(upper, Look.SmallSize, Look.Text).Sized(60, 0);
        cell.mTimeLabel = Line(lower, MailParts.TinySize, Look.QuietText).Growing();
        cell.mTypeText = Line(lower, MailParts.TinySize, Look.QuietText).Sized(130, 0);
        return cell;
    }

    /// <summary>An inactive page button to clone.</summary>
    public static MailTypeBtnShow PageButton(Component parent)
    {
        Box box = parent.Fill<Box>("Page").Hidden();
        box.Color = Look.Well;
        box.Round = Look.LowRound;
        // Created before the caption, so that the coloured mark lies behind the text and not over
        // it.
        var mark = box.Fill<Box>("Chosen");
        // The product is taken by component: it keeps 70 % of the red and green and 80 % of the
        // blue, which darkens the violet.
        mark.Color = Look.Violet * new Color(0.7f, 0.7f, 0.8f);
        mark.Round = Look.LowRound;

        var page = box.SceneObject.Add<MailTypeBtnShow>();
        page.mSelectPanel = mark.SceneObject;
        page.mBtnText = box.Text("", Look.SmallSize, anchor: TextAnchor.MiddleCenter);
        page.mFuncBtn = box.SceneObject.Add<Button>();
        return page;
    }

    /// <summary>Adds the detail view and the statistics view, both closed.</summary>
    public static void AddDetail(Component parent, MailListScreen list)
    {
        Box view = Sheet(parent, "Detail");
        list.mShowMailDetailUI = view.SceneObject;
        list.mMailPropertyCellBox = AboveButtons(view).Scroll(spacing: 4).SceneObject;
        // The three foot buttons meet at 0.33 and 0.68 of the width. Moving one of these borders
        // means changing both neighbours, or the buttons overlap.
        view.SmallButton("Close", Look.QuietText).Named("closeBtn").AtBottom(0.68f, 0.97f, Look.Gap, MailParts.ButtonHeight);
        list.mCheckTJBtn = view.SmallButton("Open the poll", Look.Violet).Named("TJBtn").AtBottom(0.33f, 0.68f, Look.Gap, MailParts.ButtonHeight);
        view.TranslatedButton("Lock / unlock", Look.Gold).Named("lockBtn").Watched().AtBottom(0.03f, 0.33f, Look.Gap, MailParts.ButtonHeight);

        // The template hangs from the sheet and not from the scrolled box, so the box starts out
        // empty.
        Stack row = view.Row().Named("Property").Sized(0, MailParts.InputHeight).Hidden();
        var property = row.SceneObject.Add<MailPropertyShow>();
        property.mPropertyLabel = row.Text("", MailParts.TinySize, Look.QuietText).Sized(230, 0);
        property.mPropertyInput = row.SmallInput("Value").Growing();
        // Name and value each get a translation of their own: the label 锁定状态 shows "Lock" beside
        // it, and the value 已锁定 shows "locked".
        Translation.AddTo(property.mPropertyLabel);
        Translation.AddTo(property.mPropertyInput.TextLabel!);
        list.mMailPropertyShowObject = row.SceneObject;
        // Added after the detail sheet under the same parent, so the poll lies on top when both
        // are open.
        list.mStatisticsShow = Statistics(parent);
    }

    private static StatisticsShowUI Statistics(Component parent)
    {
        Box view = Sheet(parent, "Statistics");
        var statistics = view.SceneObject.Add<StatisticsShowUI>();
        Stack column = AboveButtons(view);
        column.Note("The poll of this mail");
        statistics.mTitleText = column.Text("", Look.HeadSize, Look.Gold);
        Translation.AddTo(statistics.mTitleText, Look.TextSize);
        column.Note("打过了 yes      不想打 I don't want to      上个月打过了 yes, last month");
        statistics.mChooseDropdown = column.DropDown();
        Stack lines = column.Scroll(MailParts.Gap);
        statistics.mMailStatisMessageCellBox = lines.SceneObject;
        // Scroll returns the stack of lines, and this field takes its direct parent. Another level
        // between the two would hand over the wrong object.
        statistics.mMessageShowSV = lines.Transform.Parent!.SceneObject;
        statistics.mMessageShowObject = view.SmallInput("Line").Hidden().SceneObject;
        statistics.mFuncBtn = view.SmallButton("Confirm", Look.Green).AtBottom(0.03f, 0.5f, Look.Gap, MailParts.ButtonHeight);
        // Cancel is wired here to ResetMe, whereas Confirm is only handed over through mFuncBtn.
        view.SmallButton("Cancel", Look.QuietText).AtBottom(0.5f, 0.97f, Look.Gap, MailParts.ButtonHeight).Clicked.Add(statistics.ResetMe);
        return statistics;
    }

    // Mail ids are outside input: no markup, and no second line.
    private static Label Line(Stack row, int size, Color color)
    {
        Label label = row.Text("", size, color).Sized(0, size * 1.5f);
        label.Markup = false;
        return label;
    }

    private static Box Sheet(Component parent, string name)
    {
        Box sheet = parent.Fill<Box>(name).Hidden();
        // Fully opaque, because the list underneath would otherwise show through.
        sheet.Color = Look.Card with { A = 1 };
        sheet.Foot = Look.LowCard with { A = 1 };
        sheet.Edge = Look.CardEdge;
        sheet.EdgeWidth = 2;
        return sheet;
    }

    private static Stack AboveButtons(Box sheet)
    {
        Stack column = sheet.Column();
        // The lower edge leaves room for one button row: its height, the gap below it and half a
        // gap above it.
        column.Rectangle().EdgeMin = new(Look.Inset, 1.5f * Look.Gap + MailParts.ButtonHeight);
        column.Rectangle().EdgeMax = new(-Look.Inset, -Look.Gap);
        return column;
    }
}
