using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Engine.Application;
using Engine.Scene;
using Engine.Ui;

/// <summary>A label that reveals its text one character at a time. The tag "&lt;speed=0.5&gt;" changes the seconds per character.</summary>
public partial class TypeWriterText : Label
{
    private const string SpeedTag = "<speed=";

    private static readonly string[] keptTags = ["b", "i", "size", "color"];
    private static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    /// <summary>Seconds per character.</summary>
    public float typeSpeed = 0.1f;
    /// <summary>The complete text to type.</summary>
    public string typeString = "";
    /// <summary>Invoked when typing has finished, and then cleared.</summary>
    public Action? onComplete;

    private Routine? writing;
    // From StartTyping until the end. Hiding the text stops the coroutine, and showing it starts over.
    private bool isTyping;
    // A text that was set before the first frame may have been shown whole by then.
    private bool hasBegun;

    /// <summary>Gets the part typed so far. Setting a different text starts typing it.</summary>
    [AllowNull]
    public override string Text
    {
        get => base.Text;
        set
        {
            value ??= "";
            if (value == typeString)
                return;
            typeString = value;
            StartTyping();
        }
    }

    public void StartTyping()
    {
        base.Text = "";
        isTyping = hasBegun = true;
        if (SceneObject.ActiveInTree)
            RestartRoutine(ref writing, Write());
    }

    /// <summary>Shows the rest immediately and clears <see cref="onComplete"/> without invoking it.</summary>
    public void ShowAll()
    {
        if (!isTyping)
            return;
        StopRoutine(writing);
        isTyping = false;
        onComplete = null;
        base.Text = SpeedTags().Replace(typeString, "");
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (isTyping && writing is not { IsRunning: true })
            StartTyping();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if ((isTyping || !hasBegun) && !string.IsNullOrEmpty(typeString))
            StartTyping();
    }

    [GeneratedRegex(@"<speed=[\s\S]+?>")]
    private static partial Regex SpeedTags();

    private IEnumerator Write()
    {
        var written = new StringBuilder();
        var open = new List<string>();
        float speed = typeSpeed;
        double due = Time.Now;
        for (int i = 0; i < typeString.Length;)
        {
            if (typeString[i] == '<')
            {
                if (TryReadSpeed(ref i, ref speed) || TryClose(ref i, written, open))
                    continue;
                if (TagAt(i + 1) is { } tag)
                {
                    int end = typeString.IndexOf('>', i + tag.Length);
                    if (end < 0)
                    {
                        Log.Error("color flag error ~~~~", this);
                        isTyping = false;
                        yield break;
                    }

                    written.Append(typeString, i, end + 1 - i);
                    open.Add(tag);
                    i = end + 1;
                    continue;
                }
            }

            // An emoji appears with all its parts.
            int length = char.IsSurrogate(typeString[i]) ? StringInfo.GetNextTextElementLength(typeString.AsSpan(i)) : 1;
            written.Append(typeString, i, length);
            i += length;
            Show(written, open);
            // What a long frame has made due appears at once. A speed of 0 waits for a frame, too, because onComplete may be set after the text.
            due += speed;
            if (due >= Time.Now)
                yield return Wait.Seconds((float)(due - Time.Now));
        }

        isTyping = false;
        Callbacks.RunOnce(ref onComplete);
    }

    private bool TryReadSpeed(ref int index, ref float speed)
    {
        if (string.CompareOrdinal(typeString, index, SpeedTag, 0, SpeedTag.Length) != 0)
            return false;
        int start = index + SpeedTag.Length, end = typeString.IndexOf('>', start);
        if (end < 0)
            end = typeString.Length;
        speed = float.TryParse(typeString.AsSpan(start, end - start), NumberStyles.Float, culture, out float value) ? value : typeSpeed;
        index = end + 1;
        return true;
    }

    private bool TryClose(ref int index, StringBuilder written, List<string> open)
    {
        if (index + 1 >= typeString.Length || typeString[index + 1] != '/' || TagAt(index + 2) is not { } tag)
            return false;
        int end = index + 2 + tag.Length;
        if (end >= typeString.Length || typeString[end] != '>')
            return false;
        written.Append(typeString, index, end + 1 - index);
        open.Remove(tag);
        index = end + 1;
        return true;
    }

    private string? TagAt(int index) => Array.Find(keptTags, tag => string.CompareOrdinal(typeString, index, tag, 0, tag.Length) == 0);

    /// <summary>Shows the typed text with all open tags closed, so that no markup is ever visible.</summary>
    private void Show(StringBuilder written, List<string> open)
    {
        using var shown = PooledText.Open();
        shown.Builder.Append(written);
        for (int i = open.Count - 1; i >= 0; i--)
            shown.Builder.Append("</").Append(open[i]).Append('>');
        base.Text = shown.ToString();
    }
}
