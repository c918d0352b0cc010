using Engine.Hosting;

namespace Audio.Tests;

/// <summary>Random calls, with callbacks that throw, call back in, destroy clips, recycle players and replace the sound manager.</summary>
public sealed class RandomCallTests : AudioTest
{
    private const int Calls = 10_000, MaxDepth = 3;
    private const string Failure = "A callback fails.";

    private static readonly float[] Fades = [-1, 0, 0, 0.01f, 0.05f, 0.3f];
    private static readonly float[] Frames = [0.0005f, 0.002f, 0.008f, 0.016f, 0.1f];
    private static readonly NuvoAudioType[] Types = [NuvoAudioType.Music, NuvoAudioType.SFX, NuvoAudioType.UI | NuvoAudioType.SFX, NuvoAudioType.All];
    private static readonly string[] Ids = ["click", "steps", "hum", "drone", "wind", "engine", "short chain", "delayed", "tune", "theme", "suite"];

    private static readonly string[] ExpectedWarnings =
        ["Invalid operation. The audio player", "You have reached the limit", "You have used up", "One of the plays", "Effect ", "No effects to remove",
         "InvalidOperationException: " + Failure];

    private readonly Queue<IAudioPlayer> endedPlays = [];
    private readonly IAudioPlayer[] handles = [.. Enumerable.Repeat(Empty.AudioPlayer, 12)];
    private readonly SceneObject?[] targets = new SceneObject?[2];
    private readonly DefaultPlaybackGroup[] groups;
    private Random random = new(0);
    private IAudioPlayer? music;
    private int calls, depth, accepted, ended, stopsOwed;

    public RandomCallTests()
    {
        groups = [Group(limit: 3), Group(limit: 8, 0.04f)];
        Add("click", NuvoAudioType.UI, Tone(1000, 0.004f));
        Add("steps", MulticlipsPlayMode.Shuffle, Tone(300, 0.05f), Tone(400, 0.1f, 0.02f, 0.05f), Tone(500, 0.03f, 0.1f, 0.1f));
        Add("hum", Tone(100, 0.06f, fadeOut: 0.02f)).Loop = true;
        Add("drone", Tone(150, 0.08f)).Loop = true;
        AddSeamless("wind", 0.03f, Tone(200, 0.1f), Tone(250, 0.02f));
        Add("engine", MulticlipsPlayMode.Chained, Tone(300, 0.15f), Tone(400, 0.25f), Tone(500, 0.05f));
        Add("short chain", MulticlipsPlayMode.Chained, Tone(300, 0.05f), Tone(400, 0.15f));
        AddSeamless("delayed", 0, Tone(700, 0.05f)).Clips![0].Delay = 0.03f;
        Add("tune", NuvoAudioType.Music, Tone(600, 0.4f, 0.05f, 0.1f));
        AddSeamless("theme", 0.05f, Tone(800, 0.2f)).AudioType = NuvoAudioType.Music;
        Add("suite", MulticlipsPlayMode.Chained, Tone(300, 0.12f), Tone(400, 0.3f), Tone(500, 0.12f)).AudioType = NuvoAudioType.Music;
        Manager.Setting.DefaultBGMTransitionTime = 0.1f;
        Manager.Setting.LogAccessRecycledPlayerWarning = false;
        ListenToMusic();
    }

    private float Fade => Any(Fades);

    [Theory, MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void After_thousands_of_random_calls_every_player_track_and_group_count_is_back(int seed)
    {
        random = new Random(seed);
        HeadlessHost host = Rig.Host;
        while (calls < Calls)
        {
            for (int i = random.Next(60); i > 0; i--)
                Call();
            host.Step(Any(Frames));
            Assert.DoesNotContain(host.Sound, sample => !float.IsFinite(sample));
            MixerGroup[] tracks = [.. Manager.GetCurrentAudioPlayers().Select(player => player.AudioTrack).OfType<MixerGroup>()];
            Assert.Distinct(tracks);
            Assert.Equal(tracks.Length, Manager.LentTrackCount);
            Assert.Distinct(Manager.GetCurrentAudioPlayers());
            Assert.Single(new[] { "Main", "Main_Dominated" }, group => Parameter(group) > -80);
            Assert.Same(MusicPlayer.CurrentBGMPlayer?.GetInstanceWrapper(), music);
            Assert.DoesNotContain(endedPlays, play => play.IsActive);
        }

        // Twice: the first stop starts the endings of chained sounds.
        depth = MaxDepth;
        NuvoAudio.Stop(NuvoAudioType.All, 0);
        NuvoAudio.Stop(NuvoAudioType.All, 0);
        host.Step(0.1f, 300);

        AssertAllReturned();
        Assert.All(groups, group => Assert.Equal(0, group.CurrentPlayingCount));
        Assert.True(accepted > 500, $"Only {accepted} plays were accepted.");
        Assert.Equal((accepted, 0), (ended, stopsOwed));
        Assert.Null(MusicPlayer.CurrentBGMPlayer);
        Assert.All(Manager.AudioMixer!.FindGroups("Track"), track => Assert.Equal((-80, -80), (Parameter(track.Name), Parameter(track.Name + "_Effect"))));
        Assert.Equal((0, -80, 22000), (Parameter("Main"), Parameter("Main_Dominated"), Parameter("Main_LowPass")));
        Assert.Empty(TakeLog().Where(text => !ExpectedWarnings.Any(text.StartsWith)).Distinct());
    }

    private T Any<T>(T[] values) => values[random.Next(values.Length)];

    private void ListenToMusic()
    {
        music = null;
        NuvoAudio.OnBGMChanged += _ => CallBack();
        NuvoAudio.OnBGMChanged += current => music = current;
    }

    private void CallBack(IAudioPlayer? player = null)
    {
        if (depth == MaxDepth || random.Next(3) > 0)
            return;
        depth++;
        try
        {
            if (player != null && random.Next(2) == 0)
                Command(player);
            else
                Call();
        }
        finally
        {
            depth--;
        }

        if (random.Next(5) == 0)
            throw new InvalidOperationException(Failure);
    }

    private void Call()
    {
        switch (random.Next(40))
        {
            case < 8: PlayAny(); break;
            case 8: NuvoAudio.Stop(Any(Ids), Fade); break;
            case 9 when random.Next(4) == 0: NuvoAudio.Stop(Any(Types), Fade); break;
            case 10: NuvoAudio.Pause(Any(Ids), Fade); break;
            case 11 when random.Next(4) == 0: NuvoAudio.Pause(Any(Types), Fade); break;
            case 12: NuvoAudio.UnPause(Any(Types), Fade); break;
            case 13: NuvoAudio.SetVolume(Any(Types), random.NextSingle(), Fade); break;
            case 14: NuvoAudio.SetPitch(Any(Types), Any([1, 1, 0.7f, 2]), Fade); break;
            case 15: NuvoAudio.SetVolume(Any(Ids), random.NextSingle(), Fade); break;
            case 16 when random.Next(8) == 0: SetAnyEffect(); break;
            case 17: ReplaceTarget(); break;
            case 18 when random.Next(8) == 0: ReplaceClip(); break;
            case 19 when random.Next(300) == 0:
                Rig.Restart();
                ListenToMusic();
                break;
            default: Command(Any(handles)); return;
        }

        calls++;
    }

    private void PlayAny()
    {
        IPlayableValidator? group = random.Next(4) == 0 ? null : random.Next(8) == 0 ? new Validator(this) : Any(groups);
        Task<IAudioPlayer> request = random.Next(3) switch
        {
            0 => NuvoAudio.Play(Any(Ids), Fade, group),
            1 => NuvoAudio.Play(Any(Ids), new Vector3(random.Next(-9, 9), 0, 1), Fade, group),
            _ => NuvoAudio.Play(Any(Ids), Any(targets)?.Transform, Fade, group),
        };
        if (request.IsFaulted)
        {
            Assert.Equal(Failure, request.Exception.InnerException!.Message);
            return;
        }

        IAudioPlayer play = request.Result;
        if (!play.IsActive)
            return;
        accepted++;
        play.OnEndPlaying += _ =>
        {
            ended++;
            endedPlays.Enqueue(play);
            if (endedPlays.Count > handles.Length)
                endedPlays.Dequeue();
        };
        handles[random.Next(handles.Length)] = play;
        for (int i = random.Next(3); i > 0; i--)
            Command(play);
    }

    private void Command(IAudioPlayer play)
    {
        calls++;
        switch (random.Next(19))
        {
            case 0 when play.IsActive:
                stopsOwed++;
                play.Stop(Fade, () =>
                {
                    stopsOwed--;
                    CallBack();
                });
                break;
            case 1: play.Pause(Fade); break;
            case 2: play.UnPause(Fade); break;
            case 3: play.SetVolume(random.NextSingle() * 2, Fade); break;
            case 4: play.SetPitch(Any([1, 0.5f, 3, 0, -1]), Fade); break;
            case 5: play.SetDelay(random.NextSingle() * 0.1f); break;
            case 6: play.SetScheduledEndTime(AudioOutput.Clock + random.NextDouble() * 0.3); break;
            case 7: play.OnStart(CallBack); break;
            case 8: play.OnUpdate(CallBack); break;
            case 9: play.OnEnd(_ => CallBack()); break;
            case 10: play.AsBGM().SetTransition((Transition)random.Next(5), (StopMode)random.Next(3), Fade); break;
            case 11 when random.Next(4) == 0: play.AsDominator().QuietOthers(Any([0.2f, 0.6f]), Any([0, 0.02f])); break;
            case 12 when random.Next(4) == 0: play.AsDominator().LowPassOthers(Any([300, 900]), Any([0, 0.02f])); break;
            case 13 when play.IsActive: play.AddLowPassEffect(filter => filter.cutoffFrequency = 900); break;
            case 14 when play.IsActive: play.RemoveLowPassEffect(); break;
            case 15 when play.IsActive: play.AudioSource!.outputAudioMixerGroup = null; break;
            case 16 when random.Next(4) == 0: ((AudioPlayer?)(play as AudioPlayerInstanceWrapper))?.Recycle(); break;
            case 17: play.OnAudioFilterRead(random.Next(3) == 0 ? null : (_, _) => throw new InvalidOperationException(Failure)); break;
            default: play.SetFadeOutEase((Ease)random.Next(19)); break;
        }
    }

    private void SetAnyEffect()
    {
        Effect effect = Any([Effect.LowPass(Any([300, 900]), Fade), Effect.HighPass(2000, Fade), Effect.ResetLowPass(Fade), default]);
        IAutoResetWaitable waitable = NuvoAudio.SetEffect(effect, Any(Types));
        if (effect.Type == EffectType.None || random.Next(3) == 0)
            return;
        waitable.Until(() =>
        {
            CallBack();
            return random.Next(3) == 0;
        });
    }

    private void ReplaceClip()
    {
        NuvoAudioClip clip = Any(((AudioEntity)Rig.Loader.AudioBank[Any(Ids)]).Clips!);
        SoundClip old = clip.AudioClip!;
        clip.AudioClip = (SoundClip)EngineObject.Clone(old);
        EngineObject.Destroy(old);
    }

    private void ReplaceTarget()
    {
        int index = random.Next(targets.Length);
        EngineObject.Destroy(targets[index]);
        targets[index] = new SceneObject("target");
    }

    private sealed class Validator(RandomCallTests test) : IPlayableValidator
    {
        public bool IsPlayable(SoundID id, Vector3 position)
        {
            test.CallBack();
            return test.random.Next(4) > 0;
        }

        public void OnGetPlayer(IAudioPlayer player) => test.CallBack(player);
    }
}
