using Engine.Scene;
using Engine.Ui;

/// <summary>Changes a label's colour according to a toggle.</summary>
public class ToggleFontColor : StageBehaviour
{
    public Toggle? m_toggle;
    /// <summary>The colour while the toggle is on.</summary>
    public Color m_SetColor;

    private Label? text;
    // Stored, because a clone may be made while the toggle is on.
    [Stored]
    private Color? usual;

    protected override void OnStarted()
    {
        text = SceneObject.Get<Label>();
        usual ??= text?.Color;
        if (m_toggle == null)
            return;
        m_toggle.Changed.Add(Show);
        if (m_toggle.IsOn)
            Show(true);
    }

    protected override void OnDestroyed()
    {
        if (m_toggle != null)
            m_toggle.Changed.Remove(Show);
    }

    private void Show(bool isOn)
    {
        if (text != null)
            text.Color = isOn ? m_SetColor : usual ?? default;
    }
}
