namespace CustomRichText;

/// <summary>A link in a text.</summary>
/// <param name="Id">The number by which the game identifies the link.</param>
/// <param name="Name">The tag's first argument after the id.</param>
/// <param name="Param">The tag's second argument, if any.</param>
/// <param name="StartIndex">The index of the link's first character in the rewritten text.</param>
/// <param name="EndIndex">The index of its last character, inclusive.</param>
internal sealed record HrefInfo(int Id, string Name, string? Param, int StartIndex, int EndIndex)
{
    /// <summary>The click boxes, one for each line that the link spans.</summary>
    public List<Rect> Boxes { get; } = [];
}
