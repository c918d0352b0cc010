using Engine.Text;
using GAS.Runtime;

namespace Outpost;

/// <summary>Shows a fighter's attributes, tags and active effects.</summary>
internal sealed class FighterCard
{
    private const float TagLineHeight = 30;

    private readonly Label name, attack, effects, tags;
    private readonly Bar health, mana;

    public FighterCard(Component parent, Color color)
    {
        Stack card = parent.Card().Growing();
        name = card.Text("", Look.HeadSize, color);
        name.Style = TextStyle.Bold;
        health = card.Bar(Look.Red);
        mana = card.Bar(Look.Blue);
        attack = card.Text("", Look.SmallSize, Look.QuietText);
        effects = card.Scroll().Text("", Look.SmallSize, anchor: TextAnchor.UpperLeft);
        effects.Transform.Parent!.Parent!.Growing(minHeight: 60);
        // Of a fixed height and below the list, which would otherwise jump with every tag.
        tags = card.Text("", Look.SmallSize, Look.Violet, TextAnchor.LowerLeft).Sized(0, 2 * TagLineHeight);
    }

    public void Show(Fighter fighter)
    {
        name.Text = fighter.Name;
        health.Show(fighter.Health / Fighter.MaxHealth, $"{fighter.Health:0} health");
        mana.Show(fighter.Mana / Fighter.MaxMana, $"{fighter.Mana:0} mana");
        attack.Text = $"Hits for {fighter.Attack:0}";
        tags.Text = string.Join("   ", fighter.Tags.Select(tag => tag.ShortName));
        effects.Text = string.Join('\n', fighter.Effects.Select(Describe));
    }

    private static string Describe(GameplayEffectSpec effect)
    {
        string count = effect.StackCount > 1 ? $" ×{effect.StackCount}" : "";
        string left = effect.DurationRemaining < 0 ? "always" : $"{effect.DurationRemaining:0.0} s";
        return $"{effect.GameplayEffect.GameplayEffectName}{count}   {Look.In(Look.QuietText, left)}";
    }
}
