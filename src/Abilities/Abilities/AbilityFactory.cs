using System.Reflection;

namespace GAS.Runtime;

internal static class AbilityFactory
{
    /// <summary>
    /// Instantiates the asset's ability class. Logs and returns null if the asset is null or the class is not an ability; logs and throws if
    /// there is no class or no matching constructor.
    /// </summary>
    public static AbstractAbility? Create(AbilityAsset? asset)
    {
        if (asset == null)
        {
            Log.Warning("[MIR] Try To Grant a NULL Ability!");
            return null;
        }

        Type? type = asset.AbilityType();
        try
        {
            ArgumentNullException.ThrowIfNull(type);
            const BindingFlags Flags = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DoNotWrapExceptions;
            if (Activator.CreateInstance(type, Flags, null, [asset], null) is AbstractAbility ability)
                return ability;
            LogInvalidAbilityType(asset, type);
            return null;
        }
        catch (Exception e) when (e is MissingMethodException or ArgumentNullException)
        {
            LogInvalidAbilityType(asset, type);
            throw;
        }
    }

    private static void LogInvalidAbilityType(AbilityAsset asset, Type? type) =>
        Log.Error($"[MIR] 创建能力失败: 请检查AbilityAsset实现类'{asset.GetType().FullName}'中的AbilityType()方法是否正确返回了能力类型(当前为'{type?.FullName ?? "null"}')。", asset);
}
