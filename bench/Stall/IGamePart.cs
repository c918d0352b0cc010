namespace Bench.Stall;

/// <summary>Something that goes on in a game. Its constructor sets it up.</summary>
internal interface IGamePart
{
    /// <summary>The game's own code for one frame.</summary>
    void Step(int frame);

    /// <summary>What has happened so far, as a check that the part really runs.</summary>
    string Summary { get; }
}
