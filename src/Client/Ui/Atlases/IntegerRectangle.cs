namespace QUON.Common;

/// <summary>A rectangle on an atlas page, in texels.</summary>
public sealed class IntegerRectangle
{
    public int x;
    public int y;
    public int width;
    public int height;
    public int right;
    public int bottom;
    /// <summary>The page index.</summary>
    public int index;
    /// <summary>Whether the image in this rectangle is still referenced.</summary>
    public bool isUsed;

    public IntegerRectangle(int x = 0, int y = 0, int width = 0, int height = 0) => Set(x, y, width, height);

    public void Recycle() => isUsed = false;

    public override string ToString() => $"x{x}_y:{y}_width:{width}_height{height}_bottom:{bottom}_right{right}";

    internal void Set(int x, int y, int width, int height)
    {
        this.x = x;
        this.y = y;
        this.width = width;
        this.height = height;
        (right, bottom) = (x + width, y + height);
    }
}
