/*
 * Shows a hero whose parts, weapon, effects and clips change at the push of a button, next to a
 * crowd whose size and clip are set separately. Build creates the view first, then the hero and
 * the crowd under its root, and last the controls, whose handlers are bound to these two objects.
 * OnFrame drives the hero and reports the slot of its current clip.
 */
using System.Collections;
using Engine.Application;
using Engine.Text;
using SlotAnimUtil;

namespace Outpost;

/// <summary>A hero assembled from parts, with attachments and slot animation, in front of a baked crowd.</summary>
public sealed class ActorPanel : Panel, IToured
{
    private const float ButtonHeight = 66;

    private Glade glade = null!;
    private Hero hero = null!;
    private Crowd crowd = null!;
    private Stack controls = null!;
    private Label slotLabel = null!;
    /// <summary>
    /// The clip seen in the last frame, so that the slot text is built only when another one
    /// starts.
    /// </summary>
    private AnimationInfo? shownClip;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        glade = new Glade(sides, eye: new(0, 3.1f, -8.5f), framing: new(2.7f, 2.05f));
        glade.Frame.Growing(1.6f, minHeight: 400);
        hero = new Hero(glade.Root);
        crowd = new Crowd(glade.Root);

        controls = sides.Column().Growing();
        AddButtons(Section(controls, "Look").Card,
            ("Body", hero.NextBody), ("Hair", hero.NextHair), ("Colour", hero.NextColor),
            ("Weapon", hero.NextWeapon), ("Flame", hero.ToggleFlame), ("Dissolve", hero.ToggleDissolve));
        (Stack animation, slotLabel) = Section(controls, "Animation");
        // Each entry of Hero.Clips becomes a button, so a new clip needs no change here.
        AddButtons(animation, [.. Hero.Clips.Select(clip => Choice(clip, hero.Play))]);
        AddCrowdControls(controls);
    }

    IEnumerator IToured.Tour()
    {
        // Presses the buttons of all three sections, the crowd's included. After each press it
        // waits until the hero plays something, or has failed and never will.
        foreach (Button button in controls.SceneObject.GetAllBelow<Button>())
        {
            button.Clicked.Invoke();
            yield return Wait.Until(() => hero.Playing != null || hero.HasFailed);
        }

        Log.Info($"The hero ended in the clip {hero.Playing?.name}");
    }

    protected override void OnFrame()
    {
        glade.FitCamera();
        hero.Update();
        // A failure takes precedence over a clip. While nothing plays, the last text stays.
        if (hero.HasFailed)
            slotLabel.Text = "The hero could not be loaded.";
        else if (hero.Playing is { } playing && playing != shownClip)
            slotLabel.Text = $"\"{playing.name}\" plays in slot {playing.state!.id} of {State.MAX_STATE_NUM}";
        // Also stores null, so a clip that stops and later starts again is reported again.
        shownClip = hero.Playing;
    }

    protected override void OnDestroyed()
    {
        // Hero and crowd stand under the view's root, so they are disposed before it.
        hero.Dispose();
        crowd.Dispose();
        glade.Dispose();
    }

    /// <summary>A card with a note beside its heading.</summary>
    private static (Stack Card, Label Note) Section(Stack parent, string title)
    {
        Stack card = parent.Card().Growing();
        card.Padding = Look.Gap;
        Stack heading = card.Row();
        heading.Text(title, Look.HeadSize, Look.Gold);
        return (card, heading.Text("", Look.SmallSize, Look.QuietText, TextAnchor.MiddleRight).Growing());
    }

    /// <summary>
    /// "idle" gives the caption "Idle" and an action that plays "idle". The name must not be empty,
    /// because its first character is read.
    /// </summary>
    private static (string, Action) Choice(string clip, Action<string> play) => (char.ToUpperInvariant(clip[0]) + clip[1..], () => play(clip));

    private static void AddButtons(Stack card, params (string Text, Action Clicked)[] buttons)
    {
        // Six buttons make two rows of three. Four make a row of three and a row with one, which
        // grows to the full width.
        foreach ((string Text, Action Clicked)[] three in buttons.Chunk(3))
        {
            Stack row = card.Row(card.Spacing);
            foreach (var (text, clicked) in three)
                row.Button(text, clicked).Sized(0, ButtonHeight).Growing();
        }
    }

    private void AddCrowdControls(Stack parent)
    {
        const int firstRanks = 3;
        var (card, note) = Section(parent, "Baked crowd");
        card.Slider(0, Crowd.MaxRanks, firstRanks, Resize);
        AddButtons(card, Choice("idle", crowd.Play), Choice("attack", crowd.Play), Choice("cheer", crowd.Play));
        // Sets the crowd and the note to the slider's starting value.
        Resize(firstRanks);

        void Resize(float ranks)
        {
            // The slider gives fractions, but only whole ranks are shown: 2.6 becomes 3 ranks, and
            // the count is that times the rank length.
            int count = (int)MathF.Round(ranks) * Crowd.RankLength;
            crowd.Resize(count);
            note.Text = $"{count} soldiers";
        }
    }
}
