using Engine.Audio;

namespace Outpost;

/// <summary>Three sounds on three tracks of the mixer, with a wall that can be put between them and the listener.</summary>
public sealed class SoundPanel : Panel
{
    private const float Silence = -80, OpenAir = 22000, ThickWall = 250;

    private static readonly (string Title, string Name, bool Loops)[] sounds = [("Bell", "bell", false), ("Drum", "drum", false), ("Harp", "harp", true)];

    private Mixer? mixer;

    public override void Build(Stack body)
    {
        mixer = Library.Sound<Mixer>("outpost");
        Stack sides = body.Sides().Growing();
        Stack play = sides.Card("Play").Growing();
        for (int i = 0; i < sounds.Length; i++)
        {
            AudioEmitter emitter = MakeEmitter($"Track{i + 1}", sounds[i].Name, sounds[i].Loops);
            play.Button(sounds[i].Title, () =>
            {
                if (emitter is { Loop: true, IsPlaying: true })
                    emitter.Stop();
                else
                    emitter.Play();
            });
        }

        Stack mix = sides.Card("Mix").Growing();
        Label volume = mix.Text("");
        mix.Slider(-40, 0, 0, SetVolume);
        Label wall = mix.Text("");
        mix.Slider(0, 1, 0, SetWall);
        SetVolume(0);
        SetWall(0);

        void SetVolume(float decibels)
        {
            mixer?.Set("Master", decibels <= -40 ? Silence : decibels);
            volume.Text = $"Volume   {decibels:0} dB";
        }

        void SetWall(float thickness)
        {
            for (int i = 1; i <= sounds.Length; i++)
            {
                mixer?.Set("Track" + i, thickness > 0 ? Silence : 0);
                mixer?.Set($"Track{i}_Effect", thickness > 0 ? 0 : Silence);
            }

            mixer?.Set("Effect_LowPass", OpenAir * MathF.Pow(ThickWall / OpenAir, thickness));
            wall.Text = thickness > 0 ? $"Behind a wall of {thickness * 100:0} cm" : "In the open air";
        }
    }

    private AudioEmitter MakeEmitter(string track, string sound, bool loops)
    {
        var emitter = new SceneObject(sound, Transform).Add<AudioEmitter>();
        emitter.PlayOnActivation = false;
        emitter.Clip = Library.Sound<SoundClip>(sound);
        emitter.Output = mixer?.FindGroups(track).FirstOrDefault();
        emitter.Loop = loops;
        return emitter;
    }
}
