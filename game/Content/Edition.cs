using Content.Pictures;
using QUON.Config;

namespace Content;

/// <summary>One of the game's versions. There are two, so that an update can be watched.</summary>
/// <param name="Number">Rises with each; a folder "Edition" + number holds the files that the later one brings.</param>
/// <param name="Time">The hour at which the outpost is painted.</param>
/// <param name="Balance">What the version changes in the skill table.</param>
public sealed record Edition(int Number, Daytime Time, Action<ConfPveSkill> Balance)
{
    public static readonly Edition First = new(1, Daytime.Night, static _ => { });

    public static readonly Edition Second = new(2, Daytime.Dawn, static skill => skill.ap_cost = skill.skill_name == "Fireball" ? skill.ap_cost / 2 : skill.ap_cost);
}
