using QUON.Common;

namespace Client.Tests.Ui.Atlases;

public sealed class PackerTests
{
    [Fact]
    public void Rectangles_are_packed_with_padding_until_the_area_is_full()
    {
        var packer = new RectanglePacker(256, 256, 1);
        Assert.False(packer.HasNoUsedRectangle());
        IntegerRectangle first = packer.getRectangle(100, 100, "a")!;
        Assert.Equal((0, 0), (first.x, first.y));
        IntegerRectangle second = packer.getRectangle(100, 100, "b")!, third = packer.getRectangle(100, 100, "c")!;
        Assert.Equal("x0_y:101_width:100_height100_bottom:201_right100", second.ToString());
        Assert.Equal((101, 0), (third.x, third.y));
        Assert.Same(first, packer.getRectangle(5, 5, "a"));
        Assert.True(packer.HasNoUsedRectangle());
        first.isUsed = second.isUsed = third.isUsed = true;
        Assert.False(packer.HasNoUsedRectangle());

        packer.reset(2048, 2048, 1);
        Assert.False(first.isUsed);
        Assert.Empty(packer.GetRectangleMap());
        Assert.Null(packer.getRectangle(2049, 1, "d"));
        Assert.NotNull(packer.getRectangle(2048, 2048, "d"));
        Assert.Null(packer.getRectangle(1, 1, "e"));
    }

    [Fact]
    public void Random_rectangles_never_overlap_and_fill_most_of_the_area()
    {
        var random = new Random(7);
        for (int round = 0; round < 20; round++)
        {
            var packer = new RectanglePacker(256, 256, 1);
            for (int i = 0, misses = 0; misses < 30; i++)
            {
                if (packer.getRectangle(random.Next(4, 81), random.Next(4, 81), i.ToString()) == null)
                    misses++;
            }

            var covered = new bool[257, 257];
            int texels = 0;
            foreach (IntegerRectangle r in packer.GetRectangleMap().Values)
            {
                Assert.True(r.right <= 256 && r.bottom <= 256);
                texels += r.width * r.height;
                // Includes the one-texel padding on two sides.
                for (int x = r.x; x <= r.right; x++)
                {
                    for (int y = r.y; y <= r.bottom; y++)
                    {
                        Assert.False(covered[x, y]);
                        covered[x, y] = true;
                    }
                }
            }

            Assert.True(texels > 0.75 * 256 * 256, $"{texels / 655.36f} % used");
        }
    }
}
