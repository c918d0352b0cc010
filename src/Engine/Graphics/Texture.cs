using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A 2D texture. Rows are stored bottom first.</summary>
public class Texture : EngineObject
{
    /// <summary>Image files with more pixels than this are refused.</summary>
    public const int MaxDecodedPixels = 8192 * 8192;

    private readonly GlFormat glFormat;

    // The CPU copy: content waiting for upload, or a readback cached until the next change.
    private byte[]? texels;
    private bool needsUpload;

    /// <summary>Creates a transparent texture with linear filtering and clamped edges. The caller owns it.</summary>
    public Texture(int width, int height, PixelFormat format = PixelFormat.Rgba8, bool mipmaps = false)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        Width = width;
        Height = height;
        Format = format;
        HasMipmaps = mipmaps;
        glFormat = GlFormat.Of(format);
    }

    /// <summary>A small, shared white texture.</summary>
    public static Texture White => Module<GraphicsState>.Current.White;

    /// <summary>The width in texels.</summary>
    public int Width { get; }
    /// <summary>The height in texels.</summary>
    public int Height { get; }
    public PixelFormat Format { get; }
    /// <summary>How the texture is sampled between texels.</summary>
    public Filter Filter { get; set; }
    /// <summary>How coordinates outside 0 to 1 are sampled.</summary>
    public Wrap Wrap { get; set; }
    /// <summary>Added to the mipmap level: below 0 is sharper.</summary>
    public float MipBias { get; set; }

    /// <summary>Replaces all texels, bottom row first. Throws when the count doesn't match the texture's size.</summary>
    public void Write(ReadOnlySpan<Color32> pixels)
    {
        ThrowIfDestroyed();
        if (pixels.Length != Width * Height)
            throw new ArgumentException($"\"{Name}\" has {Width} × {Height} texels, not {pixels.Length}.", nameof(pixels));
        byte[] written = new byte[pixels.Length * glFormat.Bytes];
        if (glFormat.IsColor32)
        {
            MemoryMarshal.AsBytes(pixels).CopyTo(written);
        }
        else
        {
            for (int i = 0; i < pixels.Length; i++)
                glFormat.Write(pixels[i], written.AsSpan(i * glFormat.Bytes));
        }

        Replace(written);
    }

    /// <summary>Returns a copy of all texels, bottom row first. Reading back from the GPU stalls the frame.</summary>
    public Color32[] Read()
    {
        byte[] read = Texels();
        var pixels = new Color32[Width * Height];
        if (glFormat.IsColor32 && !glFormat.IsOpaque)
        {
            read.CopyTo(MemoryMarshal.AsBytes(pixels.AsSpan()));
            return pixels;
        }

        for (int i = 0; i < pixels.Length; i++)
            pixels[i] = glFormat.Read(read.AsSpan(i * glFormat.Bytes)).To32();
        return pixels;
    }

    /// <summary>Samples the texture bilinearly on the CPU; (0, 0) is the bottom left and (1, 1) the top right.</summary>
    public Color Sample(float u, float v)
    {
        byte[] read = Texels();
        float x = Math.Clamp(u * Width - 0.5f, 0, Width - 1), y = Math.Clamp(v * Height - 0.5f, 0, Height - 1);
        int left = (int)x, bottom = (int)y, right = Math.Min(left + 1, Width - 1), top = Math.Min(bottom + 1, Height - 1);
        Color below = Color.Lerp(At(left, bottom), At(right, bottom), x - left);
        Color above = Color.Lerp(At(left, top), At(right, top), x - left);
        return Color.Lerp(below, above, y - bottom);

        Color At(int column, int row) => glFormat.Read(read.AsSpan((row * Width + column) * glFormat.Bytes));
    }

    /// <summary>Encodes the texture as a PNG file.</summary>
    public byte[] ToPng() => ImageCodec.ToPng(Width, Height, MemoryMarshal.AsBytes(Read().AsSpan()).ToArray());

    /// <summary>Decodes a PNG or JPEG file. The caller owns the texture. Logs an error and returns null when the file is damaged or too large.</summary>
    public static Texture? Decode(byte[] image)
    {
        ArgumentNullException.ThrowIfNull(image);
        try
        {
            return Of(ImageCodec.Decode(image, upright: true));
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
                var decoded = ImageCodec.Decode(image, maxPixels, upright: true);
                MainThread.Post(() => loading.End(Of(decoded)));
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

    /// <summary>Copies an area of a render target, or of the screen when that is null, into a new texture that the caller owns.</summary>
    public static Texture ReadBack(TargetTexture? source, IntRect area)
    {
        var copy = new Texture(area.Width, area.Height);
        Texture from = source.OrNull() ?? Module<GraphicsState>.Current.Surface;
        Color32[] pixels = from.Read(), part = new Color32[area.Width * area.Height];
        int left = Math.Max(0, area.X), right = Math.Min(from.Width, area.X + area.Width);
        for (int y = Math.Max(0, area.Y); y < Math.Min(from.Height, area.Y + area.Height) && left < right; y++)
            pixels.AsSpan(y * from.Width + left, right - left).CopyTo(part.AsSpan((y - area.Y) * area.Width + left - area.X));
        copy.Write(part);
        return copy;
    }

    /// <summary>Creates a texture from a decoded image, taking ownership of its array.</summary>
    internal static Texture Of((int Width, int Height, byte[] Texels) image, bool mipmaps = false)
    {
        var texture = new Texture(image.Width, image.Height, mipmaps: mipmaps);
        texture.Replace(image.Texels);
        return texture;
    }

    /// <summary>Creates an alpha-only texture with one byte per texel, which shaders sample as white with that alpha.</summary>
    internal static Texture CreateAlphaOnly(int width, int height) => new(width, height, PixelFormat.R8) { IsAlphaOnly = true };

    /// <summary>True when the single channel is sampled as alpha, with white as the colour.</summary>
    internal bool IsAlphaOnly { get; private init; }

    internal bool HasMipmaps { get; }

    private protected GlTexture? GpuTexture { get; set; }

    /// <summary>The format in which the GPU holds the texels.</summary>
    private protected virtual PixelFormat StoredFormat => Format;

    /// <summary>Whether a readback can be cached until the next write.</summary>
    private protected virtual bool CachesReadback => true;

    /// <summary>Replaces an area with raw texels in the format's CPU layout, bottom row first.</summary>
    internal void WritePart(IntRect area, ReadOnlySpan<byte> part)
    {
        ThrowIfDestroyed();
        if (Module<GraphicsState>.Current.Device is { } device)
        {
            GetGpuTexture(device).Write(area, part);
            texels = null;
            return;
        }

        int row = area.Width * glFormat.Bytes;
        byte[] all = Texels();
        for (int y = 0; y < area.Height; y++)
            part.Slice(y * row, row).CopyTo(all.AsSpan(((area.Y + y) * Width + area.X) * glFormat.Bytes));
        Replace(all);
    }

    /// <summary>Replaces all texels with raw ones in the format's CPU layout, taking ownership of the array.</summary>
    internal void Replace(byte[] written)
    {
        texels = written;
        needsUpload = true;
    }

    /// <summary>Returns the GPU texture, after creating it and uploading pending texels and sampler settings as needed.</summary>
    internal GlTexture GetGpuTexture(GlDevice device)
    {
        if (GpuTexture == null)
        {
            GpuTexture = new(device, Width, Height, StoredFormat, HasMipmaps, IsAlphaOnly);
            needsUpload = texels != null || this is not TargetTexture;
            if (!needsUpload)
                device.Clear(GpuTexture);
        }

        if (needsUpload)
        {
            GpuTexture.Write(new(0, 0, Width, Height), texels ?? Blank());
            needsUpload = false;
            texels = null;
        }

        GpuTexture.SetSampling(Filter, Wrap, MipBias);
        return GpuTexture;
    }

    /// <summary>Drops the CPU copy, including texels that were not uploaded yet.</summary>
    private protected void DropCpuCopy()
    {
        texels = null;
        needsUpload = false;
    }

    internal override void Remove()
    {
        base.Remove();
        texels = null;
        GpuTexture?.Dispose();
        GpuTexture = null;
    }

    internal override EngineObject CopyAsset()
    {
        var copy = new Texture(Width, Height, Format, HasMipmaps)
        {
            Name = Name + "(Clone)",
            Filter = Filter,
            Wrap = Wrap,
            MipBias = MipBias,
            IsAlphaOnly = IsAlphaOnly,
        };
        copy.Replace([.. Texels()]);
        return copy;
    }

    /// <summary>The initial texels: transparent, or the far plane for a depth format.</summary>
    private byte[] Blank()
    {
        byte[] blank = new byte[Width * Height * glFormat.Bytes];
        if (glFormat.IsDepth)
            MemoryMarshal.Cast<byte, float>(blank.AsSpan()).Fill(1);
        return blank;
    }

    private byte[] Texels()
    {
        ThrowIfDestroyed();
        if (texels != null)
            return texels;
        byte[] read = Blank();
        GpuTexture?.Read(read);
        if (CachesReadback)
            texels = read;
        return read;
    }
}

/// <summary>The storage format of a texture's texels.</summary>
public enum PixelFormat
{
    /// <summary>8 bits each for red, green, blue and alpha.</summary>
    Rgba8,
    /// <summary>8 bits each for red, green and blue; no alpha.</summary>
    Rgb8,
    /// <summary>16-bit colour without alpha. Stored like <see cref="Rgb8"/> on desktop GPUs.</summary>
    Rgb565,
    /// <summary>One 8-bit channel.</summary>
    R8,
    /// <summary>One half-float channel.</summary>
    R16Float,
    /// <summary>Three float channels packed into 32 bits.</summary>
    Rg11B10Float,
    /// <summary>Four half-float channels.</summary>
    Rgba16Float,
    /// <summary>16-bit depth.</summary>
    Depth16,
    /// <summary>24-bit depth.</summary>
    Depth24,
    /// <summary>Depth for shadow maps, sampled with a comparison.</summary>
    ShadowDepth,
    /// <summary>One 32-bit float channel.</summary>
    R32Float,
}

/// <summary>How a texture is sampled between texels.</summary>
public enum Filter
{
    /// <summary>Interpolates between the nearest texels.</summary>
    Linear,
    /// <summary>Takes the nearest texel.</summary>
    Point,
}

/// <summary>How a texture is sampled outside the coordinates 0 to 1.</summary>
public enum Wrap
{
    /// <summary>Extends the edge texels.</summary>
    Clamp,
    /// <summary>Tiles the texture.</summary>
    Repeat,
}
