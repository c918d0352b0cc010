namespace Tovin.NuvoAudio.Data;

/// <summary>How a sound with several clips picks the one to play.</summary>
public enum MulticlipsPlayMode
{
    /// <summary>Always the first clip.</summary>
    Single,

    /// <summary>One after the other.</summary>
    Sequence,

    /// <summary>At random, by weight.</summary>
    Random,

    /// <summary>At random, without repeating a clip until all have played.</summary>
    Shuffle,

    /// <summary>The last clip whose weight does not exceed the play's velocity.</summary>
    Velocity,

    /// <summary>An intro, a loop, and an ending that plays when the sound is stopped.</summary>
    Chained,
}
