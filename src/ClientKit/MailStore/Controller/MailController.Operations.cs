using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Plugins.ORVKStageMailSDK;

// What all operations share: guard and in-flight mark on the main thread, steps on the pools, then a callback that releases the mark.
internal sealed partial class MailController
{
    /// <summary>The operations whose result has not come back yet. Main thread only.</summary>
    public readonly HashSet<EnumWCBFlag> mExecuteFunctionSet = [];
    /// <summary>Tasks held back until start-up ends. Main thread only.</summary>
    public readonly OrderedDictionary<EnumWCBFlag, WaitCallback> mWaitCallBackList = [];

    public static Dictionary<string, object?> getCommonParameter(string? appId, string apiSecret, int serverId, long roleId, string cmd, string? randomMark)
    {
        long now = TimeHelper.ClientNow();
        return new Dictionary<string, object?>
        {
            ["appId"] = appId,
            ["timestamp"] = now.ToString(CultureInfo.InvariantCulture),
            ["sign"] = EncryptHelper.sign(appId, now, apiSecret),
            ["serverId"] = serverId,
            ["roleId"] = roleId.ToString(CultureInfo.InvariantCulture),
            ["cmd"] = cmd,
            ["type"] = TYPE,
            ["mark"] = randomMark,
        };
    }

    public Dictionary<string, object?> getCommonParameterByCmd(string cmd) =>
        getCommonParameter(appId, ConfigManager.getConfig().GetServerApiSecret(), serverId, roleId, cmd, mRandomMark);

    public bool CheckMailSDKEnable(bool bCheckInit)
    {
        if (isEnable)
            return isInited || !bCheckInit;
        StoreLog.Error(TAG + ":MailSDK is disable!");
        return false;
    }

    /// <summary>Takes or releases an in-flight mark. False when the mark is already taken.</summary>
    public bool operatorExecuteFunctionSet(EnumWCBFlag wcbFlag, bool bAdd)
    {
        if (bAdd)
            return mExecuteFunctionSet.Add(wcbFlag);
        mExecuteFunctionSet.Remove(wcbFlag);
        return true;
    }

    /// <summary>Holds a task back until start-up ends, in place of an earlier one with the same flag. After start-up it is dropped.</summary>
    public void PushWCBHandle(EnumWCBFlag wcbFlag, WaitCallback task)
    {
        if (!isInited)
            mWaitCallBackList[wcbFlag] = task;
    }

    /// <summary>The common parameters of a command, with its own arguments.</summary>
    public Dictionary<string, object?> Request(string cmd, object param)
    {
        Dictionary<string, object?> request = getCommonParameterByCmd(cmd);
        request["param"] = param;
        return request;
    }

    public static bool Succeeded([NotNullWhen(true)] MailResult? reply) => reply?.retCode == RETURN_CODE_SUCCESS;

    /// <summary>Logs why a step ends without a result.</summary>
    private static object? Fail(string line)
    {
        StoreLog.Error(line);
        return null;
    }

    /// <summary>True while the content has still to be fetched. A mail with neither a content nor a content id simply has an empty body.</summary>
    private static bool LacksContent(ORVKMailData mail) => string.IsNullOrEmpty(mail.content) && !string.IsNullOrEmpty(mail.contentId);

    private static List<string> MissingContentIds(IEnumerable<ORVKMailData> mails) => [.. mails.Where(LacksContent).Select(mail => mail.contentId)];

    /// <summary>Puts fetched contents into the mails that lack one, and returns those that got one.</summary>
    private static List<ORVKMailData> FillContents(IEnumerable<ORVKMailData> mails, MailResultContent reply)
    {
        var filled = new List<ORVKMailData>();
        foreach (ORVKMailData mail in mails.Where(LacksContent))
        {
            if (reply.data?.GetValueOrDefault(mail.contentId) is not { Length: > 0 } content)
                continue;
            mail.content = content;
            filled.Add(mail);
        }

        return filled;
    }

    /// <summary>The guard of an operation; true when it now holds its mark. The two lines are logged as errors for the two kinds of refusal.</summary>
    private bool TryBegin(EnumWCBFlag flag, string? whenNotReady = null, string? whenInFlight = null)
    {
        bool isReady = CheckMailSDKEnable(bCheckInit: true);
        if (isReady && operatorExecuteFunctionSet(flag, bAdd: true))
            return true;
        if ((isReady ? whenInFlight : whenNotReady) is { } line)
            StoreLog.Error(line);
        return false;
    }

    /// <summary>Queues the first step of an operation that holds its mark. An exception is logged as "name-err".</summary>
    private void Start(EnumWCBFlag flag, string name, SendOrPostCallback callback, Func<StoreOperation, object?> step)
    {
        WaitCallback task = FirstStep(run, name, callback, step);
        if (isInited)
            mMailThread.QueueUserWorkItem(task);
        else
            PushWCBHandle(flag, task);
    }

    private static WaitCallback FirstStep(StoreRun run, string name, SendOrPostCallback callback, Func<StoreOperation, object?> step)
    {
        var operation = new StoreOperation(run, $"{TAG}:{name}-err:", callback);
        return operation.Step(_ => step(operation));
    }

    /// <summary>The frame of every callback: releases the mark, then delivers the result. An exception is logged as "name-err".</summary>
    private void Finish(EnumWCBFlag flag, string name, Action deliver)
    {
        if (isDestroy)
            return;
        operatorExecuteFunctionSet(flag, bAdd: false);
        StoreLog.Catch($"{TAG}:{name}-err:", deliver);
    }
}
