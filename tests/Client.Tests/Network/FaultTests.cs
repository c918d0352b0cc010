using BrennAsset;
using QUONNetwork;
using Services.Files;
using Services.Game;

namespace Client.Tests.Network;

/// <summary>Runs the client against servers that inject random faults from a fixed seed.</summary>
public sealed class FaultTests
{
    private static int Rounds => int.Parse(Environment.GetEnvironmentVariable("QUON_FAULT_ROUNDS") ?? "15");

    [Fact]
    public void Downloads_leave_intact_files_or_none()
    {
        using var run = new DownloadRun(workers: 3);
        FileService files = run.Online.Services.Files;
        var random = new Random(7);
        string[] names = ["a", "b", "c", "d", "e", "f"];
        foreach (string name in names)
            random.NextBytes(files.Files[name] = new byte[50_000 + random.Next(200_000)]);
        files.Fault = _ =>
        {
            lock (random)
                return Next(random);
        };
        for (int round = 0; round < Rounds; round++)
        {
            run.Results.Clear();
            run.Ends.Clear();
            foreach (string name in names)
            {
                File.Delete(run.SavePathOf(name));
                run.Manager.AddTaskData([Url(name), Url(name), Url(name)], run.SavePathOf(name), name, (uint)files.Files[name].Length,
                    HashUtility.BytesMD5(files.Files[name]), checkHash: true, resume: true,
                    (arrived, _) => run.Results.Add($"{name} {arrived}"), null, putFirst: false);
            }

            run.Manager.Ready();
            run.Manager.Start(run.Owner);
            run.Online.Until(() =>
            {
                // A stalled download times out after a hundred frames.
                run.Online.Clock.Advance(TimeSpan.FromSeconds(0.1));
                return !run.Manager.IsLoading;
            });
            (bool complete, int code) = Assert.Single(run.Ends);
            Assert.Equal(complete, code == 0);
            Assert.Equal(names, run.Results.Select(results => results[..1]).Order());
            Assert.Equal(complete, run.Results.TrueForAll(results => results.EndsWith("True")));
            Assert.All(names.Where(name => File.Exists(run.SavePathOf(name))),
                name => Assert.Equal(files.Files[name], File.ReadAllBytes(run.SavePathOf(name))));
        }

        string Url(string name) => run.Online.Services.Address + FileService.PathOf(name);
    }

    [Fact]
    public void The_game_connection_reports_each_disconnect_once()
    {
        using var online = new Online();
        var random = new Random(7);
        var received = new List<int>();
        NetManager.instance.RegisterCommonCallback((id, _, _, _, _) => received.Add(id));
        for (int round = 0; round < Rounds * 10; round++)
        {
            received.Clear();
            var states = new List<NetState>();
            int before = online.Services.Game.Clients.Count;
            NetManager.instance.Connect(online.Services.Game.Host, online.Services.Game.Port, (_, state, _, _) => states.Add(state));
            online.Until(() => states.Contains(NetState.State_Connected) && online.Services.Game.Clients.Count > before);
            GameClient client = online.Services.Game.Clients[^1];
            int valid = random.Next(5);
            client.ByteByByte = random.Next(3) == 0;
            for (int i = 0; i < valid; i++)
                client.Send(new GameMessage((ushort)i, 0, 0, new byte[random.Next(3000)]).Write(i));
            byte[][] ends = [[3, 0, 0, 0, 0], [4, 0, 0, 0, 0], [0, 0, 0, 0x80, 0], [100, 0, 0, 0, 1, 2, 3], [1], []];
            client.Send(ends[random.Next(ends.Length)]);
            client.Close();
            online.Until(() => states[^1] is NetState.State_DisconRecvErr1 or NetState.State_DisconRecvErr2);
            online.Host.Step(frames: 3);
            Assert.Equal(Enumerable.Range(0, valid), received);
            Assert.Equal(1, states.Count(state => state > NetState.State_Connected && state != NetState.State_ClientClose));
        }
    }

    private static FileFault? Next(Random random) => random.Next(16) switch
    {
        0 => new() { Status = 503 },
        1 => new() { Status = 304 },
        2 => new() { NoRanges = true },
        3 => new() { NoLength = true },
        4 => new() { CutAfter = random.Next(50_000) },
        5 => new() { CutAfter = random.Next(50_000), NoLength = true },
        6 => new() { StallAfter = random.Next(50_000) },
        7 => new() { Missing = 1 + random.Next(1000) },
        8 => new() { Missing = 1 + random.Next(1000), NoLength = true },
        9 => new() { Damaged = true },
        10 when random.Next(10) == 0 => new() { Status = 500 },
        _ => null,
    };
}
