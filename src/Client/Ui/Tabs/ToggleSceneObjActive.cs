using Engine.Scene;
using Engine.Ui;

/// <summary>Shows one object while a toggle is on, another one while it is off.</summary>
public class ToggleSceneObjActive : StageBehaviour
{
    public Toggle? m_toggle;
    public SceneObject? toggle_sel_obj;
    public SceneObject? toggle_unsel_obj;

    protected override void OnStarted()
    {
        if (m_toggle == null)
            return;
        m_toggle.Changed.Add(Show);
        Show(m_toggle.IsOn);
    }

    protected override void OnDestroyed()
    {
        if (m_toggle != null)
            m_toggle.Changed.Remove(Show);
    }

    private void Show(bool isOn)
    {
        ObjectCommon.SetActive(toggle_sel_obj, isOn);
        ObjectCommon.SetActive(toggle_unsel_obj, !isOn);
    }
}
