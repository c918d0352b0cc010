using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;
using Services;

namespace ClientKit.Tests.CommonData;

/// <summary>
/// Random calls of a game whose players log in and out while services delay, refuse, cut or answer nonsense, and whose callbacks throw, call back in
/// and change the player. Each request is answered once, unless its player has left, and each player's store holds what was last written for them.
/// </summary>
public sealed class UserRandomCallTests : IDisposable
{
    private const int Rounds = 30, CallsPerRound = 6, DeepestNesting = 3, Records = 4;

    private static readonly string[] players = ["42", "43", "44"], others = ["77", "78", "gone", "lost", ""];

    private static readonly string[] nonsense =
    [
        "", "null", "<html>", "[]", """{"code":1}""", """{"code":1,"data":{}}""", """{"code":1,"data":{"gone":null,"lost":{}}}""", """{"code":2,"data":{}}""",
        """{"code":1,"data":{"gone":{"userId":"stranger","userName":"Stranger"}}}""",
    ];

    private readonly Kit kit = new();
    private readonly List<Request> requests = [];
    private readonly List<Task> tasks = [];
    private readonly List<string> violations = [];
    private readonly Dictionary<(string Player, string Id), string> written = [];
    private readonly List<UserInfo> batch = [];
    private Random random = new();
    private bool isLoggedIn, isCalm;
    private int login, depth, lastNumber;

    private static CommonUserManager Users => CommonUserManager.Instance;

    private static CommonDataDBManager Store => CommonDataDBManager.Instance;

    private Traffic[] Traffics => [kit.Services.Configuration.Traffic, kit.Services.Users.Traffic, kit.Services.Texts.Traffic];

    public void Dispose() => kit.Dispose();

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Each_request_is_answered_once_and_nothing_outlives_its_player(int seed)
    {
        random = new Random(seed);
        for (int i = 0; i < Records; i++)
            kit.Services.Users.Destroyed["record " + i] = 1;
        for (int round = 0; round < Rounds; round++)
        {
            for (int i = 0; i < CallsPerRound; i++)
                Act();
            kit.Host.StepUntil(() => random.Next(6) == 0);
        }

        isCalm = true;
        foreach (Traffic traffic in Traffics)
            traffic.ClearFaults();
        if (!isLoggedIn)
            LogIn();
        kit.Host.WaitUntil(() => requests.TrueForAll(request => request.Login != login || request.IsAnswered) && tasks.TrueForAll(task => task.IsCompleted));
        kit.Host.WaitUntil(() => HttpHelper.CURR_HTTP_COUNT == 0);
        foreach (string player in players)
        {
            LogOut();
            Kit.Init(player);
            Assert.Equal(written.Where(record => record.Key.Player == player).Select(record => $"{record.Key.Id}: {record.Value}").Order(),
                Store.GetAllUsers().Where(user => user.userId!.StartsWith("record")).Select(user => $"{user.userId}: {user.userName}").Order());
        }

        Assert.Empty(violations);
    }

    private void Act()
    {
        switch (random.Next(14))
        {
            case 0 or 1:
                LoadConfiguration();
                break;
            case 2:
                Users.GetUserNameById(Any(others));
                break;
            case 3:
                Users.GetUserInfoByIds([Any(others), Any(others)]);
                break;
            case 4:
                tasks.Add(Users.GetUserInfoByIdAsync([Any(others), Any(players)]));
                break;
            case 5 or 6:
                Write();
                break;
            case 7:
                ReadStore();
                break;
            case 8:
                Listen();
                break;
            case 9:
                Users.UpdateDestroyUserList();
                break;
            case 10:
                ChangePlayer();
                break;
            default:
                Any(Traffics).Disturb(random, nonsense);
                break;
        }
    }

    private void LoadConfiguration()
    {
        if (!isLoggedIn)
            return;
        var request = new Request(login, "configuration");
        requests.Add(request);
        CommonDataSDK.InitConfig(() => Call(request, "server", ends: false), text => Call(request, "copy", ends: false, text),
            text => Call(request, "text", ends: true, text), () => Call(request, "error", ends: true), 0);
    }

    private void Write()
    {
        string player = CommonDataSDK.UserId ?? "", id = "record " + random.Next(Records), name = $"{++lastNumber}";
        var user = new UserInfo(id) { userName = name };
        if (isLoggedIn)
            written[(player, id)] = name;
        switch (random.Next(3))
        {
            case 0:
                Store.ReplaceOrInsertUserInfo(user);
                break;
            case 1:
                tasks.Add(Store.ReplaceOrInsertUserInfoAsync(user));
                user.userName = "changed by the game";
                break;
            default:
                batch.Add(user);
                tasks.Add(Store.ReplaceOrInsertUserInfosTask(batch));
                batch.Clear();
                break;
        }
    }

    private void ReadStore()
    {
        if (!isLoggedIn)
            return;
        var request = new Request(login, "read");
        requests.Add(request);
        if (random.Next(2) == 0)
            Store.GetUserDataAsync(Any(others), _ => Call(request, "user", ends: true));
        else
            tasks.Add(Store.GetAllUsersAsync(_ => Call(request, "users", ends: true)));
    }

    private void Listen()
    {
        string package = "package " + random.Next(3);
        if (random.Next(3) == 0)
        {
            Users.UnRegisterOnUpdateAction(package);
            return;
        }

        int owner = login;
        Users.RegisterOnUpdateAction(package, users =>
        {
            if (users.Count == 0 || owner != login)
                violations.Add($"{users.Count} users for player {owner}, now {login}");
            users.Clear();
            React();
            Users.GetUserNameById("gone");
        });
    }

    private void ChangePlayer()
    {
        LogOut();
        if (random.Next(3) > 0)
            LogIn();
    }

    private void LogOut()
    {
        login += isLoggedIn ? 1 : 0;
        isLoggedIn = false;
        CommonDataSDK.Destroy();
    }

    private void LogIn()
    {
        Kit.Init(Any(players));
        isLoggedIn = true;
    }

    private void Call(Request request, string outcome, bool ends, string? configuration = null)
    {
        if (request.Login != login)
            violations.Add($"{request.Kind} of player {request.Login} reaches {login}: {outcome}");
        if (request.Outcomes.Contains(outcome) || ends && request.IsAnswered)
            violations.Add($"{request.Kind} has {string.Join(", ", request.Outcomes)} and now {outcome}");
        if (isLoggedIn && configuration?.Contains("\"userInfo\"") == true && !configuration.Contains($"\"userId\":\"{CommonDataSDK.UserId}\""))
            violations.Add($"{outcome} of another player: {configuration}");
        request.Outcomes.Add(outcome);
        request.IsAnswered |= ends;
        React();
    }

    private void React()
    {
        if (isCalm || depth == DeepestNesting)
            return;
        depth++;
        try
        {
            switch (random.Next(5))
            {
                case 0:
                    throw new InvalidOperationException("the game's");
                case 1:
                    ChangePlayer();
                    break;
                case 2:
                    Act();
                    Act();
                    break;
            }
        }
        finally
        {
            depth--;
        }
    }

    private T Any<T>(T[] values) => values[random.Next(values.Length)];

    private sealed class Request(int login, string kind)
    {
        public int Login => login;

        public string Kind => kind;

        public List<string> Outcomes { get; } = [];

        public bool IsAnswered { get; set; }
    }
}
