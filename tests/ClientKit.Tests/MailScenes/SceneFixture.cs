using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using ClientKit.Tests.Mail;
using Engine.Application;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.MailScenes;

/// <summary>Base of the screens' tests. The screen pumps the SDK itself, and pushes reach it.</summary>
public abstract class SceneFixture : MailFixture
{
    protected const string NotStarted = "请先执行(初始化邮件)操作";

    protected SceneFixture() => Link.ForwardsPushes = true;

    protected abstract MailFunctionScreen Screen { get; }

    protected Mailbox Mailbox => Service.Mailbox(long.Parse(Screen.userId));

    protected string LogText => Screen.mShowTextContent.Text;

    protected static void Fire(string name, object? data) => CustomEventManager.GetInstance().DispachEvent(name, data);

    protected void WaitUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") =>
        Host.WaitUntil(condition, text: text);

    /// <summary>Opens a function's form, fills its inputs in order, and confirms.</summary>
    protected void Submit(EnumFunctionType function, params string[] texts)
    {
        Screen.OnHandleFunction(function);
        foreach ((TextField input, string text) in Screen.mBtnGroup.Transform.Parent!.SceneObject.GetAllBelow<TextField>().Zip(texts))
            input.Text = text;
        Screen.mConfirmBtn.Click();
    }

    /// <summary>Waits for the n-th request of a command and returns the JSON text of its parameter.</summary>
    protected string ParamOf(string command, int number = 1)
    {
        WaitUntil(() => Requests(command).Count >= number);
        return JsonNode.Parse(Requests(command)[number - 1].Body)!["param"]!.ToJsonString(Json.Options(JsonStyle.Members));
    }

    protected void AssertNoException() => Assert.DoesNotContain(Host.Entries, entry => entry.Kind == LogKind.Exception);
}
