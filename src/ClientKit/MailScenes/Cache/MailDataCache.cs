using Engine.Application;
using Plugins.ORVKStageMailSDK;
using Pages = System.Collections.Generic.OrderedDictionary<int, System.Collections.Generic.List<Plugins.ORVKStageMailSDK.ORVKMailData>>;

namespace Package.Runtime.DebugDemo;

/// <summary>
/// The mailbox as far as the mail SDK has reported it: a page per mail type, plus the locked page and the send box, each split into a
/// top-order half and a normal half. Pages keep the order of arrival and share their mail objects with the results. Main thread only.
/// </summary>
public sealed class MailDataCache
{
    private static MailDataCache? instance;

    public readonly List<staticTemplate> mTemplete = [new() { mTitle1 = "你打疫苗了吗", mTitle2 = "打过疫苗的信息", mChooses = ["打过了", "不想打", "上个月打过了"] }];

    internal readonly Pages mMailTypeToMailList = [];
    internal readonly Pages mMailTypeToTopOrderMailList = [];
    internal Dictionary<int, int>? mMailTypeToUnreadMap;

    /// <summary>Every known mail id: true in the top-order half, false in the normal half.</summary>
    internal readonly Dictionary<string, bool> mMailIdToExist = [];

    static MailDataCache() => App.Ended += static () => instance = null;

    private static int LockedPage => ORVKStageMailSDK.mLockedMailType;

    public static MailDataCache GetInstance() => instance ??= new();

    /// <summary>Merges unread counts and creates missing pages. The first map is kept, not copied.</summary>
    public void SetMailTypes(Dictionary<int, int>? mailTypes)
    {
        if (mailTypes == null)
            return;
        mMailTypeToUnreadMap ??= mailTypes;
        foreach (int type in mMailTypeToUnreadMap.Keys.Union(mailTypes.Keys).ToArray())
        {
            if (mailTypes.TryGetValue(type, out int count) || !IsSpecialPage(type))
                mMailTypeToUnreadMap[type] = count;
        }

        foreach (int type in mailTypes.Keys)
            Page(top: false, type);
    }

    /// <summary>Creates pages for all mail types of the local store, and empties the locked page and the send box.</summary>
    public void SetAllMailTypes()
    {
        mMailTypeToUnreadMap ??= [];
        foreach (int type in MailController.getInstance().getMailTypeList(bSelfMail: true) ?? [])
        {
            mMailTypeToUnreadMap.TryAdd(type, 0);
            Page(top: false, type);
            Page(top: true, type);
        }

        foreach (int type in (int[])[LockedPage, ORVKStageMailSDK.mSendBoxMailType])
        {
            mMailTypeToTopOrderMailList[type] = [];
            mMailTypeToMailList[type] = [];
            mMailTypeToUnreadMap[type] = 0;
        }
    }

    /// <summary>Appends the mails that aren't known yet to the normal half, whatever their order.</summary>
    public void onQueryMailsCallBack(Dictionary<int, List<ORVKMailData>>? mailList) => AppendPages(top: false, mailList);

    /// <summary>Appends the mails that aren't known yet to the top-order half.</summary>
    public void onQueryTopOrderMailsCallBack(Dictionary<int, List<ORVKMailData>>? mailList) => AppendPages(top: true, mailList);

    /// <summary>Appends the mails that aren't known yet to their own page and to the locked page.</summary>
    public void onQueryLockedMailsCallBack(List<ORVKMailData>? mailList)
    {
        foreach (ORVKMailData mail in mailList.Present())
            AppendIfNew(mail.order != 0, GetMailType(mail), mail, isLocked: true);
    }

    /// <summary>Copies the content, and nothing else, into the cached mail.</summary>
    public void OnQueryGameMailDetailInfo(ORVKMailData? mail)
    {
        if (mail?.mailId == null || !mMailIdToExist.TryGetValue(mail.mailId, out bool top))
            return;
        foreach (ORVKMailData cached in Half(top).GetValueOrDefault(GetMailType(mail)) ?? [])
        {
            if (cached.mailId == mail.mailId)
                cached.content = mail.content;
        }
    }

    /// <summary>Merges new and changed mails, removes deleted ones, and fires "RefreshMailTypeUI" once when that has created a normal page.</summary>
    public void onMailUpdateCallBack(List<ORVKMailData>? mailList)
    {
        bool typesChanged = false;
        onDeleteMailCallBack([.. mailList.Present().Where(mail => mail.isDel).Select(mail => mail.mailId)]);
        foreach (ORVKMailData mail in mailList.Present().Where(mail => !mail.isDel))
        {
            typesChanged |= mMailTypeToMailList.TryAdd(GetMailType(mail), []);
            typesChanged |= mail.isLock && mMailTypeToMailList.TryAdd(LockedPage, []);
            Update(mail);
        }

        if (typesChanged)
            CustomEventManager.GetInstance().DispachEvent(CustomEventType.RefreshMailTypeUI, null);
    }

    public void onDeleteMailCallBack(List<string>? mailList)
    {
        if (mailList is null or [])
            return;
        HashSet<string> deleted = [.. mailList.OfType<string>()];
        foreach (string mailId in deleted)
            mMailIdToExist.Remove(mailId);
        foreach (List<ORVKMailData> page in mMailTypeToMailList.Values.Concat(mMailTypeToTopOrderMailList.Values))
            page.RemoveAll(mail => deleted.Contains(mail.mailId));
    }

    /// <summary>Drops all pages, counts and ids.</summary>
    public void ResetMe()
    {
        mMailTypeToMailList.Clear();
        mMailTypeToUnreadMap?.Clear();
        mMailTypeToTopOrderMailList.Clear();
        mMailIdToExist.Clear();
    }

    /// <summary>The cache's own map of the normal pages, in the order of their creation.</summary>
    public Pages GetMailTypeToMailList() => mMailTypeToMailList;

    /// <summary>A new list with the page's top-order half followed by its normal half.</summary>
    public List<ORVKMailData> GetMailListByType(int mailType) =>
        [.. GetTopOrderMailListByType(mailType) ?? [], .. mMailTypeToMailList.GetValueOrDefault(mailType) ?? []];

    /// <summary>The cache's own top-order half of the page, or null.</summary>
    public List<ORVKMailData>? GetTopOrderMailListByType(int mailType) => mMailTypeToTopOrderMailList.GetValueOrDefault(mailType);

    public int GetMailUnreadCountByType(int mailType) => mMailTypeToUnreadMap?.GetValueOrDefault(mailType) ?? 0;

    /// <summary>The mail with this id on this page, or null.</summary>
    public ORVKMailData? getOrvkMailData(int mailType, string? mailId) =>
        FindLast(mMailTypeToMailList.GetValueOrDefault(mailType), mailId) ?? FindLast(GetTopOrderMailListByType(mailType), mailId);

    /// <summary>True for the locked page and the send box.</summary>
    public bool IsSpecialPage(int mailType) => mailType == LockedPage || mailType == ORVKStageMailSDK.mSendBoxMailType;

    /// <summary>The page that a mail belongs on: the send box, or its type.</summary>
    public int GetMailType(ORVKMailData mail) => mail.isSendBoxMail() ? ORVKStageMailSDK.mSendBoxMailType : mail.mailType;

    /// <summary>True for a received statistics mail that is still open and not answered.</summary>
    public bool bNeedReplyStatistic(ORVKMailData? mail) =>
        mail is { statisticData: { } statistics, mIsSendBoxMail: false }
        && TimeHelper.ClientNowUTC() < statistics.timeout && string.IsNullOrEmpty(statistics.reply);

    // A plain loop: this runs for every item that a scroll rebinds, and must not allocate.
    private static ORVKMailData? FindLast(List<ORVKMailData>? page, string? mailId)
    {
        for (int i = (page?.Count ?? 0) - 1; i >= 0; i--)
        {
            if (page![i].mailId == mailId)
                return page[i];
        }

        return null;
    }

    private Pages Half(bool top) => top ? mMailTypeToTopOrderMailList : mMailTypeToMailList;

    private List<ORVKMailData> Page(bool top, int type)
    {
        Pages half = Half(top);
        return half.TryGetValue(type, out List<ORVKMailData>? page) ? page : half[type] = [];
    }

    private void AppendPages(bool top, Dictionary<int, List<ORVKMailData>>? mailList)
    {
        foreach ((int type, List<ORVKMailData> mails) in mailList ?? [])
        {
            // The store lists locked mails under the locked page's key. They belong on their own page too, and on the locked page only once.
            foreach (ORVKMailData mail in mails.Present())
                AppendIfNew(top, type == LockedPage ? GetMailType(mail) : type, mail, mail.isLock || type == LockedPage);
        }
    }

    private void AppendIfNew(bool top, int type, ORVKMailData mail, bool isLocked)
    {
        if (!mMailIdToExist.TryAdd(mail.mailId, top))
            return;
        Page(top, type).Add(mail);
        if (isLocked)
            Page(top, LockedPage).Add(mail);
    }

    private void Update(ORVKMailData mail)
    {
        int type = GetMailType(mail);
        bool top = mail.order != 0, isKnown = mMailIdToExist.TryGetValue(mail.mailId, out bool wasTop);
        mMailIdToExist[mail.mailId] = top;
        int index = isKnown ? Half(wasTop).GetValueOrDefault(type)?.FindIndex(IsSame) ?? -1 : -1;
        if (index >= 0 && top == wasTop)
        {
            Page(top, type)[index] = mail;
            UpdateLockedPage(top, mail);
            return;
        }

        if (isKnown)
        {
            foreach (List<ORVKMailData> old in Half(wasTop).Values)
                old.RemoveAll(IsSame);
        }

        // A mail that changes its half goes to the end of its page, a new one to the head.
        List<ORVKMailData> page = Page(top, type);
        page.Insert(index >= 0 ? page.Count : 0, mail);
        if (mail.isLock)
            Page(top, LockedPage).Add(mail);

        bool IsSame(ORVKMailData other) => other.mailId == mail.mailId;
    }

    private void UpdateLockedPage(bool top, ORVKMailData mail)
    {
        int index = Half(top).GetValueOrDefault(LockedPage)?.FindIndex(other => other.mailId == mail.mailId) ?? -1;
        if (index >= 0 && mail.isLock)
            Page(top, LockedPage)[index] = mail;
        else if (index >= 0)
            Page(top, LockedPage).RemoveAt(index);
        else if (mail.isLock)
            Page(top, LockedPage).Insert(0, mail);
    }
}
