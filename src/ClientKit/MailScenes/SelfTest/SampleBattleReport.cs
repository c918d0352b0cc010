using System.Text.Json;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The content of the self-test's mails: a made-up JSON battle report of about 9 KB.</summary>
internal static class SampleBattleReport
{
    private const int Rounds = 60;

    /// <summary>Base64 of gzip, so that every send exercises the unpacking too.</summary>
    public static string Packed { get; } = GzipUtils.gzip(JsonSerializer.Serialize(new
    {
        attacker = Side("Red convoy", losses: 14),
        defender = Side("Blue convoy", losses: 9),
        rounds = Enumerable.Range(1, Rounds).Select(Round).ToArray(),
        droppedItems = Enumerable.Range(1, 6).Select(item => new { itemId = 2000 + item, count = item * 25 }).ToArray(),
    }));

    private static object Side(string name, int losses) =>
        new { name, units = Enumerable.Range(1, 5).Select(tier => new { unitId = 100 + tier, count = 400 * tier, lost = losses * tier }).ToArray() };

    private static object Round(int round) => new
    {
        round,
        attackerTruck = new { truckId = round % 5 + 1, damage = 120 + round * 7 % 90, remainingArmor = 9000 - round * 130 },
        defenderTruck = new { truckId = round % 3 + 1, damage = 110 + round * 11 % 80, remainingArmor = 9400 - round * 150 },
    };
}
