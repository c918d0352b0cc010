using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;

/// <summary>Swaps an image's sprite, or shows and hides its object, according to a toggle.</summary>
public class ToggleChangeImage : StageBehaviour
{
    public Toggle? m_toggle;
    /// <summary>Shown while the toggle is on.</summary>
    public Sprite? m_Setsprite;
    /// <summary>If true, the toggle activates and deactivates the object instead of swapping the sprite.</summary>
    public bool OnlySetActive;

    private SpriteImage? image;
    // Stored, because a clone may be made while the toggle is on.
    [Stored]
    private Sprite? usual;
    [Stored]
    private bool knowsUsual;

    protected override void OnCreated()
    {
        image = SceneObject.Get<SpriteImage>();
        if (!knowsUsual)
            usual = image?.Sprite;
        knowsUsual = true;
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
