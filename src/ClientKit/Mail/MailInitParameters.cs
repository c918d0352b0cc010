using System.Globalization;
using System.Text.Json.Nodes;
using Engine.Application;
using Plugins.ORVKCommonDataSDK;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The player for whom the game starts the mail SDK.</summary>
internal sealed record MailInitParameters(string AppId, string DeviceId, int ServerId, int ServerType, long RoleId, string AllianceId, int AllianceRank,
    int CityLevel, int LordLevel, ORVKLanguage Language, string? UserExtra, int DomainType)
{
    /// <summary>Saves the parameters for the debug SDK. A failure is only logged.</summary>
    public void WriteDebugFile(ORVKMailGameConfig? gameConfig)
    {
        try
        {
            var json = new JsonObject
            {
                ["mailSDKVersion"] = CommonDataSDK.GetSDKVersion().mailSdkVersion.ToString(CultureInfo.InvariantCulture),
                ["appId"] = AppId,
                ["deviceId"] = DeviceId,
                ["serverId"] = ServerId,
                ["serverType"] = ServerType,
                ["roleId"] = RoleId,
                ["allianceId"] = AllianceId,
                ["allianceRank"] = AllianceRank,
                ["cityLevel"] = CityLevel,
                ["lordLevel"] = LordLevel,
                ["userLanguage"] = Language.ToString(),
                ["userExtra"] = UserExtra,
            };
            if (gameConfig != null)
                json["gameConfig"] = ORVKMailGameConfig.toJson(gameConfig);
            string folder = Folders.Persistent + "/DebugSDKLog";
            Directory.CreateDirectory(folder);
            File.WriteAllText(folder + "/DebugSDKLogMail.txt", json.ToJsonString(Json.Options(JsonStyle.Members)));
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.Log(e.ToString());
        }
    }
}
