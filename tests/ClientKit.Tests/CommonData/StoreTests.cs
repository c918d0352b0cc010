using System.Reflection;
using Engine.Application;
using Microsoft.Data.Sqlite;
using Package.Runtime.CommonUtils;
using Plugins.ORVKCommonDataSDK;

namespace ClientKit.Tests.CommonData;

public sealed class StoreTests
{
    private static CommonDataDBManager Store => CommonDataDBManager.Instance;

    [Fact]
    public void Every_column_comes_back_as_it_was_written()
    {
        using var kit = new Kit();
        Kit.Init();
        var user = new UserInfo { extra = """{"headBoxDecorations":{"leftTopIcon":"gem"}}""" };
        FieldInfo[] stored = [.. typeof(UserInfo).GetFields().Where(field => field.GetCustomAttribute<ColumnAttribute>() != null)];
        for (int i = 0; i < stored.Length; i++)
        {
            if (stored[i].Name != "extra")
                stored[i].SetValue(user, stored[i].FieldType == typeof(string) ? $"it's {i}" : Convert.ChangeType(i + 1, stored[i].FieldType));
        }

        Store.ReplaceOrInsertUserInfo(user);
        Assert.Equal(2, Store.ReplaceOrInsertUserInfos([new UserInfo("b"), new UserInfo("b") { userName = "later" }]));
        UserInfo read = Store.GetUserData(user.userId)!;
        foreach (FieldInfo field in stored)
            Assert.Equal(field.GetValue(user), field.GetValue(read));
        Assert.Equal("gem", read.extraObj!.headBoxDecorations!.leftTopIcon);
        Assert.Equal([user.userId, "b"], Store.GetAllUsers().Select(one => one.userId));
        Assert.Equal(("later", "", ""), (Store.GetUserData("b")!.userName, Store.GetUserData("b")!.headPicUrl, Store.GetUserData("b")!.extra));
        Assert.Null(Store.GetUserData("c"));
    }

    [Fact]
    public void An_older_table_gets_the_columns_that_it_lacks()
    {
        using var kit = new Kit();
        string path = kit.Persistent + "/commonData/..%2Fquon/0/42;Mode=Memory/pluv_commonData_3.db";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using (var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString()))
        {
            connection.Open();
            using SqliteCommand command = connection.CreateCommand();
            command.CommandText = "CREATE TABLE table_user(userId TEXT PRIMARY KEY, future TEXT); INSERT INTO table_user VALUES('old', 'x')";
            command.ExecuteNonQuery();
        }

        Kit.Init("42;Mode=Memory", "../quon");
        Assert.Equal((-1, null), (Store.GetUserData("old")!.serverId, Store.GetUserData("old")!.userName));
        Store.ReplaceOrInsertUserInfo(new UserInfo("new") { country = "PT" });
        Assert.Equal("PT", Store.GetUserData("new")!.country);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_damaged_store_is_replaced(int soundPages)
    {
        const int pageSize = 4096, users = 1000;
        using var kit = new Kit();
        Kit.Init();
        Store.ReplaceOrInsertUserInfos([.. Enumerable.Range(0, users).Select(i => new UserInfo($"{i}"))]);
        kit.Restart();
        string file = Assert.Single(Directory.GetFiles(kit.Persistent + "/commonData", "*.db", SearchOption.AllDirectories));
        byte[] content = File.ReadAllBytes(file);
        content.AsSpan(soundPages * pageSize).Fill(7);
        File.WriteAllBytes(file, content);
        Kit.Init();
        Assert.InRange(Store.GetAllUsers().Count, 0, users - 1);

        Store.ReplaceOrInsertUserInfo(new UserInfo("77") { userName = "Ann" });
        Assert.Equal("Ann", Assert.Single(Store.GetAllUsers()).userName);
    }

    [Fact]
    public void An_unopened_store_returns_nothing_and_a_closed_one_skips_callbacks()
    {
        using var kit = new Kit();
        Assert.Equal((null, 0), (Store.GetUserData("a"), Store.ReplaceOrInsertUserInfos([new UserInfo("a")])));
        Assert.Empty(Store.GetAllUsers());

        Kit.Init();
        CommonDataDBManager store = Store;
        bool invoked = false;
        store.GetUserDataAsync("", user => invoked = user == null);
        Assert.True(invoked);
        store.GetUserDataAsync("a", _ => invoked = false);
        kit.Host.WaitUntil(() => !invoked);

        // Close races with a read that has already passed the dirty check; the read must finish either way.
        Task reading = store.GetAllUsersAsync(_ => invoked = true);
        store.Close();
        kit.Run(reading);
        invoked = false;
        CommonDataSDK.Destroy();
        store.GetUserDataAsync("a", _ => invoked = true);
        Assert.Equal(0, kit.Run(store.ReplaceOrInsertUserInfosTask([new UserInfo("a")])));
        kit.Host.Step(frames: 3);
        Assert.False(invoked);
        Assert.NotSame(store, Store);
    }

    [Fact]
    public void Writes_land_in_the_order_of_their_calls_as_they_were_called()
    {
        const int users = 300;
        using var kit = new Kit();
        Kit.Init();
        var batch = new List<UserInfo>();
        var batches = new List<Task<int>>();
        for (int i = 0; i < users; i++)
        {
            var user = new UserInfo($"{i}") { userName = "old" };
            Store.ReplaceOrInsertUserInfoAsync(user).Forget();
            user.userName = i % 2 == 0 ? "new" : "in between";
            batch.Add(user);
            batches.Add(Store.ReplaceOrInsertUserInfosTask(batch));
            batch.Clear();
            if (i % 2 != 0)
                Store.ReplaceOrInsertUserInfo(new UserInfo($"{i}") { userName = "new" });
            user.userName = "never written";
        }

        Assert.Equal(users, kit.Run(Task.WhenAll(batches)).Sum());
        Assert.Equal(["new"], Store.GetAllUsers().Select(user => user.userName).Distinct());
    }

    [Fact]
    public void Records_without_an_id_are_not_stored()
    {
        using var kit = new Kit();
        Kit.Init();
        Store.ReplaceOrInsertUserInfo(new UserInfo());
        kit.Run(Store.ReplaceOrInsertUserInfoAsync(new UserInfo("")));
        Assert.Equal(1, Store.ReplaceOrInsertUserInfos([new UserInfo(), new UserInfo("77"), new UserInfo("")]));
        Assert.Equal("77", Assert.Single(Store.GetAllUsers()).userId);
    }

    [Fact]
    public void Written_records_survive_a_killed_process()
    {
        using var kit = new Kit();
        Kit.Init();
        string folder = kit.Persistent + "/commonData/quon/0", killed = kit.Persistent + "/killed";
        Directory.CreateDirectory(killed);
        Store.ReplaceOrInsertUserInfos([.. Enumerable.Range(0, 50).Select(i => new UserInfo("many" + i))]);
        Store.ReplaceOrInsertUserInfo(new UserInfo("last"));

        // Copying the open database's files gives the state that a killed process leaves behind.
        foreach (string file in Directory.GetFiles(folder + "/42"))
            File.Copy(file, $"{killed}/{Path.GetFileName(file)}");
        using var connection = new SqliteConnection($"Data Source={killed}/pluv_commonData_3.db;Pooling=False");
        connection.Open();
        using SqliteCommand command = connection.CreateCommand();
        command.CommandText = "SELECT count(*) FROM table_user";
        Assert.Equal(51L, command.ExecuteScalar());
    }
}
