using System.Globalization;
using System.Text.Json.Nodes;
using Engine.Application;
using KXSDK;
using KXSDK.Account;
using KXSDK.Common;

namespace Desktop.Native;

/// <summary>The one account of this installation. Its number stays in a file; the token holds for one login and is kept nowhere.</summary>
internal sealed class GuestAccount
{
    // Ten digits at least, and few enough for every JSON reader.
    private const long LowestId = 1_000_000_000, HighestId = 1L << 53;

    private static string Place => Folders.Persistent + "/sdk/guest.id";

    /// <summary>The account in the form of the SDK's answers. The first time makes it.</summary>
    public JsonObject SignIn()
    {
        bool isNew = !TryRead(out long userId);
        if (isNew)
        {
            userId = Random.Shared.NextInt64(LowestId, HighestId);
            Directory.CreateDirectory(Path.GetDirectoryName(Place)!);
            File.WriteAllText(Place, userId.ToString(CultureInfo.InvariantCulture));
        }

        return new()
        {
            ["userId"] = userId,
            ["token"] = Guid.NewGuid().ToString("N"),
            ["status"] = (int)AccountStatus.Normal,
            ["isNew"] = isNew,
            ["serverTs"] = KXUtils.GetServerTimeStampNow(),
            ["loginType"] = (int)LoginType.Guest,
            ["binds"] = new JsonArray(),
        };
    }

    private static bool TryRead(out long userId)
    {
        userId = 0;
        return File.Exists(Place) && long.TryParse(File.ReadAllText(Place), CultureInfo.InvariantCulture, out userId) && userId > 0;
    }
}
