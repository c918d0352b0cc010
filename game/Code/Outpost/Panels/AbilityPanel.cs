using Engine.Application;
using Engine.Text;
using GAS;
using QUON.Config;

namespace Outpost;

/// <summary>Two fighters. The player's hand is on the first one, the second one strikes back by itself.</summary>
public sealed class AbilityPanel : Panel
{
    private const float AnswerEvery = 1.6f;

    private readonly List<SkillButton> buttons = [];
    private ConfPveSkill[] skills = [];
    private SceneObject? field;
    private Fighter? knight, troll;
    private FighterCard? knightCard, trollCard;
    private Label? news;
    private float answerIn = AnswerEvery;

    public override void Build(Stack body)
    {
        skills = [.. Tables.Skills];
        Stack fighters = body.Row().Growing();
        knightCard = new FighterCard(fighters, Look.Blue);
        trollCard = new FighterCard(fighters, Look.Red);

        news = body.Text("", Look.TextSize, Look.Gold, TextAnchor.MiddleCenter);
        var tiles = body.Fill<Tiles>("Skills");
        (tiles.LeastWidth, tiles.Height) = (250, SkillButton.Height);
        foreach (ConfPveSkill skill in skills)
            buttons.Add(new SkillButton(tiles, skill, () => knight!.Use(skill.skill_name!, troll!)));

        Stack speed = body.Row();
        Label told = speed.Text("", Look.TextSize).Sized(240, 0);
        speed.Slider(0, 3, 1, ShowSpeed).Growing();
        speed.Button("New fight", Begin).Sized(260, 0);
        ShowSpeed(1);
        Begin();

        void ShowSpeed(float value)
        {
            GameplayAbilitySystem.GAS.Speed = value;
            told.Text = $"Speed {value:0.0}×";
        }
    }

    protected override void OnFrame()
    {
        Answer();
        knightCard!.Show(knight!);
        trollCard!.Show(troll!);
        foreach (SkillButton button in buttons)
            button.Show(knight!);
        news!.Text = troll!.Health <= 0 ? $"{troll.Name} is beaten!" : knight!.Health <= 0 ? $"{knight.Name} is beaten." : "";
    }

    protected override void OnDestroyed()
    {
        Destroy(field);
        GameplayAbilitySystem.GAS.Speed = 1;
    }

    private void Begin()
    {
        Destroy(field);
        field = new SceneObject("Fight");
        knight = new Fighter("Ser Aldous", field.Transform, skills);
        troll = new Fighter("Grum the Troll", field.Transform, skills);
    }

    /// <summary>Now and then the troll does whatever it can do.</summary>
    private void Answer()
    {
        answerIn -= Time.Delta * GameplayAbilitySystem.GAS.Speed;
        if (answerIn > 0 || knight!.Health <= 0)
            return;
        answerIn = AnswerEvery;
        string[] possible = [.. skills.Select(skill => skill.skill_name!).Where(troll!.CanUse)];
        if (possible.Length > 0)
            troll.Use(possible[App.Random.Next(possible.Length)], knight);
    }
}
