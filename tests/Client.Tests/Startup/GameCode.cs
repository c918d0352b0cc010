using System.Reflection;
using System.Reflection.Emit;
using Engine.Scene;

namespace Client.Tests.Startup;

/// <summary>
/// Emits a game of two assemblies; the second derives a class from the first. Their names are unique, because a process loads an assembly only once.
/// </summary>
internal sealed class GameCode
{
    private static int count;

    private readonly int number = ++count;

    public GameCode(string folder)
    {
        Directory.CreateDirectory(folder);
        Files = [$"{folder}/{BaseName}.dll", $"{folder}/{Name}.dll"];
        ConstructorInfo inherited = typeof(StageBehaviour).GetConstructor(BindingFlags.Instance | BindingFlags.NonPublic, [])!;
        var (part, constructor) = Write(BaseName, "Part", typeof(StageBehaviour), inherited, Files[0]);
        Write(Name, "Game", part, constructor, Files[1]);
    }

    public string BaseName => $"samplebase{number}";

    public string Name => $"samplegame{number}";

    /// <summary>The assembly files, in load order.</summary>
    public string[] Files { get; }

    /// <summary>The component's type name, as templates refer to it.</summary>
    public string Component => Name + ".Game";

    public bool IsLoaded => AppDomain.CurrentDomain.GetAssemblies().Any(assembly => assembly.GetName().Name == Name);

    private static (Type, ConstructorBuilder) Write(string assembly, string type, Type parent, ConstructorInfo inherited, string path)
    {
        var builder = new PersistedAssemblyBuilder(new AssemblyName(assembly), typeof(object).Assembly);
        TypeBuilder made = builder.DefineDynamicModule(assembly).DefineType($"{assembly}.{type}", TypeAttributes.Public, parent);
        ConstructorBuilder constructor = made.DefineConstructor(MethodAttributes.Public, CallingConventions.Standard, []);
        ILGenerator code = constructor.GetILGenerator();
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Call, inherited);
        code.Emit(OpCodes.Ret);
        made.CreateType();
        builder.Save(path);
        return (made, constructor);
    }
}
