using Engine.Application;
using Engine.Web;
using Plugins.ORVKPictureSDK;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailController
{
    /// <summary>
    /// Uploads a file to the asset service. Never throws: the callback runs exactly once on the main thread, inside this call if the request can't be started.
    /// </summary>
    public void UploadFileBytesForGame(byte[]? fileData, string fileName, string purposeType, Action<OvFileResult<OvUploadFileModel>>? callBack)
    {
        UploadAndReport().Forget();

        async Task UploadAndReport() => Callbacks.Run(callBack, await UploadGameFile(fileData, fileName, purposeType));
    }

    private static async Task<OvFileResult<OvUploadFileModel>> UploadGameFile(byte[]? fileData, string fileName, string purposeType)
    {
        if (fileData is not { Length: > 0 })
            return FailedUpload("fileData is empty");
        try
        {
            WebForm form = AssetUpload.Form(fileData, fileName);
            form.Add("moduleType", "game");
            form.Add("purposeType", purposeType);
            form.Add("extra", "");
            form.Add("isFull", "true");
            form.Add("mediaType", "file");
            using WebRequest request = AssetUpload.Request(form);
            await request.Send().Task;
            return request.Error.Length > 0 ? FailedUpload(request.Error) : ReadUploadReply(request.Reply!.Text);
        }
        catch (Exception e)
        {
            return FailedUpload("Exception:" + e.Message);
        }
    }

    private static OvFileResult<OvUploadFileModel> ReadUploadReply(string text)
    {
        try
        {
            return MailJson.Read<OvFileResult<OvUploadFileModel>>(text);
        }
        catch (Exception e)
        {
            return FailedUpload(e.Message);
        }
    }

    private static OvFileResult<OvUploadFileModel> FailedUpload(string message) => new(-1, message, null);
}
