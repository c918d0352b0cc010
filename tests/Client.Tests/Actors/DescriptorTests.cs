/*
 * Checks small actor and effect data types straight through their methods, with no packages or
 * asset loading. The tests cover replacing an element's look, finding bones, packed particle
 * limits and taking a matrix apart. xUnit makes a new instance of the class for each test case, so
 * each case has its own headless host, and the log entries it compares are its own.
 */
using Engine.Application;
using Engine.Hosting;
using Engine.Particles;
using Engine.Scene;
using QUON.Common;

namespace Client.Tests.Actors;

public sealed class DescriptorTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("slim", 0.500001f, 1, 1, false)]
    [InlineData("slim", 0.51f, 1, 1, true)]
    [InlineData("slim", 0.5f, 2, 1, true)]
    [InlineData("slim", 0.5f, 1, 1.0000001f, true)]
    [InlineData("Slim", 0.5f, 1, 1, true)]
    public void AddData_changes_an_element_in_place_unless_it_is_equal(string mesh, float red, int colorCount, float scale, bool isChanged)
    {
        var look = new ActorResData();
        look.AddData(EActorElementType.Actor_Body, "slim", [new Color(0.5f, 0, 0)], 1);
        ActorElementData element = look.GetElementData(EActorElementType.Actor_Body)!;

        // The element was fetched before this call, so the next assertion also shows that it is
        // updated rather than replaced. Red 0.500001 still counts as 0.5 while 0.51 does not;
        // scale has no such tolerance, since 1.0000001 is a change.
        Assert.Equal(isChanged, look.AddData(EActorElementType.Actor_Body, mesh, [.. Enumerable.Repeat(new Color(red, 0, 0), colorCount)], scale));
        Assert.Equal((mesh, scale), (element.mesh, element.scale));
        Assert.Equal(isChanged ? [] : ["same!!!!!!!!!!!!"], host.Entries.Select(entry => entry.Text));
        // Null colors differ from a stored list even when mesh and scale agree.
        Assert.False(element.IsEqual(mesh, null, scale));
    }

    [Fact]
    public void Bone_lookups_are_bounded_and_the_first_of_two_names_wins()
    {
        var root = new SceneObject("root");
        Transform first = new SceneObject("arm", root.Transform).Transform;
        _ = new SceneObject("arm", root.Transform);
        new SceneObject("hidden", root.Transform).Active = false;
        CharacterBoneInfo info = root.Add<CharacterBoneInfo>();
        info.m_BoneArray = [.. Enumerable.Repeat(first, 16)];
        // The array has 16 entries, yet index 15 gives null: the lookup has its own upper limit
        // besides the array's length, which the next case tests.
        Assert.Equal([null, first, null], ((int[])[-1, 14, 15]).Select(info.GetBone));
        info.m_BoneArray = [first];
        Assert.Null(info.GetBone(EStickBone.Head_UI));

        // The second "arm" is left out with the one warning, and the inactive "hidden" is left out
        // without any.
        Assert.Equal([root.Transform, first], info.GetBoneDic().Values);
        Assert.Equal(LogKind.Warning, Assert.Single(host.Entries).Kind);
    }

    [Fact]
    public void Effect_settings_pack_three_limits_and_drop_hidden_emitters()
    {
        ParticleEmitter emitter = new SceneObject("sparks").Add<ParticleEmitter>();
        var conf = new FxSetting.FxConf { particle = emitter, fxlevel = 0b0111, maxParticle = 10 | 30 << 8 | 200 << 16 };
        conf.SetMaxParticle(1, 300);
        // Each limit takes one byte, so 300 is stored as 300 - 256 = 44 and leaves its neighbours
        // alone. Level 7 falls back on the third limit.
        Assert.Equal([10, 44, 200, 200], ((int[])[0, 1, 2, 7]).Select(conf.GetMaxParticle));

        FxSetting setting = new SceneObject("effect").Add<FxSetting>();
        setting.mFxConfList.Add(conf);
        setting.ApplyFx(3);
        // Bit 3 of 0b0111 is clear, so level 3 switches the emitter's object off but keeps it.
        Assert.False(emitter.SceneObject.Active);
        setting.ApplyFx4Hardware(3);
        setting.ApplyFx(0);
        // Level 0 is allowed by the mask, but by now the emitter is destroyed and the setting has
        // dropped its reference, so nothing comes back.
        Assert.True(emitter == null && conf.particle is null);
    }

    [Fact]
    public void A_matrix_splits_into_its_parts()
    {
        Matrix4 matrix = Matrix4.Place(new(1, 2, 3), Rotations.FromEuler(new(0, 90, 0)), new(-2, 3, 4));
        GameActors.AssertNear(new(1, 2, 3), matrix.ExtractPosition());
        // The mirroring in x is lost: the extracted scale is positive.
        GameActors.AssertNear(new(2, 3, 4), matrix.ExtractScale());
        GameActors.AssertNear(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, matrix.ExtractRotation()));
    }
}
