using BrennAsset;
using Engine.Application;
using Engine.Scene;
using QUON.Common;
using QUON.Downloader;
using Services.Files;

namespace Client.Tests.Network;

/// <summary>Random requests and downloads on faulty servers, with callbacks that throw, call back in, clear the managers and change the scene.</summary>
public sealed class RandomCallTests
{
    private const int Calls = 300, MaxDepth = 3, LongTimeout = 120_000;

    private const string Page = "page";

    private static readonly string[] names = ["a", "b", "c", "d"];

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Every_request_and_every_download_is_answered_once(int seed) => new Run(seed).Play();

    private sealed class Run(int seed)
    {
        private readonly Random random = new(seed);
        private readonly Random serverRandom = new(seed);
        private readonly Online online = new();
        private readonly List<Answer> answers = [];
        private readonly List<string> problems = [];
        private readonly Load[] loads = new Load[2];
        private int calls, depth;
        private bool hasDeleted;

        public void Play()
        {
            using (online)
            {
                SceneObject.Find("Launcher")!.KeepAcrossScenes();
                foreach (string name in names)
                    serverRandom.NextBytes(online.Services.Files.Files[name] = new byte[1000 + serverRandom.Next(200_000)]);
                for (int i = 0; i < 2; i++)
                    online.Services.Files.Files[Page + i] = new byte[1000];
                online.Services.Files.Fault = name =>
                {
                    lock (serverRandom)
                        return NextFault(canStall: !name.StartsWith(Page, StringComparison.Ordinal));
                };
                for (int i = 0; i < loads.Length; i++)
                    loads[i] = new Load(this, i);
                while (calls < Calls)
                {
                    for (int i = random.Next(4); i > 0; i--)
                        Call();
                    Step();
                }

                online.Services.Files.Fault = null;
                depth = MaxDepth;
                online.Until(() =>
                {
                    online.Clock.Advance(TimeSpan.FromSeconds(0.1));
                    foreach (Load load in loads)
                        load.Continue();
                    return answers.TrueForAll(answer => answer.Count > 0 || answer.IsDropped);
                });
                online.Host.Step(frames: 3);
                Assert.Empty(problems);
                Assert.DoesNotContain(answers, answer => answer.Count > 1);
                Assert.True(answers.Count(answer => answer.Count == 1) > Calls / 10, "Too few requests and downloads were answered to prove anything.");
                foreach (Load load in loads)
                    load.Manager.Dispose();
                foreach (string path in names.SelectMany(name => loads.Select(load => load.PathOf(name))).Where(File.Exists))
                    Assert.Equal(online.Services.Files.Files[Path.GetFileName(path)], File.ReadAllBytes(path));
            }
        }

        private void Step()
        {
            online.Clock.Advance(TimeSpan.FromSeconds(0.1));
            online.Step();
        }

        private void Call()
        {
            calls++;
            Load load = loads[random.Next(loads.Length)];
            switch (random.Next(29))
            {
                case < 8: Request(); break;
                case < 16: load.Add(names[random.Next(names.Length)]); break;
                case < 20: load.Start(); break;
                case 20: load.Stop(notify: true); break;
                case 21: load.Stop(notify: false); break;
                case 22: load.Replace(); break;
                case 23: load.LoseOwner(); break;
                case 24: load.Manager.SetLimitSpeed(random.Next(2) == 0); break;
                case 25: load.Manager.m_RestartFlag = true; break;
                case 26 when Directory.Exists(load.PathOf("")):
                    hasDeleted = true;
                    File.Delete(load.PathOf(names[random.Next(names.Length)]));
                    break;
                case 27: MgrBase.ClearAndReturnLogin(); break;
                case 28 when depth == 0: online.LoadEmptyScene(); break;
            }
        }

        private void CallBack()
        {
            if (depth < MaxDepth && random.Next(2) == 0)
            {
                depth++;
                Call();
                depth--;
            }

            if (random.Next(4) == 0)
                throw new InvalidOperationException("The panel is closed.");
        }

        // An assertion in a callback would only be logged.
        private void Check(bool isRight, string problem)
        {
            if (!isRight)
                problems.Add(problem);
        }

        private Answer Expect(string name)
        {
            var answer = new Answer(name);
            answers.Add(answer);
            return answer;
        }

        private void Request()
        {
            // The time-outs of these requests are real, so their server never stalls.
            string name = Page + random.Next(3);
            Answer answer = Expect("request " + name);
            bool isStarted = HttpAccessorManager.Instance.StartRequestGet(online.Services.Address + FileService.PathOf(name) + "?", (_, _, _) =>
            {
                answer.Count++;
                CallBack();
            }, LongTimeout, retryOnce: random.Next(2) == 0, checkRepeated: random.Next(2) == 0);
            answer.IsDropped = !isStarted;
        }

        private FileFault? NextFault(bool canStall) => serverRandom.Next(14) switch
        {
            0 => new() { Status = 503 },
            1 => new() { Status = 304 },
            2 => new() { NoRanges = true },
            3 => new() { NoLength = true },
            4 => new() { CutAfter = serverRandom.Next(50_000) },
            5 => new() { CutAfter = serverRandom.Next(50_000), NoLength = true },
            6 when canStall => new() { StallAfter = serverRandom.Next(50_000) },
            7 => new() { Missing = 1 + serverRandom.Next(1000) },
            8 => new() { Missing = 1 + serverRandom.Next(1000), NoLength = true },
            9 => new() { Damaged = true },
            10 => new() { Status = 500 },
            _ => null,
        };

        /// <summary>A download manager and the answers that it owes, by file.</summary>
        private sealed class Load
        {
            private readonly Dictionary<string, Answer> owed = [];
            private readonly Run run;
            private readonly int number;
            private StageBehaviour? owner;

            public Load(Run run, int number)
            {
                (this.run, this.number) = (run, number);
                Manager = Create();
            }

            public DownloaderManager Manager { get; private set; }

            public string PathOf(string name) => $"{Folders.Persistent}/{number}/{name}";

            public void Add(string name)
            {
                Answer answer = run.Expect($"download {number}/{name}");
                // The second callback of a file replaces the first.
                if (owed.Remove(name, out Answer? replaced))
                    replaced.IsDropped = true;
                owed.Add(name, answer);
                byte[] file = run.online.Services.Files.Files[name];
                Manager.AddTaskData(run.online.Services.Address + FileService.PathOf(name), PathOf(name), name, (uint)file.Length, HashUtility.BytesMD5(file),
                    checkHash: true, resume: run.random.Next(2) == 0, (isComplete, task) =>
                    {
                        answer.Count++;
                        if (owed.GetValueOrDefault(name) == answer)
                            owed.Remove(name);
                        run.Check(task.saveFilePath == PathOf(name) && Equals(task.userData, number), $"{answer.Name} got the record of {task.saveFilePath}.");
                        run.Check(!isComplete || File.Exists(task.saveFilePath) || run.hasDeleted, $"{answer.Name} is missing.");
                        run.CallBack();
                    }, number, putFirst: run.random.Next(2) == 0);
            }

            public void Start()
            {
                if (owner == null)
                    owner = new SceneObject("Owner").Add<Owner>();
                if (!Manager.IsLoading)
                    Manager.Ready();
                Manager.Start(owner);
            }

            public void Stop(bool notify)
            {
                if (!notify)
                    DropOwed();
                Manager.Stop(notify);
            }

            public void Replace()
            {
                DropOwed();
                Manager.Dispose();
                Manager = Create();
            }

            public void LoseOwner()
            {
                if (owner != null)
                    EngineObject.Destroy(owner.SceneObject);
            }

            public void Continue()
            {
                if (owed.Count > 0 && !Manager.IsLoading)
                    Start();
            }

            private DownloaderManager Create()
            {
                DownloaderManager manager = DownloaderManager.Create(2);
                manager.OnLoadFileSuccess = _ => run.CallBack();
                manager.OnUpdateProgress = run.CallBack;
                manager.OnUpdateEnd = (isComplete, code) =>
                {
                    run.Check(isComplete == (code == 0), $"The run ended with {isComplete} and {code}.");
                    run.CallBack();
                };
                return manager;
            }

            private void DropOwed()
            {
                foreach (Answer answer in owed.Values)
                    answer.IsDropped = true;
                owed.Clear();
            }
        }
    }

    private sealed class Answer(string name)
    {
        public string Name => name;

        public int Count { get; set; }

        public bool IsDropped { get; set; }

        public override string ToString() => $"{name}: {Count}";
    }

    private sealed class Owner : StageBehaviour;
}
