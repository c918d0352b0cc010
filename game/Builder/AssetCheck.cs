using Engine.Animation;
using Engine.Audio;

namespace Builder;

/// <summary>Runs the engine's own decoders, so that a model or sound that the client would refuse fails the build instead.</summary>
internal static class AssetCheck
{
    public static void Check(SourceFile file)
    {
        if (file.Extension == ".glb")
            Decode(file, ModelFile.Read);
        else if (SoundFiles.IsSound(file.Extension))
            Decode(file, bytes => SoundFiles.Measure(file.Extension, bytes));
        else if (file.Extension == ".gltf")
            throw new ContentException($"{file.Path} can't be loaded: export the model as .glb, with all data in it.");
    }

    public static T Decode<T>(SourceFile file, Func<byte[], T> decode)
    {
        byte[] bytes = file.Read();
        try
        {
            return decode(bytes);
        }
        // The decoding libraries throw all kinds of exceptions on damaged files.
        catch (Exception e)
        {
            throw new ContentException($"{file.Path} can't be loaded: {e.Message.Split('\n')[0].Trim()}");
        }
    }
}
