using Plugins.ORVKStageMailSDK;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Plugins.ORVKStageSDK.MailMessage;

/// <summary>Only logs login commands: the native SDK logs in by itself.</summary>
public class LoginHandler
{
    public const string TAG = nameof(LoginHandler);

    public string[] GetCmds() => [LOGIN_CMD, LOGIN_SUCCESS, LOGIN_FAILED, LOGIN_ANOTHER];

    public void OnCmdMessage(string cmd, string message) => ORVKMailSDKLog.Log($"{TAG} {message}");
}
