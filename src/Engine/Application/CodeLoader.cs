using System.Collections.Immutable;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Runtime.Loader;

namespace Engine.Application;

/// <summary>Loads assemblies from bytes into the default load context.</summary>
internal static class CodeLoader
{
    private static readonly Lock gate = new();

    public static Assembly Load(byte[] bytes)
    {
        string name = NameOf(bytes) ?? throw new BadImageFormatException("The bytes are not a .NET assembly.");
        lock (gate)
        {
            foreach (Assembly loaded in AssemblyLoadContext.Default.Assemblies)
            {
                if (loaded.GetName().Name == name)
                    return loaded;
            }

            using var stream = new MemoryStream(bytes, writable: false);
            return AssemblyLoadContext.Default.LoadFromStream(stream);
        }
    }

    /// <summary>Reads the assembly name from the metadata; null if the bytes are not an assembly.</summary>
    public static string? NameOf(byte[] bytes)
    {
        try
        {
            using var image = new PEReader(ImmutableArray.Create(bytes));
            if (!image.HasMetadata)
                return null;
            MetadataReader metadata = image.GetMetadataReader();
            return metadata.IsAssembly ? metadata.GetString(metadata.GetAssemblyDefinition().Name) : null;
        }
        catch (BadImageFormatException)
        {
            return null;
        }
    }
}
