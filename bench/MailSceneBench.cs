/*
 * Measures whether the cost of scrolling grows with the length of a list. Fill builds four lists
 * once in a single headless scene, two of 100 and two of 10,000 records. The layout pair invokes
 * the scroll view's Changed directly, with an item callback that does nothing, so the filling of
 * items stays out of the figure. The frame pair moves the content and steps the host, and since
 * the host holds all four lists, both frame figures include the lists that stand still. Each list
 * remembers its line and direction, so a call goes on where the last one stopped.
 */
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using CustomScrollR;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Plugins.ORVKStageMailSDK;

namespace Bench;

/// <summary>Scrolling 100 records against 10,000: one change of the bare layout, and a whole frame of the mail list. Every step recycles one line.</summary>
[MemoryDiagnoser]
[GroupBenchmarksBy(BenchmarkLogicalGroupRule.ByCategory)]
public class MailSceneBench
{
    private const int ItemHeight = 80, VisibleItems = 9;

    private HeadlessHost host = null!;
    private ScrollingList shortLayout = null!, longLayout = null!, shortMailList = null!, longMailList = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        shortLayout = new(100, showsMails: false);
        longLayout = new(10_000, showsMails: false);
        shortMailList = new(100, showsMails: true);
        longMailList = new(10_000, showsMails: true);
        host.Step(frames: 2);
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark(Baseline = true), BenchmarkCategory("Layout")]
    public void ChangeWith100Records() => shortLayout.Move().Changed.Invoke(default);

    [Benchmark, BenchmarkCategory("Layout")]
    public void ChangeWith10000Records() => longLayout.Move().Changed.Invoke(default);

    [Benchmark(Baseline = true), BenchmarkCategory("Frame")]
    public void FrameWith100Mails()
    {
        shortMailList.Move();
        host.Step();
    }

    [Benchmark, BenchmarkCategory("Frame")]
    public void FrameWith10000Mails()
    {
        longMailList.Move();
        host.Step();
    }

    private sealed class ScrollingList
    {
        private readonly MailInfoBtnGridLayout layout;
        private readonly int count;
        private int line, direction = 1;

        public ScrollingList(int count, bool showsMails)
        {
            this.count = count;
            // Stays inactive until the layout has its template, scroll view, content and item
            // callback, so that nothing below it is active half wired.
            var canvas = new SceneObject("Canvas") { Active = false };
            canvas.Add<Canvas>();
            var view = new SceneObject("View", canvas.Transform).Add<UiRectangle>();
            view.Pivot = Vector2.UnitY;
            view.SizeDifference = new(600, VisibleItems * ItemHeight - 40);
            var content = new SceneObject("Content", view.Transform).Add<UiRectangle>();
            layout = content.SceneObject.Add<MailInfoBtnGridLayout>();
            layout.mScrollVerticalStyle = true;
            layout.ItemTemplate = Template();
            layout._scroll = view.SceneObject.Add<ScrollView>();
            layout._scroll.Content = content;
            // The callback runs for the items that the layout sets up. The empty one leaves only
            // the layout's own work to measure.
            layout.inititemCall.Add(showsMails ? layout.InitItem : static (_, _) => { });
            canvas.Active = true;

            // Each list has a page of its own, keyed by its length.
            List<ORVKMailData> mails = [.. Enumerable.Range(0, count).Select(i => new ORVKMailData { mailId = $"{count}-{i:D5}", createTime = i * 1000L })];
            MailDataCache.GetInstance().onQueryMailsCallBack(new() { [count] = mails });
            // The button data refers to its mails by id, and mExtraType and the last argument
            // repeat the key under which the page was cached above.
            layout.RefreshItemDataList([.. mails.Select((mail, i) => new MailInfoBtnData(i) { mMailId = mail.mailId, mExtraType = count })], count);
        }

        /// <summary>Moves the content by one line, to the end of the list and back again.</summary>
        public ScrollView Move()
        {
            // With 100 records the line goes 1, 2 and so on to 90, which is 100 - 9 - 1, then back
            // to 0, where it turns again. With 10,000 it turns at 9,990.
            line += direction;
            if (line == 0 || line == count - VisibleItems - 1)
                direction = -direction;
            layout._scroll.Content!.AnchoredPosition = new(0, line * ItemHeight + 10);
            return layout._scroll;
        }

        private static SceneObject Template()
        {
            var item = new SceneObject("Item") { Active = false };
            item.Add<UiRectangle>().SizeDifference = new(600, ItemHeight);
            var cell = item.Add<MailInfoBtnShow>();
            cell.mFuncBtn = item.Add<Button>();
            cell.mSelectState = Part<Toggle>();
            cell.mReadLabel = Part<Label>();
            cell.mLockLabel = Part<Label>();
            cell.mTimeLabel = Part<Label>();
            cell.mTypeText = Part<Label>();
            cell.mMailIdText = Part<Label>();
            cell.mTopOrderLabel = Part<Label>();
            return item;

            // Puts each part on a child object of its own, named after the component's type.
            T Part<T>() where T : Component => new SceneObject(typeof(T).Name, item.Transform).Add<T>();
        }
    }
}
