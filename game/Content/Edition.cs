using Content.Pictures;

namespace Content;

/// <summary>One of the game's versions. There are two, so that an update can be watched.</summary>
/// <param name="Number">Rises with each; a folder "Edition" + number holds what the later one brings.</param>
/// <param name="Time">The hour at which the outpost is painted.</param>
public sealed record Edition(int Number, Daytime Time)
{
    public static readonly Edition First = new(1, Daytime.Night), Second = new(2, Daytime.Dawn);
}
