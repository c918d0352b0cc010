using Engine.Text;
using GAS.Runtime;
using QUON.Config;

namespace Outpost;

/// <summary>Uses a skill, and shows when that is possible again.</summary>
internal sealed class SkillButton
{
    public const float Height = 172;

    private readonly string skill;
    private readonly Button button;
    private readonly Bar rest;
    private readonly GroupAlpha dimmer;

    public SkillButton(Tiles parent, ConfPveSkill row, Action clicked)
    {
        skill = row.skill_name!;
        Stack frame = parent.Card();
        // Only the content fades, or the scenery would show through the card.
        Stack card = frame.Column(frame.Spacing);
        dimmer = card.SceneObject.Add<GroupAlpha>();
        Stack head = card.Row(Look.Gap / 2).Sized(0, 44);
        var icon = head.Fill<SpriteImage>("Icon").Sized(44, 44);
        icon.Sprite = Library.Icon(row.icon);
        icon.Color = Look.Gold;
        icon.TakesPointer = false;
        head.Text(skill).Growing().Style = TextStyle.Bold;
        card.Text(row.ap_cost > 0 ? $"{row.skill_desc}, {row.ap_cost} mana" : row.skill_desc!, Look.SmallSize, Look.QuietText);
        rest = card.Bar(Look.Gold).Sized(0, 10);
        button = frame.SceneObject.Add<Button>();
        button.DisabledColor = Color.White;
        button.Clicked.Add(clicked);
    }

    public void Show(Fighter fighter)
    {
        CooldownTimer cooldown = fighter.CooldownOf(skill);
        rest.Show(cooldown.Duration > 0 ? 1 - cooldown.TimeRemaining / cooldown.Duration : 1, "");
        button.Interactable = fighter.CanUse(skill);
        dimmer.Alpha = button.Interactable ? 1 : 0.55f;
    }
}
