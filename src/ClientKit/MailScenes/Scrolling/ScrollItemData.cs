namespace CustomScrollR;

/// <summary>Base record of one entry in a recycling list.</summary>
public class ScrollItemData(int id)
{
    /// <summary>The record's index in its list.</summary>
    public int mId = id;
}
