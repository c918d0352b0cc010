using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;

/// <summary>Changes an image, or hides it, with a toggle.</summary>
public class ToggleChangeImage : StageBehaviour
{
    public Toggle? m_toggle;
    /// <summary>Shown while the toggle is on.</summary>
    public Sprite? m_Setsprite;
    /// <summary>Whether the object is active only while the toggle is on.</summary>
    public bool OnlySetActive;

    private SpriteImage? image;
    private Sprite? usual;

    protected override void OnCreated()
    {
        image = SceneObject.Get<SpriteImage>();
        usual = image?.Sprite;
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
        if (OnlySetActive)
            SceneObject.Active = isOn;
        else if (image != null)
            image.Sprite = isOn ? m_Setsprite : usual;
    }
}
