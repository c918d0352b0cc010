using Engine.Animation;
using Engine.Scene;
using QUON.Common;
using varn;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

public sealed class AttachmentTests : IDisposable
{
    private readonly GameActors game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Attachments_move_to_every_new_model_with_their_scale_and_animation()
    {
        CharacterInstance hero = Request(Look(), fake: true);
        hero.SetScale(2);
        CharacterInstance pet = game.Spawn(new SimpleActorElementData("knight"));
        pet.PlayAnim("run");
        int id = hero.AttachingSth(Hand, pet, Vector3.UnitY, Vector3.Zero);
        Assert.Equal((id, hero.tran), (hero.AttachingSth(Head, pet, Vector3.Zero, Vector3.Zero), pet.tran.Parent));

        hero.ChangeUseFake(use_fake: false);
        game.Built(hero);
        game.Change(hero, Look("wide"));
        game.Change(hero, new SimpleActorElementData("knight"));
        Assert.Equal((hero.GetBoneByIndex(Hand, canEmpty: true), Vector3.UnitY, Vector3.One), (pet.tran.Parent, pet.tran.LocalPosition, pet.tran.LocalScale));
        Assert.Equal(NameHash.Of("run"), ModelOf(pet).Get<Animator>()!.State);

        hero.UnAttachSth(id);
        Assert.Equal(("Character_Root", Vector3.Zero, Vector3.One), (pet.tran.Parent!.Name, pet.tran.Position, pet.tran.LocalScale));
    }

    [Fact]
    public void A_rider_outlives_a_mount_that_leaves_while_the_next_one_is_loading_after_an_update()
    {
        SimpleEntity mount = game.SpawnEntity("knight");
        CharacterInstance rider = game.Spawn(Look());
        mount.AttachingSth(rider.tran, Head, Vector3.Zero);
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        SimpleEntity.Create("knight", Vector3.Zero);
        SimpleEntity.Destroy(mount);
        game.Host.Step();
        Assert.True(rider != null);
    }

    [Fact]
    public void A_failed_change_hides_the_attachments_until_a_model_comes()
    {
        CharacterInstance hero = game.Spawn(Look());
        var effect = new SceneObject("effect");
        hero.AttachingSth(effect.Transform, Head, Vector3.Zero);
        game.Change(hero, Look(skeleton: "missing"));
        Assert.Equal((true, 0, false), (hero.loadFailed, hero.tran.ChildCount, effect.Active));

        game.Change(hero, Look());
        Assert.True(effect.ActiveInTree && effect.Transform.Parent == hero.GetBoneByIndex(Head, canEmpty: true));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_named_grip_lies_on_the_bone_whichever_model_loads_first(bool swordFirst)
    {
        CharacterInstance hero = game.Spawn(Look());
        hero.SetAnimSpeed(0);
        hero.AngleRotation(Rotations.FromEuler(new(20, 50, 0)));
        CharacterInstance sword = Request(new SimpleActorElementData("sword"));
        if (swordFirst)
            game.Built(sword);
        hero.AttachingSth(Hand, sword, Vector3.Zero, new Vector3(90, 0, 0), autoRemoveActor: true, "Grip");
        AssertGripped();
        sword.ChangeAllElement(new SimpleActorElementData("sword"));
        AssertGripped();
        Assert.False(sword.SelfOffMoveByName("Nowhere"));

        void AssertGripped()
        {
            Transform grip = game.Built(sword).GetBoneByName("Grip");
            Transform hand = hero.GetBoneByIndex(Hand)!;
            AssertNear(hand.Position, grip.Position);
            AssertNear(-hand.Up, grip.Forward);
        }
    }

    [Fact]
    public void Removing_a_character_removes_what_it_owns_and_nothing_that_has_moved_on()
    {
        CharacterInstance hero = game.Spawn(Look());
        CharacterInstance friend = game.Spawn(Look());
        ActorInstance[] items = [RequestItem("sword"), RequestItem("sword"), RequestItem("sword")];
        foreach (ActorInstance item in items)
            hero.AttachingSth(Hand, item, Vector3.Zero, Vector3.Zero, autoRemoveActor: true);
        game.Host.WaitUntil(() => items.All(item => item.loadSuccessed));
        friend.AttachingSth(Hand, items[1], Vector3.Zero, Vector3.Zero);
        ActorManager.Instance.RemoveInstance(items[2]);
        Assert.Same(items[2], RequestItem("sword"));

        List<ActorInstance> removed = [];
        ActorInstance.s_ClearActorFxFunc = removed.Add;
        Assert.True(ActorManager.Instance.RemoveInstance(hero));
        Assert.False(ActorManager.Instance.RemoveInstance(items[0]));
        Assert.Equal([hero, items[0]], removed);
        Assert.Same(friend.GetBoneByIndex(Hand), items[1].tran.Parent);
    }

    [Fact]
    public void A_flame_burns_on_the_next_sword_even_without_an_attach_point()
    {
        CharacterInstance hero = game.Spawn(Look());
        Transform flame = new SceneObject("flame").Transform;
        for (int i = 0; i < 2; i++)
        {
            CharacterInstance sword = game.Spawn(new SimpleActorElementData("sword"));
            hero.AttachingSth(Hand, sword, Vector3.Zero, Vector3.Zero, autoRemoveActor: true);
            sword.AttachingSth(flame, Head, Vector3.Zero);
            Assert.True(flame.SceneObject.ActiveInTree && flame.Parent == sword.tran);
            hero.UnAttachSth(sword);
            game.Host.Step();
        }
    }

    [Fact]
    public void An_item_handed_to_a_loading_character_keeps_its_size_and_outlives_the_giver()
    {
        CharacterInstance giver = game.Spawn(Look());
        giver.SetScale(2);
        ItemInstance sword = RequestItem("sword");
        giver.AttachingSth(Hand, sword, Vector3.Zero, Vector3.Zero);
        CharacterInstance taker = Request(Look());
        taker.AttachingSth(Hand, sword, Vector3.Zero, Vector3.Zero);
        game.Built(taker);
        ActorManager.Instance.RemoveInstance(giver);
        Assert.Equal((taker.GetBoneByIndex(Hand), Vector3.One), (sword.tran.Parent, sword.tran.LocalScale));
    }

    [Fact]
    public void An_effect_that_was_taken_away_is_not_stolen_back_and_can_be_attached_again()
    {
        CharacterInstance hero = game.Spawn(Look());
        Transform effect = new SceneObject("effect").Transform;
        hero.AttachingSth(effect, Head, Vector3.Zero);
        effect.SetParent(null, keepWorld: false);
        hero.AttachingSth(effect, Hand, Vector3.Zero);
        Assert.Same(hero.GetBoneByIndex(Hand), effect.Parent);

        effect.SetParent(null, keepWorld: false);
        game.Change(hero, Look("wide"));
        Assert.Null(effect.Parent);
    }

    [Fact]
    public void A_baked_model_binds_bones_and_takes_its_colors()
    {
        CharacterInstance soldier = game.Spawn(new SimpleActorElementData("soldier") { color = new Color(0.25f, 0, 0) });
        Transform hat = new SceneObject("hat").Transform;
        Transform shield = new SceneObject("shield").Transform;
        soldier.AttachingSth(hat, Head, Vector3.Zero);
        soldier.AttachingSth(shield, Hand, Vector3.Zero);
        Assert.Equal((EAnimatorMode.AnimationIns, 0.25f), (soldier.GetAnimMode(), BlockValue(ModelOf(soldier), "_FlagColor")));
        Assert.Equal((soldier.GetBoneTransformByIndex(Head), new Vector3(0, 2, 0), soldier.tran), (hat.Parent, hat.Position, shield.Parent));
    }

    [Fact]
    public void What_is_attached_while_the_look_changes_is_in_the_hand_at_once()
    {
        CharacterInstance hero = game.Spawn(Look());
        hero.MoveTo(new Vector3(50, 0, 0));
        hero.ChangeAllElement(Look("wide"));
        Transform torch = new SceneObject("torch").Transform;
        hero.AttachingSth(torch, Hand, Vector3.Zero);
        AssertNear(hero.GetBoneByIndex(Hand)!.Position, torch.Position);
        game.Built(hero);
        AssertNear(hero.GetBoneByIndex(Hand)!.Position, torch.Position);
    }

    [Fact]
    public void A_character_moved_by_a_bone_keeps_its_direction_in_its_next_look()
    {
        CharacterInstance hero = game.Spawn(Look());
        hero.SelfOffMoveByName("Hand");
        var east = new Vector3(0, 90, 0);
        hero.AngleRotation(Rotations.FromEuler(east));
        game.Change(hero, Look("wide"));
        AssertNear(east, hero.tran.LocalAngles);
    }

    [Theory]
    [InlineData(int.MaxValue, int.MinValue)]
    [InlineData(-2, 0)]
    public void Attachment_ids_wrap_around_and_skip_minus_one(int last, int next)
    {
        CActorAttachData.s_ID = last;
        Assert.Equal(next, CActorAttachData.Rent().ID);
    }
}
