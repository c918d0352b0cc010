/*
 * Runs a fight between a knight and a mage in a small 3D view, with a button for each skill, a
 * speed slider and a restart. Build creates the view and the controls once, while BeginFight and
 * EndFight create and dispose the fighters, so a restart replaces only them. OnFrame lets the mage
 * answer and updates both fighters; OnLateFrame then shows their state on buttons, cards and
 * banner. The speed belongs to the shared ability system, not to the panel, so closing the panel
 * has to reset it.
 */
using System.Collections;
using Engine.Application;
using Engine.Text;
using GAS;
using QUON.Config;

namespace Outpost;

/// <summary>Two fighters. The player controls the knight; the mage strikes back by herself.</summary>
public sealed class AbilityPanel : Panel, IToured
{
    private const float SecondsBetweenAnswers = 1.6f, SecondsBetweenTexts = 0.1f;

    private static readonly FighterLook knightLook = new("Ser Aldous", "knight", "helmet", "sword", Look.Rgb(0x3B6FD1));
    private static readonly FighterLook mageLook = new("Morwen", "mage", "hat", "staff", Look.Rgb(0xC63F4D));

    private readonly List<SkillButton> buttons = [];
    private ConfPveSkill[] skills = [];
    private Glade glade = null!;
    private Fighter knight = null!, mage = null!;
    private FighterCard knightCard = null!, mageCard = null!;
    private Box banner = null!;
    private Label result = null!;
    private float answerIn, nextTextsAt;

    public override void Build(Stack body)
    {
        skills = [.. Tables.Skills];
        Stack arena = body.Sides().Growing();
        glade = new Glade(arena, eye: new(0, 1.9f, -7), framing: new(2.95f, 1.5f));
        glade.Frame.Growing(1.2f, minHeight: 310);
        AddBanner();
        Stack cards = arena.Row().Growing();
        knightCard = new FighterCard(cards, Look.Blue);
        mageCard = new FighterCard(cards, Look.Red);

        var tiles = body.Fill<Tiles>("Skills");
        tiles.LeastWidth = 250;
        tiles.Height = SkillButton.Height;
        // The click handler reads the fields knight and mage when it runs, so the same buttons
        // serve the new fighters after a restart.
        foreach (ConfPveSkill skill in skills)
            buttons.Add(new SkillButton(tiles, skill, () => knight.Use(skill.skill_name!, mage)));

        Stack speed = body.Row();
        Label speedLabel = speed.Text("", Look.TextSize).Sized(240, 0);
        speed.Slider(0, 3, 1, SetSpeed).Growing();
        speed.Button("New fight", Restart).Sized(260, 0);
        SetSpeed(1);
        // Needs the view, because the fighters are placed under its root.
        BeginFight();

        void SetSpeed(float value)
        {
            GameplayAbilitySystem.GAS.Speed = value;
            speedLabel.Text = $"Speed {value:0.0}×";
        }
    }

    IEnumerator IToured.Tour()
    {
        // Tries all the skills in every frame until one has cost the mage some health. A knight
        // that failed to load ends the loop too, as no blow could ever land.
        while (mage.Health == Fighter.MaxHealth && !knight.HasFailed)
        {
            foreach (ConfPveSkill skill in skills)
                knight.Use(skill.skill_name!, mage);
            yield return null;
        }

        if (!knight.HasFailed)
            Log.Info("The knight has landed a blow");
        // Leaves a fresh fight behind, with both fighters at their starting health.
        Restart();
    }

    protected override void OnFrame()
    {
        glade.FitCamera();
        Answer();
        knight.Update(hasWon: mage.Health <= 0);
        mage.Update(hasWon: knight.Health <= 0);
    }

    // Abilities and effects advance after OnFrame.
    protected override void OnLateFrame()
    {
        // The buttons are refreshed in every frame, so this has to stay above the early return.
        foreach (SkillButton button in buttons)
            button.Show(knight);

        // Building the texts allocates, and they only show tenths of a second.
        if (Time.UnscaledNow < nextTextsAt)
            return;
        nextTextsAt = Time.UnscaledNow + SecondsBetweenTexts;
        knightCard.Show(knight);
        mageCard.Show(mage);
        // The order decides what shows: a loading failure hides any result, and if both fighters
        // are down the knight counts as the winner.
        result.Text = knight.HasFailed || mage.HasFailed ? "The fighters could not be loaded."
            : mage.Health <= 0 ? $"{mage.Name} is beaten!"
            : knight.Health <= 0 ? $"{knight.Name} is beaten."
            : "";
        banner.SceneObject.Active = result.Text.Length > 0;
    }

    protected override void OnDestroyed()
    {
        // The fighters go first, because they stand in the view that is disposed next.
        EndFight();
        glade.Dispose();
        GameplayAbilitySystem.GAS.Speed = 1;
    }

    /// <summary>A dark strip over the top of the view, on which the result is readable whatever is behind it.</summary>
    private void AddBanner()
    {
        banner = glade.View.Fill<Box>("Result");
        banner.Color = Look.Well;
        banner.Round = 0;
        // Both vertical anchors are now at the top edge and the pivot is the upper side, so the
        // strip hangs down by its height and keeps the full width.
        banner.Rectangle.AnchorMin = new(0, 1);
        banner.Rectangle.Pivot = new(0.5f, 1);
        banner.Rectangle.SizeDifference = new(0, Look.ButtonHeight);
        result = banner.Text("", Look.HeadSize, Look.Gold, TextAnchor.MiddleCenter);
    }

    private void BeginFight()
    {
        knight = new Fighter(knightLook, glade.Root, side: -1, skills);
        mage = new Fighter(mageLook, glade.Root, side: 1, skills);
        // A new fight gives the player the full pause before the first answer.
        answerIn = SecondsBetweenAnswers;
    }

    private void EndFight()
    {
        knight.Dispose();
        mage.Dispose();
    }

    private void Restart()
    {
        EndFight();
        BeginFight();
    }

    /// <summary>Now and then the mage uses a random skill that is ready.</summary>
    private void Answer()
    {
        // The pause runs in fight time: at speed 2 the 1.6 seconds pass in 0.8, and at speed 0 the
        // mage never strikes.
        answerIn -= Time.Delta * GameplayAbilitySystem.GAS.Speed;
        if (answerIn > 0 || knight.Health <= 0)
            return;
        // Reset before looking for a skill, so a turn with nothing ready is lost and the mage
        // waits the full pause again.
        answerIn = SecondsBetweenAnswers;
        string[] ready = [.. skills.Select(skill => skill.skill_name!).Where(mage.CanUse)];
        if (ready.Length > 0)
            mage.Use(ready[App.Random.Next(ready.Length)], knight);
    }
}
