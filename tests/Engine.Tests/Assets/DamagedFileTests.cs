using System.Buffers.Binary;
using System.Diagnostics;
using System.IO.Hashing;
using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Text;
using SkiaSharp;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Assets;

/// <summary>Files that once hung a decoder or made it allocate gigabytes.</summary>
public sealed class DamagedFileTests : IDisposable
{
    private const int ToneFrames = 4410;

    private static readonly Dictionary<string, byte[]> encoded = [];

    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(".png", 16000, "too large")]
    [InlineData(".png", 8000, "can't hold 8000 × 8000")]
    [InlineData(".jpg", 65000, "too large")]
    [InlineData(".jpg", 8000, "can't hold 8000 × 8000")]
    public void An_image_with_a_false_size_is_refused(string extension, int side, string reason)
    {
        byte[] file = Encode(extension, "color=size=16x16:rate=1:duration=1");
        if (extension == ".png")
        {
            BinaryPrimitives.WriteInt64BigEndian(file.AsSpan(16), (long)side << 32 | (uint)side);
            BinaryPrimitives.WriteUInt32BigEndian(file.AsSpan(29), Crc32.HashToUInt32(file.AsSpan(12..29)));
        }
        else
        {
            BinaryPrimitives.WriteInt32BigEndian(file.AsSpan(file.AsSpan().IndexOf<byte>([0xFF, 0xC0]) + 5), side << 16 | side);
        }

        AssertRefused(Open(("a" + extension, file)), reason);
    }

    [Theory]
    [InlineData(".gif", "GIF89a", 6, "401F401F")]
    [InlineData(".bmp", "BM", 18, "401F0000401F0000")]
    public void An_image_of_another_format_with_a_false_size_is_refused(string extension, string marker, int offset, string hex) =>
        AssertRefused(Open(("a.png", Patch(Encode(extension, "color=size=16x16:rate=1:duration=1"), marker, offset, hex))), "can't hold 8000 × 8000");

    [Fact]
    public void An_RF64_sound_with_a_false_size_table_is_refused()
    {
        byte[] wave = Tone(".wav");
        byte[] sizes = [.. MemoryMarshal.AsBytes<long>([wave.Length + 28, 2 * ToneFrames, ToneFrames]), 0, 0, 0, 0];
        byte[] file = [.. "RF64"u8, 255, 255, 255, 255, .. "WAVEds64"u8, 28, 0, 0, 0, .. sizes, .. wave[12..]];
        Assert.Equal(ToneFrames, AudioAssets.Decoders[".wav"](file).Frames);
        AssertRefused(Open(("a.wav", Patch(file, "ds64", 4, "0000007F"))), "longer than the file");
    }

    [Theory]
    [InlineData(".wav", "fmt ", 10, "0263", "25346 channels")]
    [InlineData(".wav", "fmt ", 10, "0300", "header is damaged")]
    [InlineData(".wav", "fmt ", 12, "00000000", "sample rate is 0")]
    [InlineData(".wav", "data", 4, "01000000", "no sound")]
    [InlineData(".mp3", "ID3", 6, "7F", "tag is longer than the file")]
    public void A_sound_with_a_false_header_is_refused(string extension, string marker, int offset, string hex, string reason) =>
        AssertRefused(Open(("a" + extension, Patch(Tone(extension), marker, offset, hex))), reason);

    [Theory]
    [InlineData("0100000000000000")]
    [InlineData("3A0C000000000000")]
    public void An_ogg_file_that_states_an_end_before_its_last_packet_is_decoded(string end)
    {
        byte[] file = Tone(".ogg");
        Convert.FromHexString(end).CopyTo(file, file.AsSpan().LastIndexOf("OggS"u8) + 6);
        Span<byte> page = file.AsSpan(file.AsSpan().LastIndexOf("OggS"u8));
        BinaryPrimitives.WriteUInt32LittleEndian(page[22..], OggEnd.Checksum(page));
        Assert.InRange(AudioAssets.Decoders[".ogg"](file).Frames, 1, 2 * ToneFrames);
    }

    [Fact]
    public void An_ogg_file_is_trimmed_to_its_length_and_its_pages_are_checked()
    {
        byte[] file = Tone(".ogg");
        Assert.Equal(ToneFrames, AudioAssets.Decoders[".ogg"](file).Frames);
        Assert.Throws<InvalidDataException>(() => SoundFiles.Measure(".ogg", file[..^1]));
        file[^1] ^= 1;
        AssertRefused(Open(("a.ogg", file)), "checksum");
    }

    [Fact]
    public void A_cover_that_a_converter_has_put_into_an_ogg_file_as_a_film_is_passed_over()
    {
        byte[] cover = [.. "OggS"u8, 0, 2, .. new byte[8], 1, .. new byte[11], 1, 42, 0x80, .. "theora"u8, .. new byte[35]];
        BinaryPrimitives.WriteUInt32LittleEndian(cover.AsSpan(22), OggEnd.Checksum(cover));
        Assert.Equal(ToneFrames, AudioAssets.Decoders[".ogg"]([.. cover, .. Tone(".ogg"), .. cover]).Frames);
    }

    [Theory]
    [InlineData(24, "0000007F", "content is damaged")]
    [InlineData(20, "0000007F0000007F", "length is impossible")]
    public void A_bundle_entry_with_a_false_length_is_refused(int offset, string hex, string reason)
    {
        string text = new('a', 100_000);
        byte[] file = File.ReadAllBytes(Content.Write(Folders.Temporary, "a.bundle", ("a.txt", text)));
        Assert.Equal(text, Bundle.Open([.. file])!.Load<TextAsset>("a.txt")!.Text);
        AssertRefused(Bundle.Open(Patch(file, "PK\u0001\u0002", offset, hex))!, reason);
    }

    [Fact]
    public void A_shader_with_endless_copies_is_refused() => AssertRefused(
        Open(("a.shader", """{ "name": "A", "passes": [ { "vertex": "a.glsl", "fragment": "a.glsl", "copies": 100000000 } ] }"""), ("a.glsl", "")), "copies");

    [Fact]
    public void A_shader_whose_includes_keep_doubling_is_refused()
    {
        Bundle bundle = Open([("a.shader", """{ "name": "A", "passes": [ { "vertex": "0", "fragment": "0" } ] }"""), ("40", new string(' ', 10_000)),
            .. Enumerable.Range(0, 40).Select(level => ($"{level}", (object)$"#include {level + 1}\n#include {level + 1}"))]);
        Assert.Null(bundle.Load<Shader>("a.shader"));
        Assert.Contains("includes expand", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Oversized_glyphs_are_left_out_and_reported_once()
    {
        using SKTypeface typeface = SKTypeface.FromFamilyName("WenQuanYi Micro Hei");
        using SKData data = SKData.Create(typeface.OpenStream());
        // The "head" table's units per em, found by its magic number, become 16: every glyph grows some hundred times.
        Font font = Open(("a.ttf", Patch(data.ToArray(), "\u005F\u000F\u003C\u00F5", 6, "0010"))).Load<Font>("a.ttf")!;
        int side = Module<FontLibrary>.Current.Atlas.Texture.Width;
        font.Prepare("AW", 100);
        Assert.Contains("far larger than the font size", Assert.Single(host.Entries).Text);
        Assert.Equal(side, Module<FontLibrary>.Current.Atlas.Texture.Width);
    }

    private static byte[] Tone(string extension) => Encode(extension, "sine=duration=0.1");

    private static byte[] Encode(string extension, string source)
    {
        if (!encoded.TryGetValue(extension, out byte[]? file))
        {
            string path = Folders.Temporary + "/encoded" + extension;
            using Process encoder = Process.Start("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", source, path]);
            encoder.WaitForExit();
            encoded[extension] = file = File.ReadAllBytes(path);
        }

        return [.. file];
    }

    /// <summary>Overwrites bytes at an offset from a marker.</summary>
    private static byte[] Patch(byte[] file, string marker, int offset, string hex)
    {
        int found = file.AsSpan().IndexOf(System.Text.Encoding.Latin1.GetBytes(marker));
        Assert.NotEqual(-1, found);
        Convert.FromHexString(hex).CopyTo(file, found + offset);
        return file;
    }

    private static (EngineObject? Asset, long Allocated) Load(Bundle bundle)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        EngineObject? asset = bundle.Load<EngineObject>(bundle.Paths[0]);
        return (asset, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private void AssertRefused(Bundle bundle, string reason)
    {
        var (asset, allocated) = Load(bundle);
        Assert.Null(asset);
        Assert.Contains(reason, Assert.Single(host.Entries).Text);
        Assert.InRange(allocated, 0, 8 << 20);
    }
}
