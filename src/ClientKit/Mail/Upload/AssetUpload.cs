using System.Globalization;
using Engine.Web;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKStageMailSDK;

/// <summary>What the game-file upload and the log upload share.</summary>
internal static class AssetUpload
{
    /// <summary>A form that starts with the file part.</summary>
    public static WebForm Form(byte[] file, string fileName)
    {
        var form = new WebForm();
        form.Add("file", file, fileName, "application/octet-stream");
        return form;
    }

    /// <summary>An unsent upload request, signed for the current player. The caller disposes it.</summary>
    public static WebRequest Request(WebForm form)
    {
        MailConfig config = ConfigManager.getConfig();
        MailController player = MailController.getInstance();
        string userId = player.roleId.ToString(CultureInfo.InvariantCulture);
        string query = SignInfo.ConvertUrlParams(player.appId, config.GetServerApiSecret(), userId, player.serverId);
        return WebRequest.Post(config.getServerApiUrl() + "/v2/common/assets/upload?" + query, form);
    }
}
