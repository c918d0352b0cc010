using System.Globalization;
using System.Text.Json.Nodes;
using Engine.Application;
using KXSDK;
using KXSDK.Account;
using KXSDK.Common;

namespace Desktop.Native;

/// <summary>This installation's guest account. The user id is stored in a file; the token is generated for each login and never stored.</summary>
internal sealed class GuestAccount
{
    // At least ten digits, and small enough for JSON parsers that read numbers as doubles.
    private const long MinId = 1_000_000_000, MaxId = 1L << 53;

    private static string IdPath => Folders.Persistent + "/sdk/guest.id";

    /// <summary>Returns the user data for a login result, creating the account on first use.</summary>
    public JsonObject SignIn()
    {
        bool isNew = !TryRead(out long userId);
        if (isNew)
        {
            userId = Random.Shared.NextInt64(MinId, MaxId);
            Directory.CreateDirectory(Path.GetDirectoryName(IdPath)!);
            File.WriteAllText(IdPath, userId.ToString(CultureInfo.InvariantCulture));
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
        return File.Exists(IdPath) && long.TryParse(File.ReadAllText(IdPath), CultureInfo.InvariantCulture, out userId) && userId > 0;
    }
}
