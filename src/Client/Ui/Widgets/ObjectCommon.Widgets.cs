using Engine.Scene;
using Engine.Text;
using Engine.Ui;

public static partial class ObjectCommon
{
    /// <summary>Sets a toggle and notifies its listeners even when the value is unchanged.</summary>
    public static void InitToggleIsOn(Toggle? tog, bool isOn)
    {
        if (tog == null)
            return;
        if (tog.IsOn != isOn)
        {
            tog.IsOn = isOn;
            return;
        }

        if (isOn && tog.Set != null)
            tog.Set.Notify(tog);
        tog.Changed.Invoke(isOn);
    }

    public static void InitToggleIsOn(SceneObject? obj, bool isOn) => InitToggleIsOn(obj.OrNull()?.Get<Toggle>(), isOn);

    /// <summary>Sets a tab and notifies its listeners even when the value is unchanged.</summary>
    public static void InitTabIsOn(ExTab? tab, bool isOn)
    {
        if (tab == null)
            return;
        if (tab.m_IsOn != isOn)
        {
            tab.isOn = isOn;
            return;
        }

        if (isOn && tab.m_Group != null)
            tab.m_Group.NotifyTabOn(tab);
        tab.onValueChanged?.Invoke(isOn);
    }

    /// <summary>
    /// Sets a label's text, truncated with "..." when it is too wide. The dots may reach past the edge: let the label overflow, or they can wrap and vanish.
    /// </summary>
    public static void SetTextWithEllipsis(Label? text, string? value)
    {
        if (text == null)
            return;
        value ??= "";
        text.Text = text.Font == null ? value : Fit(value, text, text.Font);
    }

    /// <summary>Grays out a button that is not interactable, and restores one that is.</summary>
    public static void UpdateButtonGray(Button? btn, bool disableColorWhite = true)
    {
        if (btn == null || btn.Target == null)
            return;
        switch (btn.Target)
        {
            case UIAtlasImage image:
                image.isGray = !btn.Interactable;
                break;
            case SpriteImage image when btn.Interactable:
                UIShaderEffect.Recovery(image);
                break;
            case SpriteImage image:
                UIShaderEffect.SetUIGray(image);
                break;
        }
    }

    private static string Fit(string value, Label text, Font font)
    {
        font.Prepare(value, text.FontSize, text.Style);
        int width = (int)text.Rectangle.Rect.Width, fitting = 0;
        float end = 0;
        while (fitting < value.Length && (end += font.Advance(value[fitting], text.FontSize, text.Style)) <= width)
            fitting++;
        if (fitting == value.Length)
            return value;

        int kept = Math.Max(0, fitting - 1);
        // Don't split a surrogate pair.
        if (kept > 0 && char.IsHighSurrogate(value[kept - 1]))
            kept--;
        return value[..kept] + "...";
    }
}
