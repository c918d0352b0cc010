using Engine.Application;
using Engine.Scene;
using SceneOrnament;
using SceneOrnament.TileRenderer;
using static Client.Tests.Rendering.Ornaments.OrnamentMap;

namespace Client.Tests.Rendering.Ornaments;

/// <summary>The hand-off between main thread and worker. Locking a level's tile table holds the worker inside its pass.</summary>
public sealed class TileCullingTests
{
    [Fact]
    public void While_a_pass_runs_the_old_result_is_drawn_and_changes_wait()
    {
        using var map = new OrnamentMap([At(0, 0), At(200, 0), At(400, 0), At(405, 0)]);
        map.Settle();
        lock (map.Near.mTilesDic)
        {
            map.MoveTo(200, 20, 0);
            map.Host.Step();
            map.MoveTo(400, 20, 0);
            map.Controller.AddOccluders([new(new(405, 0, 0), new(1))]);
            map.Host.Step(frames: 3);
            Assert.Equal(0, Assert.Single(map.Drawn()).Matrix.Position.X);
            Assert.Single(map.Controller.mOccluderAddQueue);
        }

        Assert.Equal([400], map.Settle());
    }

    [Fact]
    public void An_occluder_lifted_a_frame_after_it_was_added_is_gone_although_both_had_to_wait()
    {
        using var map = new OrnamentMap([At(0, 0), At(200, 0), At(215, 0)]);
        List<Box> lifted = [new(new(200, 0, 0), new(1))], renewed = [new(new(215, 0, 0), new(1))];
        map.Settle();
        lock (map.Near.mTilesDic)
        {
            map.MoveTo(200, 20, 0);
            map.Host.Step();
            map.Controller.AddOccluders([.. lifted, .. renewed]);
            map.Host.Step();
            map.Controller.AddOccluders(renewed);
            map.Controller.RemoveOccluders([.. lifted, .. renewed]);
            map.Host.Step();
        }

        Assert.Equal([200], map.Settle());
    }

    [Fact]
    public void A_controller_that_starts_before_its_destroyed_predecessor_is_removed_keeps_the_worker()
    {
        using var map = new OrnamentMap([At(0, 0), At(200, 0)]);
        map.Settle();
        EngineObject.Destroy(map.Controller.SceneObject);
        map.AddController();
        map.Host.Step();
        Assert.NotNull(TileCullingThread.sTileCullingThread);
        Assert.Same(map.Controller, TileController.Instance);
        map.MoveTo(200, 20, 0);
        Assert.Equal([200], map.Settle());

        EngineObject.DestroyNow(map.Controller);
        Assert.Null(TileCullingThread.sTileCullingThread);
    }

    [Fact]
    public void A_level_disabled_during_its_pass_blocks_no_occluder_and_flips_when_enabled()
    {
        using var map = new OrnamentMap([At(0, 0), At(200, 0)], [At(201, 0), At(215, 0)]);
        map.Settle();
        lock (map.Near.mTilesDic)
        {
            map.MoveTo(200, 20, 0);
            map.Host.Step();
            map.MoveTo(200, FarHeight, 0);
            map.Host.Step(frames: 3);
        }

        map.Controller.AddOccluders([new(new(215, 0, 0), new(1))]);
        Assert.Equal([201], map.Settle());
        map.MoveTo(200, 20, 0);
        map.Host.Step();
        Assert.Equal(200, Assert.Single(map.Drawn()).Matrix.Position.X);
    }

    [Fact]
    public void A_restart_waits_for_the_worker_that_was_stopped_during_a_pass()
    {
        using var map = new OrnamentMap([At(0, 0), At(200, 0)]);
        map.Settle();
        Thread old = TileCullingThread.sTileCullingThread!;
        lock (map.Near.mTilesDic)
        {
            map.MoveTo(200, 20, 0);
            map.Host.Step();
            map.Host.WaitUntil(static () => TileCullingThread.CanRequest);
            EngineObject.DestroyNow(map.Controller);
            Assert.Null(TileController.Instance);
        }

        map.AddController();
        map.Host.Step();
        Assert.False(old.IsAlive);
        Assert.Equal([200], map.Settle());
    }

    [Fact]
    public void A_view_to_the_horizon_gives_the_same_order_as_a_small_rectangle()
    {
        OrnamentIndividualityData[] records = [At(25, 15), At(15, 25), At(15, 15), At(25, 25)];
        using var map = new OrnamentMap(records);
        map.Settle();
        foreach (IntRect view in new IntRect[] { new(1, 1, 2, 2), new(-1_000_000, -1_000_000, int.MaxValue, int.MaxValue) })
        {
            map.Near.mViewRect = view;
            map.Near.mDirty = true;
            map.Settle();
            Assert.Equal([records[2].pos, records[1].pos, records[0].pos, records[3].pos], map.Drawn().Select(static drawn => drawn.Matrix.Position));
        }
    }

    [Fact]
    public void After_10000_random_changes_one_worker_runs_and_the_result_equals_a_plain_loop()
    {
        var random = new Random(16);
        OrnamentIndividualityData[][] levels = [Scatter(1500), Scatter(300)];
        // Far enough apart that no ornament lies under two of them.
        Box[] boxes = [.. Enumerable.Range(0, 16).Select(static i => new Box(new(i % 4 * 60 - 85, 0, i / 4 * 60 - 85), new(12)))];
        HashSet<Box> applied = [];
        HashSet<Thread> workers = [];
        using var map = new OrnamentMap(levels[0], levels[1]);
        map.Host.Step();
        int nonEmptyChecks = 0;

        for (int change = 1; change <= 10_000; change++)
        {
            ChangeSomething();
            if (random.Next(3) > 0)
                map.Host.Step();
            if (TileCullingThread.sTileCullingThread is { } worker && workers.Add(worker))
                Assert.Same(worker, Assert.Single(workers, static thread => thread.IsAlive));
            if (change % 25 != 0)
                continue;
            map.Settle();
            var expected = PlainLoop().ToHashSet();
            Assert.Equal(expected.Count, map.Drawn().Count());
            Assert.True(expected.SetEquals(map.Drawn()), $"The result differs after change {change}.");
            nonEmptyChecks += Math.Sign(expected.Count);
        }

        Assert.InRange(nonEmptyChecks, 150, 400);
        Assert.DoesNotContain(map.Host.Entries, static entry => entry.Kind is LogKind.Error or LogKind.Exception);

        float Between(float min, float max) => min + (max - min) * random.NextSingle();

        OrnamentIndividualityData[] Scatter(int count) =>
            [.. Enumerable.Range(0, count).Select(_ => At(Between(-150, 150), Between(-150, 150), random.Next(Red, Green + 1), Between(1, 3)))];

        void ChangeSomething()
        {
            TileController controller = map.Controller;
            switch (random.Next(100))
            {
                case 0:
                    EngineObject.DestroyNow(controller.SceneObject);
                    map.AddController();
                    map.Host.Step();
                    applied.Clear();
                    break;
                case 1:
                    controller.ClearData();
                    controller.Init(1, default, 0);
                    applied.IntersectWith(controller.mOccluderAddQueue);
                    break;
                case < 5:
                    controller.ForceUpdateOnce();
                    break;
                case < 8:
                    Vector3 position = map.Camera.Transform.Position;
                    position[random.Next(3)] = random.Next(2) == 0 ? float.NaN : float.PositiveInfinity;
                    map.Camera.Transform.Position = position;
                    break;
                case < 25:
                    ToggleOccluder(boxes[random.Next(boxes.Length)]);
                    break;
                case < 45:
                    // At 45° the upper rays are horizontal.
                    float[] pitches = [90, 90, 70, 60, 45, 45, 0, -30, float.NaN];
                    map.Camera.Transform.Angles = new(pitches[random.Next(pitches.Length)], random.Next(8) * 45, 0);
                    break;
                default:
                    map.MoveTo(Between(-150, 150), Between(-10, TopHeight + 20) * random.NextSingle(), Between(-150, 150));
                    break;
            }
        }

        void ToggleOccluder(Box box)
        {
            // Within one frame, a removal overtakes an addition.
            if (map.Controller.mOccluderAddQueue.Contains(box))
                return;
            if (applied.Remove(box))
                map.Controller.RemoveOccluders([box]);
            else if (applied.Add(box))
                map.Controller.AddOccluders([box]);
        }

        IEnumerable<(int, int, Matrix4)> PlainLoop()
        {
            float height = map.Camera.Transform.Position.Y;
            if (height is not (>= 0 and < TopHeight))
                return [];
            int level = height < FarHeight ? 0 : 1;
            Int2 TileOf(Vector3 point) => TileUtils.WorldPosToTileIdx(point, map.Controller.mLodDataSettings[level].mTileSize);
            (Vector3 low, Vector3 high) = TileUtils.GetGroundInView(map.Camera, 0);
            Int2 min = new(TileOf(low).X - 1, TileOf(low).Y - 1), max = TileOf(high);
            return from record in levels[level]
                   let tile = TileOf(record.pos)
                   where tile.X >= min.X && tile.X <= max.X && tile.Y >= min.Y && tile.Y <= max.Y
                   where !applied.Any(box => TileOf(box.Center) == tile && box.Overlaps(new(record.pos, record.scale / 2)))
                   select (record.meshID, record.matID, Matrix4.Place(record.pos, record.rotation, record.scale));
        }
    }
}
