using System.Globalization;
using Package.Runtime.MiniRunTime.Net;
using Plugins.ORVKStageMailSDK;
using DomainConfigV2 = Plugins.ORVKCommonDataSDK.DomainConfigV2;
using HttpHelper = Plugins.OrvkUtilSDK.HttpHelper;

namespace Package.Runtime.MiniRunTime;

// The path that every command takes: mark, task, signed post, reply, posted callback.
public sealed partial class MailControllerMini
{
    // The body's timestamp and signature stay the same for the life of the client; only the query is signed afresh.
    private readonly long createdAt = TimeHelper.ClientNow();

    private static string ApiSecret => ConfigManager.getConfig().GetServerApiSecret();

    /// <summary>The URL of a command, up to and including the "?".</summary>
    public string _GetSocketUrl(string suffix) => $"{DomainConfigV2.GET_HTTP_BASE_DOMAIN}/mail-service-client/{suffix}?";

    /// <summary>The common fields of a request of the local store, in wire order and freshly signed.</summary>
    public Dictionary<string, object?> getCommonParameterByCmd(string cmd) =>
        MailController.getCommonParameter(appId, ApiSecret, serverId, roleId, cmd, randomMark);

    private static void Deliver<T>(MailRun run, MailCommand<T> command, T value)
        where T : class
    {
        if (run.IsOver)
            return;
        run.ClearMark(command.Mark);
        Guarded(command.CallbackLabel ?? command.Label, () => command.Callback?.Invoke(run, value));
    }

    private void Submit<T>(MailCommand<T> command, MailRun? run = null)
        where T : class
    {
        run ??= currentRun;
        if (CheckEnabled() && run.AcceptsCommands && run.TryMark(command.Mark))
            tasks.QueueUserWorkItem(_ => Execute(run, command));
    }

    private async Task Execute<T>(MailRun run, MailCommand<T> command)
        where T : class
    {
        if (run.IsOver)
            return;
        bool posted = false;
        try
        {
            MailServiceRequest request = command.Request();
            for (int copy = 0; copy < command.Copies; copy++)
            {
                if (await Post(run, request) is not { } reply)
                    return;
                if (!reply.IsOk && command.LogsFailedPost)
                    LogFailure(command.Label, reply.Text);
                T? result = command.ReadsInBackground ? await Task.Run(() => command.Read(reply)) : command.Read(reply);
                if (result is not { } value)
                    continue;
                ORVKStageMailSDK.PostCallBackToMainSyc(_ => Deliver(run, command, value), null);
                posted = true;
            }
        }
        catch (Exception e)
        {
            LogFailure(command.Label, e);
        }
        finally
        {
            // Otherwise the callback clears it.
            if (!posted)
                run.ClearMark(command.Mark);
        }
    }

    private MailServiceRequest Sign<TParam>(string command, SerializableConfig.RequestEnvelope<TParam> envelope)
    {
        envelope.appId = appId;
        envelope.roleId = UserId;
        envelope.timestamp = createdAt.ToString(CultureInfo.InvariantCulture);
        envelope.sign = EncryptHelper.sign(appId, createdAt, ApiSecret);
        envelope.serverId = serverId;
        envelope.type = TYPE;
        envelope.cmd = command;
        return new MailServiceRequest(command, MailJson.Write(envelope));
    }

    /// <summary>Returns null once the run is over, without waiting for the reply: the post would hold a slot that the next player needs.</summary>
    private async Task<MailServiceReply?> Post(MailRun run, MailServiceRequest request)
    {
        string query = HttpClientMini.ConvertUrlParams(appId, ApiSecret, UserId, serverId);
        try
        {
            (string text, int code) = await HttpHelper.PostText(_GetSocketUrl(request.Command), query, request.Body, urls: null, run.Ended);
            return run.IsOver ? null : new MailServiceReply(request, text, IsOk: code == 1);
        }
        catch (OperationCanceledException) when (run.IsOver)
        {
            return null;
        }
    }
}
