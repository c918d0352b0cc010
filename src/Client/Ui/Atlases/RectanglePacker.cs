namespace QUON.Common;

/// <summary>Packs rectangles into an area. Free space is kept as maximal rectangles, which may overlap.</summary>
public sealed class RectanglePacker
{
    public const string VERSION = "1.3.0";

    private static readonly Stack<IntegerRectangle> spare = [];

    private readonly Dictionary<string, IntegerRectangle> placed = [];
    private readonly List<IntegerRectangle> freeAreas = [], newFreeAreas = [];
    private int width, padding;
    // The extent of the rectangles packed so far.
    private int packedWidth, packedHeight;

    public RectanglePacker(int width, int height, int padding) => reset(width, height, padding);

    /// <summary>Gets a rectangle from the pool. Its page index isn't reset.</summary>
    public static IntegerRectangle allocateRectangle(int x, int y, int width, int height)
    {
        if (!spare.TryPop(out IntegerRectangle? rectangle))
            return new IntegerRectangle(x, y, width, height);
        rectangle.Set(x, y, width, height);
        return rectangle;
    }

    public static void freeRectangle(IntegerRectangle rectangle)
    {
        ArgumentNullException.ThrowIfNull(rectangle);
        rectangle.isUsed = false;
        spare.Push(rectangle);
    }

    /// <summary>The packed rectangles by key.</summary>
    public Dictionary<string, IntegerRectangle> GetRectangleMap() => placed;

    /// <summary>Whether any packed rectangle is no longer in use.</summary>
    public bool HasNoUsedRectangle()
    {
        foreach (IntegerRectangle rectangle in placed.Values)
        {
            if (!rectangle.isUsed)
                return true;
        }

        return false;
    }

    /// <summary>Empties the area and returns all its rectangles to the pool.</summary>
    public void reset(int width, int height, int padding)
    {
        foreach (IntegerRectangle rectangle in placed.Values)
            freeRectangle(rectangle);
        placed.Clear();
        foreach (IntegerRectangle area in freeAreas)
            freeRectangle(area);
        freeAreas.Clear();
        (this.width, this.padding) = (width, padding);
        packedWidth = packedHeight = 0;
        freeAreas.Add(allocateRectangle(0, 0, width, height));
    }

    /// <summary>Returns the key's rectangle, packing a new one for an unknown key; null if there is no space.</summary>
    public IntegerRectangle? getRectangle(int width, int height, string key)
    {
        if (placed.TryGetValue(key, out IntegerRectangle? present))
            return present;
        int index = FindFreeArea(width, height);
        if (index < 0)
            return null;
        IntegerRectangle target = allocateRectangle(freeAreas[index].x, freeAreas[index].y, width, height);
        CutOut(target);
        placed.Add(key, target);
        packedWidth = Math.Max(packedWidth, target.right);
        packedHeight = Math.Max(packedHeight, target.bottom);
        return target;
    }

    /// <summary>The index of the leftmost free area that fits, or of one that fits exactly on its narrow side; -1 if none fits.</summary>
    private int FindFreeArea(int width, int height)
    {
        int result = -1, bestX = this.width + 1;
        for (int i = freeAreas.Count - 1; i >= 0; i--)
        {
            IntegerRectangle area = freeAreas[i];
            bool hasNeighbours = area.x < packedWidth || area.y < packedHeight;
            int w = hasNeighbours ? width + padding : width, h = hasNeighbours ? height + padding : height;
            if (area.x >= bestX || w > area.width || h > area.height)
                continue;
            result = i;
            if (w == area.width && area.width <= area.height && area.right < this.width || h == area.height && area.height <= area.width)
                break;
            bestX = area.x;
        }

        return result;
    }

    private void CutOut(IntegerRectangle target)
    {
        int touchRight = target.right + 1 + padding, touchBottom = target.bottom + 1 + padding;
        IntegerRectangle divider = padding == 0 ? target : allocateRectangle(target.x, target.y, target.width + padding, target.height + padding);
        for (int i = freeAreas.Count - 1; i >= 0; i--)
        {
            IntegerRectangle area = freeAreas[i];
            if (target.x >= area.right || touchRight <= area.x || target.y >= area.bottom || touchBottom <= area.y)
                continue;
            Divide(divider, area);
            RemoveAt(freeAreas, i);
        }

        if (divider != target)
            freeRectangle(divider);
        DropInnerAreas();
        freeAreas.AddRange(newFreeAreas);
        newFreeAreas.Clear();
    }

    /// <summary>Splits a free area into the parts that remain right of, left of, below and above the divider.</summary>
    private void Divide(IntegerRectangle divider, IntegerRectangle area)
    {
        int before = newFreeAreas.Count;
        AddFreeArea(divider.right, area.y, area.right - divider.right, area.height);
        AddFreeArea(area.x, area.y, divider.x - area.x, area.height);
        AddFreeArea(area.x, divider.bottom, area.width, area.bottom - divider.bottom);
        AddFreeArea(area.x, area.y, area.width, divider.y - area.y);
        if (newFreeAreas.Count == before && (divider.width < area.width || divider.height < area.height))
            newFreeAreas.Add(area);
        else
            freeRectangle(area);
    }

    private void AddFreeArea(int x, int y, int width, int height)
    {
        if (width > 0 && height > 0)
            newFreeAreas.Add(allocateRectangle(x, y, width, height));
    }

    private void DropInnerAreas()
    {
        for (int i = newFreeAreas.Count - 1; i >= 0; i--)
        {
            IntegerRectangle area = newFreeAreas[i];
            for (int j = newFreeAreas.Count - 1; j >= 0; j--)
            {
                IntegerRectangle other = newFreeAreas[j];
                if (i == j || area.x < other.x || area.y < other.y || area.right > other.right || area.bottom > other.bottom)
                    continue;
                freeRectangle(area);
                RemoveAt(newFreeAreas, i);
                break;
            }
        }
    }

    /// <summary>Removes an element by moving the last one into its slot.</summary>
    private static void RemoveAt(List<IntegerRectangle> areas, int index)
    {
        areas[index] = areas[^1];
        areas.RemoveAt(areas.Count - 1);
    }
}
