using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.MiniRunTime;

/// <summary>Describes one call of a mail-service command.</summary>
/// <typeparam name="T">What its task posts to its callback.</typeparam>
/// <param name="Mark">Keeps further calls out while this one is in flight.</param>
/// <param name="Label">Names the command in error lines.</param>
internal sealed record MailCommand<T>(EnumWCBFlag Mark, string Label)
    where T : class
{
    /// <summary>Builds the request when the command's turn comes.</summary>
    public required Func<MailServiceRequest> Request { get; init; }

    /// <summary>Reads a reply, also that of a failed post. Null posts nothing; an exception is logged and posts nothing.</summary>
    public required Func<MailServiceReply, T?> Read { get; init; }

    /// <summary>Whether <see cref="Read"/> runs on a worker thread, because the reply may be long.</summary>
    public bool ReadsInBackground { get; init; }

    /// <summary>Hands the value to the game, later on the main thread.</summary>
    public Action<MailRun, T>? Callback { get; init; }

    /// <summary>Names the callback in error lines, where that differs from <see cref="Label"/>.</summary>
    public string? CallbackLabel { get; init; }

    /// <summary>How many times the request is sent.</summary>
    public int Copies { get; init; } = 1;

    public bool LogsFailedPost { get; init; } = true;
}

/// <summary>A record for the game, with its JSON text for the log and for observers that take text.</summary>
internal sealed record MailPage<T>(T Record, string Json)
    where T : class
{
    /// <summary>Reads the record back from its text, so that the game's copy shares nothing with the caller's arguments.</summary>
    public static MailPage<T> Of(T record)
    {
        string json = MailJson.Write(record);
        return new MailPage<T>(MailJson.Read<T>(json), json);
    }
}

internal readonly record struct MailServiceRequest(string Command, string Body);

/// <param name="Request">What was sent.</param>
/// <param name="Text">The reply's body, or the failure's message if none came.</param>
/// <param name="IsOk">Whether the service answered with status 200.</param>
internal readonly record struct MailServiceReply(MailServiceRequest Request, string Text, bool IsOk);
