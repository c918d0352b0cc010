/*
 * Fills a row of tabs with one page each for pictures, texts, movement and effects. AddPage builds
 * each page hidden and links it to a tab of the shared ExTabGroup, which then switches between
 * them.
 */
using Engine.Text;

namespace Outpost;

/// <summary>The client's UI components, on four tabs.</summary>
public sealed class WidgetPanel : Panel
{
    public override void Build(Stack body)
    {
        Stack tabs = body.Row(Look.Gap / 2).Sized(0, Look.ButtonHeight);
        var group = tabs.SceneObject.Add<ExTabGroup>();
        AddPage<PicturePage>("Pictures");
        AddPage<TextPage>("Texts");
        AddPage<MotionPage>("Movement");
        AddPage<StagePage>("Effects");
        // Follows the last AddPage, because the pages start hidden and one must be opened. Index 0
        // is the first page added, Pictures.
        group.SetTabClick(0);

        void AddPage<T>(string title) where T : Panel
        {
            // Each page scrolls by itself, so that the tabs stay in view.
            Stack page = body.Page();
            // The page is the content of a scroll view, so the parent is what the tab has to show
            // and hide.
            SceneObject scrollView = page.Transform.Parent!.SceneObject;
            scrollView.Active = false;
            page.SceneObject.Add<T>().Build(page);
            var box = tabs.Fill<Box>(title);
            (box.Color, box.Round) = (Look.Card, Look.LowRound);
            box.Text(title, anchor: TextAnchor.MiddleCenter);
            var tab = box.SceneObject.Add<ExTab>().Growing();
            tab.color_widget = box;
            tab.select_color = Look.Violet;
            tab.un_select_color = Look.Card;
            tab.content_obj = scrollView;
            // The tab joins the group last, when its colours and content are set.
            tab.group = group;
        }
    }
}
