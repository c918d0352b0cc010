namespace CustomRichText;

/// <summary>A link in a text.</summary>
/// <param name="Id">Which one it is for the game.</param>
/// <param name="Name">Its first parameter.</param>
/// <param name="Param">Its second parameter.</param>
/// <param name="StartIndex">Its first character.</param>
/// <param name="EndIndex">Its last character.</param>
internal sealed record HrefInfo(int Id, string Name, string? Param, int StartIndex, int EndIndex)
{
    /// <summary>What a click hits: a part for each line.</summary>
    public List<Rect> Boxes { get; } = [];
}
