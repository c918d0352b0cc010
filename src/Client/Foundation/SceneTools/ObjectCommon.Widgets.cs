using Engine.Scene;
using Engine.Text;
using Engine.Ui;

public static partial class ObjectCommon
{
    /// <summary>Switches a toggle, and lets its listeners know also when it is in that state already.</summary>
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

    public static void InitToggleIsOn(SceneObject? obj, bool isOn) => InitToggleIsOn(obj == null ? null : obj.Get<Toggle>(), isOn);

    /// <summary>Switches a tab, and lets its listeners know also when it is in that state already.</summary>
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

    /// <summary>Shows a text, cut to "..." when it is too wide.</summary>
    public static void SetTextWithEllipsis(Label? text, string? value)
    {
        if (text == null)
            return;
        value ??= "";
        text.Text = text.Font == null ? value : Fit(value, text, text.Font);
    }

    /// <summary>Shows a button gray while it can't be clicked.</summary>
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
        // Some letters take two characters: no half of one is left.
        if (kept > 0 && char.IsHighSurrogate(value[kept - 1]))
            kept--;
        return value[..kept] + "...";
    }
}
