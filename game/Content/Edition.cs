using Content.Pictures;
using QUON.Config;

namespace Content;

/// <summary>One of the game's versions. There are two, so that an update can be watched.</summary>
/// <param name="Number">Counts from 1; the folder "Edition" + number holds the files that this version replaces.</param>
/// <param name="Time">The time of day of the background image.</param>
/// <param name="Balance">What the version changes in the skill table.</param>
public sealed record Edition(int Number, Daytime Time, Action<ConfPveSkill> Balance)
{
    public static readonly Edition First = new(1, Daytime.Night, static _ => { });

    public static readonly Edition Second =
        new(2, Daytime.Dawn, static skill => skill.ap_cost = skill.skill_name == "Fireball" ? skill.ap_cost / 2 : skill.ap_cost);
}
