using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The game's own mail settings, given to <c>initMailSDK</c>.</summary>
public class ORVKMailGameConfig
{
    /// <summary>Whether the local store fetches the contents that are missing from the mails it receives.</summary>
    public bool needContent;

    public ORVKMailGameConfig()
    {
    }

    /// <summary>Throws <see cref="KeyNotFoundException"/> without the key "needContent". Only the exact text "true" turns it on.</summary>
    public ORVKMailGameConfig(Dictionary<string, string> values) => needContent = values[nameof(needContent)] == "true";

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailGameConfig? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailGameConfig>(message);

    /// <summary>Returns null for null.</summary>
    public static string? toJson(ORVKMailGameConfig? config)
    {
        try
        {
            return config == null ? null : Json.Write(config);
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.Log($"{nameof(ORVKMailGameConfig)} toJson err:{e}");
            return null;
        }
    }

    public bool getNeedMailContent() => needContent;
}
