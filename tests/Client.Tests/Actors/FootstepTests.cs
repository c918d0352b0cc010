/*
 * Tests how footsteps find the ground's surface and what they report. Walker builds a
 * FootstepManager from stored text and gives it a tiny surface map; the tests then query it
 * directly or call its animation events by name. Results are mostly read from the host's log, so
 * the order of calls in a test is the order of the expected entries.
 */
using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Footsteps;

namespace Client.Tests.Actors;

public sealed class FootstepTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Texel centres lie at 10.5, 11.5, 12.5 and 13.5, and values between them are blended: x = 11
    /// gives (20 + 30) / 2 = 25, which is snow although no texel holds it. Positions off the map
    /// take its edge, and 21 stands for no surface.
    /// </summary>
    [Theory]
    [InlineData(-500, SurfaceType.Sand)]
    [InlineData(10.5f, SurfaceType.Sand)]
    [InlineData(11, SurfaceType.Snow)]
    [InlineData(11.5f, SurfaceType.Wood)]
    [InlineData(12.5f, SurfaceType.None)]
    [InlineData(500, SurfaceType.Puddle)]
    public void The_red_channel_of_the_map_gives_the_surface(float x, SurfaceType expected) =>
        Assert.Equal(expected, Walker().GetSurfaceTypeAtPosition(new(x, 7, 0)));

    [Fact]
    public void Animation_events_report_the_foot_and_its_surface()
    {
        FootstepManager walker = Walker();
        Assert.Same(walker, FootstepManager.Instance);
        // Sand is listed twice, by name and as 20, and the later entry wins. A surface without an
        // entry gives an empty string.
        Assert.Equal(("dune", ""), (walker.GetSurfaceAudio(SurfaceType.Sand), walker.GetSurfaceAudio(SurfaceType.Wood)));
        walker.Transform.Position = new(10.5f, 3, 1);
        walker.Transform.Angles = new(0, 90, 0);
        // Logs nothing while debugMode is off; the same call below is the one that shows up.
        walker.SceneObject.Call("OnLeftFootstep", 1);
        walker.debugMode = true;
        walker.SceneObject.Call("OnLeftFootstep", 1);
        walker.Transform.Position = new(12.5f, 3, 1);
        walker.SceneObject.Call("OnLanding");
        // Turned by 90°, the left foot is 0.2 along +z from the walker, and its height is 0.05
        // whatever the walker's y. Landing uses the walker's own position. The extra line with UV
        // (12.5 - 10) / 4 = 0.625 appears only for the unknown surface.
        Assert.Equal(
            [
                "未设置地表类型贴图！将无法正确检测地表类型。",
                "播放脚步声: 位置=(10.50, 0.05, 1.20), 地表类型=Sand, 动作=Run",
                "Position: (12.50, 3.00, 1.00), UV: (0.625, 0.25), Pixel: (0.08, 0.00, 0.00, 1.00), TypeID: 21",
                "播放脚步声: 位置=(12.50, 3.00, 1.00), 地表类型=None, 动作=Land",
            ],
            host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void The_middleware_example_logs_its_calls_and_removes_its_emitter()
    {
        new SceneObject("audio").Add<WavroAudioInterface>().ExampleFootstepImplementation(SurfaceType.Wood, FootstepAction.Run, new(1, 2, 3));
        Assert.Equal(
            ["播放Wavro位置事件: Play_Footstep at (1.00, 2.00, 3.00)", "设置Wavro开关: Surface/Wood on TempWavro", "设置Wavro参数: IsRunning=1 on TempWavro"],
            host.Entries.Select(entry => entry.Text));
        // The temporary emitter outlives the call and is gone after 0.6 seconds.
        host.Step(0.3f, frames: 2);
        Assert.Null(SceneObject.Find("TempWavro"));
    }

    [Fact]
    public void Only_a_clip_config_has_a_random_clip()
    {
        SoundClip clip = SoundClip.Create("step", 10, 1, 8000, streamed: false);
        Assert.Same(clip, new FootstepAudioConfig { audioClips = [clip] }.GetRandomClip());
        // The clip is there, but the config's type decides.
        Assert.Null(new FootstepAudioConfig { audioClips = [clip], audioType = FootstepAudioConfig.AudioType.SoundEvent }.GetRandomClip());
        Assert.Null(new FootstepAudioConfig { audioClips = [] }.GetRandomClip());
    }

    /// <summary>Its map has four texels along x, from 10 to 14.</summary>
    private static FootstepManager Walker()
    {
        FootstepManager walker = EngineObject.Clone(StoredText.Read<SceneObject>("""
            { "components": [{ "type": "Footsteps.FootstepManager", "fields": { "worldOrigin": [10, 0, 0], "worldSize": [4, 4],
              "surfaceTypes": [{ "surfaceType": "Sand", "audio": "beach" }, { "surfaceType": 20, "audio": "dune" }] } }] }
            """)!).Get<FootstepManager>()!;
        // The map comes after cloning, so the new component has already logged that it is missing;
        // that is the first entry in the event test.
        walker.surfaceTypeMap = new Texture(4, 1);
        walker.surfaceTypeMap.Write([new(20, 0, 0), new(30, 0, 0), new(21, 0, 0), new(40, 0, 0)]);
        return walker;
    }
}
