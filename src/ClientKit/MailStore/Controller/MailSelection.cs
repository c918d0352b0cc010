namespace Plugins.ORVKStageMailSDK;

/// <summary>The mails that a read or delete call covers. An unknown scope covers none.</summary>
internal sealed class MailSelection(int scope, int[]? mailTypes, string[]? mailIds)
{
    public const int ScopeAll = 0;
    public const int ScopeTypes = 1;
    public const int ScopeIds = 2;

    public int Scope => scope;

    /// <summary>Null unless the scope is by types. A copy: the caller may reuse its array.</summary>
    public int[]? Types { get; } = scope == ScopeTypes ? [.. mailTypes ?? []] : null;

    /// <summary>Null unless the scope is by ids. A copy: the caller may reuse its array.</summary>
    public string[]? Ids { get; } = scope == ScopeIds ? [.. mailIds ?? []] : null;

    public bool Covers(int mailType, string? mailId) =>
        scope == ScopeAll || Types?.Contains(mailType) == true || !string.IsNullOrEmpty(mailId) && Ids?.Contains(mailId) == true;
}

/// <summary>A lock or unlock call.</summary>
internal sealed record MailLockChange(string[] MailIds, bool IsUnlock);
