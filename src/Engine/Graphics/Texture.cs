using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A picture that shaders read; its first row is the bottom one.</summary>
public class Texture : EngineObject
{
    /// <summary>Image files with more pixels than this are refused.</summary>
    public const int MaxDecodedPixels = 8192 * 8192;

    private readonly CardFormat form;

    // Where the newest content is: in memory before it is drawn with, afterwards on the card. A copy read back is kept until the next change.
    private byte[]? texels;
    private bool isNewerInMemory;

    /// <summary>A new, transparent one; linear, clamped.</summary>
    public Texture(int width, int height, PixelFormat format = PixelFormat.Rgba8, bool mipmaps = false)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        (Width, Height, Format, HasMipmaps) = (width, height, format, mipmaps);
        form = CardFormat.Of(format);
    }

    /// <summary>A small white one.</summary>
    public static Texture White => Module<GraphicsState>.Current.White;

    /// <summary>The width in texels.</summary>
    public int Width { get; }
    /// <summary>The height in texels.</summary>
    public int Height { get; }
    /// <summary>What a texel holds.</summary>
    public PixelFormat Format { get; }
    /// <summary>What is read between texels.</summary>
    public Filter Filter { get; set; }
    /// <summary>What is read outside.</summary>
    public Wrap Wrap { get; set; }
    /// <summary>Added to the mipmap level: below 0 is sharper.</summary>
    public float MipBias { get; set; }

    /// <summary>Replaces all texels, the bottom row first.</summary>
    public void Write(ReadOnlySpan<Color32> pixels)
    {
        ThrowIfDestroyed();
        if (pixels.Length != Width * Height)
            throw new ArgumentException($"\"{Name}\" has {Width} × {Height} texels, not {pixels.Length}.", nameof(pixels));
        byte[] written = new byte[pixels.Length * form.Bytes];
        if (form.IsColor32)
        {
            MemoryMarshal.AsBytes(pixels).CopyTo(written);
        }
        else
        {
            for (int i = 0; i < pixels.Length; i++)
                form.Write(pixels[i], written.AsSpan(i * form.Bytes));
        }

        Replace(written);
    }

    /// <summary>All texels, the bottom row first.</summary>
    public Color32[] Read()
    {
        byte[] read = Texels();
        var pixels = new Color32[Width * Height];
        if (form.IsColor32 && !form.IsOpaque)
        {
            read.CopyTo(MemoryMarshal.AsBytes(pixels.AsSpan()));
            return pixels;
        }

        for (int i = 0; i < pixels.Length; i++)
            pixels[i] = form.Read(read.AsSpan(i * form.Bytes)).To32();
        return pixels;
    }

    /// <summary>The colour at a point from (0, 0), bottom left, to (1, 1), mixed from the nearest texels.</summary>
    public Color Sample(float u, float v)
    {
        byte[] read = Texels();
        float x = Math.Clamp(u * Width - 0.5f, 0, Width - 1), y = Math.Clamp(v * Height - 0.5f, 0, Height - 1);
        int left = (int)x, bottom = (int)y, right = Math.Min(left + 1, Width - 1), top = Math.Min(bottom + 1, Height - 1);
        Color below = Color.Lerp(At(left, bottom), At(right, bottom), x - left);
        Color above = Color.Lerp(At(left, top), At(right, top), x - left);
        return Color.Lerp(below, above, y - bottom);

        Color At(int column, int row) => form.Read(read.AsSpan((row * Width + column) * form.Bytes));
    }

    /// <summary>The picture as a PNG file.</summary>
    public byte[] ToPng() => Pictures.ToPng(Width, Height, MemoryMarshal.AsBytes(Read().AsSpan()).ToArray());

    /// <summary>Makes one from a PNG or JPEG file; null when it is damaged or too large.</summary>
    public static Texture? Decode(byte[] image)
    {
        ArgumentNullException.ThrowIfNull(image);
        try
        {
            return Of(Pictures.Decode(image));
        }
        catch (InvalidDataException e)
        {
            Log.Error(e.Message);
            return null;
        }
    }

    /// <summary>Decodes a PNG or JPEG file on a worker thread. The caller owns the texture; it is null when the file is damaged or too large.</summary>
    /// <param name="maxPixels">A lower size limit, for files from an untrusted source.</param>
    /// <param name="source">Names the file in the error.</param>
    public static Loading<Texture> DecodeAsync(byte[] image, int maxPixels = MaxDecodedPixels, string? source = null)
    {
        ArgumentNullException.ThrowIfNull(image);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(maxPixels, MaxDecodedPixels);
        var loading = new Loading<Texture>(DestroyNow);
        ThreadPool.QueueUserWorkItem(_ =>
        {
            try
            {
                var picture = Pictures.Decode(image, maxPixels);
                MainThread.Post(() => loading.End(Of(picture)));
            }
            catch (Exception e)
            {
                string error = source == null ? e.Message : $"{source} can't be read: {e.Message}";
                Log.Error(error);
                MainThread.Post(() => loading.End(null, error));
            }
        });
        return loading;
    }

    /// <summary>A copy of what was drawn into a part of a target; null stands for the screen.</summary>
    public static Texture ReadBack(TargetTexture? source, IntRect area)
    {
        var copy = new Texture(area.Width, area.Height);
        Texture from = source != null ? source : Module<GraphicsState>.Current.Surface;
        Color32[] pixels = from.Read(), part = new Color32[area.Width * area.Height];
        int left = Math.Max(0, area.X), right = Math.Min(from.Width, area.X + area.Width);
        for (int y = Math.Max(0, area.Y); y < Math.Min(from.Height, area.Y + area.Height) && left < right; y++)
            pixels.AsSpan(y * from.Width + left, right - left).CopyTo(part.AsSpan((y - area.Y) * area.Width + left - area.X));
        copy.Write(part);
        return copy;
    }

    /// <summary>One with the content of a picture file.</summary>
    internal static Texture Of((int Width, int Height, byte[] Texels) picture, bool mipmaps = false)
    {
        var texture = new Texture(picture.Width, picture.Height, mipmaps: mipmaps);
        texture.Replace(picture.Texels);
        return texture;
    }

    /// <summary>One that holds only opacity, a byte for each texel: shaders read it as white with that opacity.</summary>
    internal static Texture OfOpacity(int width, int height) => new(width, height, PixelFormat.R8) { IsOpacity = true };

    /// <summary>Whether its one channel is read as the opacity of white.</summary>
    internal bool IsOpacity { get; private init; }

    internal bool HasMipmaps { get; }

    private protected GlTexture? OnCard { get; set; }

    /// <summary>The format in which the GPU holds the texels.</summary>
    private protected virtual PixelFormat StoredFormat => Format;

    /// <summary>Whether texels that were read back stay true until the next writing.</summary>
    private protected virtual bool KeepsCopy => true;

    /// <summary>Replaces a part with texels as they are in memory, of an opacity texture a byte for each; the bottom row first.</summary>
    internal void WritePart(IntRect area, ReadOnlySpan<byte> part)
    {
        ThrowIfDestroyed();
        if (Module<GraphicsState>.Current.Card is { } card)
        {
            Take(card).Write(area, part);
            texels = null;
            return;
        }

        int row = area.Width * form.Bytes;
        byte[] all = Texels();
        for (int y = 0; y < area.Height; y++)
            part.Slice(y * row, row).CopyTo(all.AsSpan(((area.Y + y) * Width + area.X) * form.Bytes));
        Replace(all);
    }

    /// <summary>Replaces all texels with others in the form that they have in memory; the array belongs to the texture from now on.</summary>
    internal void Replace(byte[] written)
    {
        texels = written;
        isNewerInMemory = true;
    }

    /// <summary>Its texture on the card, with the newest content.</summary>
    internal GlTexture Take(GlDevice card)
    {
        if (OnCard == null)
        {
            OnCard = new(card, Width, Height, StoredFormat, HasMipmaps, IsOpacity);
            isNewerInMemory = texels != null || this is not TargetTexture;
            if (!isNewerInMemory)
                card.Clear(OnCard);
        }

        if (isNewerInMemory)
        {
            OnCard.Write(new(0, 0, Width, Height), texels ?? Blank());
            isNewerInMemory = false;
            texels = null;
        }

        OnCard.SetSampling(Filter, Wrap, MipBias);
        return OnCard;
    }

    /// <summary>Something was drawn into it.</summary>
    private protected void ForgetMemory()
    {
        texels = null;
        isNewerInMemory = false;
    }

    internal override void Remove()
    {
        base.Remove();
        texels = null;
        OnCard?.Dispose();
        OnCard = null;
    }

    internal override EngineObject CopyAsset()
    {
        var copy = new Texture(Width, Height, Format, HasMipmaps) { Name = Name + "(Clone)", Filter = Filter, Wrap = Wrap, MipBias = MipBias, IsOpacity = IsOpacity };
        copy.Replace([.. Texels()]);
        return copy;
    }

    /// <summary>Texels that nobody has written: transparent, or as far away as can be.</summary>
    private byte[] Blank()
    {
        byte[] blank = new byte[Width * Height * form.Bytes];
        if (form.IsDepth)
            MemoryMarshal.Cast<byte, float>(blank.AsSpan()).Fill(1);
        return blank;
    }

    private byte[] Texels()
    {
        ThrowIfDestroyed();
        if (texels != null)
            return texels;
        byte[] read = Blank();
        OnCard?.Read(read);
        if (KeepsCopy)
            texels = read;
        return read;
    }
}

/// <summary>What a texel holds.</summary>
public enum PixelFormat
{
    /// <summary>Four bytes.</summary>
    Rgba8,
    /// <summary>Three bytes, opaque.</summary>
    Rgb8,
    /// <summary>16 bits where memory is short, opaque.</summary>
    Rgb565,
    /// <summary>One byte.</summary>
    R8,
    /// <summary>One half float.</summary>
    R16Float,
    /// <summary>Three small floats in 32 bits.</summary>
    Rg11B10Float,
    /// <summary>Four half floats.</summary>
    Rgba16Float,
    /// <summary>Depth in 16 bits.</summary>
    Depth16,
    /// <summary>Depth in 24 bits.</summary>
    Depth24,
    /// <summary>Depth that shaders compare with.</summary>
    ShadowDepth,
    /// <summary>One 32-bit float.</summary>
    R32Float,
}

/// <summary>What is read between texels.</summary>
public enum Filter
{
    /// <summary>A mix of the nearest.</summary>
    Linear,
    /// <summary>The nearest.</summary>
    Point,
}

/// <summary>What is read outside of a texture.</summary>
public enum Wrap
{
    /// <summary>The edge.</summary>
    Clamp,
    /// <summary>The texture again.</summary>
    Repeat,
}
