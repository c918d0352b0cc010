using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Builder.Models;

internal enum ModelKind
{
    /// <summary>The bones alone, with an animator and the attach points.</summary>
    Skeleton,

    /// <summary>Meshes without the armature, to be put on a skeleton or attached to a bone.</summary>
    Part,

    /// <summary>Bones and meshes together.</summary>
    Whole,

    /// <summary>Meshes whose clips are baked into a texture.</summary>
    Baked,
}

/// <summary>A ".model" file: says which template the builder makes from a .glb. The template takes the file's place and name.</summary>
internal sealed record ModelRecipe
{
    public const string Extension = ".model";

    private static readonly JsonSerializerOptions options = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new JsonStringEnumConverter(allowIntegerValues: false) },
    };

    public required ModelKind Kind { get; init; }

    /// <summary>The .glb as "@path".</summary>
    public required string Source { get; init; }

    /// <summary>The names of the nodes whose meshes are included; all when omitted.</summary>
    public string[]? Meshes { get; init; }

    /// <summary>The node for each attach point.</summary>
    public Dictionary<EStickBone, string> AttachPoints { get; init; } = [];

    /// <summary>A tag for each node name.</summary>
    public Dictionary<string, string> Tags { get; init; } = [];

    /// <summary>Components to add to the root, written as in a template.</summary>
    public JsonArray Components { get; init; } = [];

    /// <summary>For a skeleton or a whole model: the animator's controller as "@path".</summary>
    public string? Controller { get; init; }

    /// <summary>For a part: the node that becomes the template's origin, such as the grip of a weapon.</summary>
    public string? Origin { get; init; }

    /// <summary>For a baked model: the clips, the default one first. When omitted, all clips are baked as loops.</summary>
    public BakedClip[]? Clips { get; init; }

    /// <summary>For a baked model: frames per second.</summary>
    public int FrameRate { get; init; } = 30;

    public static ModelRecipe Read(SourceFile file)
    {
        try
        {
            return JsonSerializer.Deserialize<ModelRecipe>(file.ReadJson().Span, options) ?? throw new JsonException("It is empty.");
        }
        catch (JsonException e)
        {
            throw ContentException.Of(file.Path, e, "is not a valid model description");
        }
    }
}

internal sealed record BakedClip(string Name, bool Loops = true);
