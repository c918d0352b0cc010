using Engine.Scene;
using Engine.Ui;

namespace Package.Runtime.DebugDemo;

/// <summary>One row of a mail's detail view. The value is in an input field so that it can be copied.</summary>
public sealed class MailPropertyShow : StageBehaviour
{
    public Label mPropertyLabel = null!;
    public TextField mPropertyInput = null!;

    public void SetPropertyDescrible(string label, string? text)
    {
        SceneObject.Active = true;
        mPropertyLabel.Text = label;
        mPropertyInput.Text = text;
    }
}
