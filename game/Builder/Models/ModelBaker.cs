using System.Text.Json.Nodes;
using Engine.Animation;
using Engine.Graphics;
using Engine.Rendering;

namespace Builder.Models;

/// <summary>Bakes a model for <see cref="AnimationInstancing"/>: its animation data, a bone texture per skin and the materials that read them.</summary>
internal sealed class ModelBaker
{
    private readonly ModelSelection selection;
    private readonly List<string> warnings;
    private readonly int frameRate;
    private readonly int boneCount;
    private readonly List<BakedFrame> frames = [];
    private readonly JsonArray clips = [];
    private readonly JsonArray textures = [];
    private readonly List<SourceFile> files = [];

    public ModelBaker(ModelSelection selection, List<string> warnings)
    {
        this.selection = selection;
        this.warnings = warnings;
        frameRate = selection.Recipe.FrameRate;
        boneCount = selection.MeshNodes.SelectMany(node => node.Meshes).Select(mesh => mesh.Skin?.Joints.Length ?? 1).DefaultIfEmpty(1).Max();
    }

    /// <summary>Fills the template's root and returns the files that it refers to.</summary>
    public List<SourceFile> Bake(JsonObject root)
    {
        BakedClip[] wanted = selection.Recipe.Clips ?? [.. selection.Model.Clips.Select(clip => new BakedClip(clip.Name))];
        if (wanted.Length == 0 || frameRate <= 0)
            throw selection.Error("baking needs at least one clip and a positive frame rate");
        foreach (BakedClip clip in wanted)
            AddClip(selection.Clip(clip.Name), clip.Loops);
        var meshes = selection.MeshNodes.SelectMany(node => node.Meshes, (node, mesh) => (Node: node, Mesh: mesh));
        foreach (var group in meshes.GroupBy(item => (object?)item.Mesh.Skin ?? item.Node))
            AddRenderers(root, group.Key as ModelSkin ?? BoneTexture.RigidSkin((ModelNode)group.Key), group);

        root.AddComponent<AnimationInstancing>(new()
        {
            [nameof(AnimationInstancing.data)] = AddData(),
            [nameof(AnimationInstancing.playDefaultAnim)] = true,
            [nameof(AnimationInstancing._curclipName)] = wanted[0].Name,
        });
        return files;
    }

    private void AddClip(ModelClip clip, bool loops)
    {
        // A loop's last pose equals its first; any other clip has to end on it.
        int count = Math.Max(1, (int)Math.Min(MathF.Round(clip.Length * frameRate), 1e6f) + (loops ? 0 : 1));
        if ((long)(frames.Count + count) * boneCount * BoneTexture.TexelsPerBone > BoneTexture.Width * BoneTexture.MaxHeight)
            throw selection.Error($"the bone texture is full at the clip \"{clip.Name}\"; bake fewer clips or lower the frame rate");
        BakedFrame[] added = [.. Enumerable.Range(0, count).Select(frame => new BakedFrame(clip, Math.Min((float)frame / frameRate, clip.Length)))];
        clips.Add(new JsonObject
        {
            [nameof(TextureAnimationClip.name)] = clip.Name,
            [nameof(TextureAnimationClip.pixelStartIndex)] = frames.Count * boneCount * BoneTexture.TexelsPerBone,
            [nameof(TextureAnimationClip.frameCount)] = count,
            [nameof(TextureAnimationClip.frameRate)] = frameRate,
            [nameof(TextureAnimationClip.isLoop)] = loops,
            [nameof(TextureAnimationClip.bones)] = TemplateJson.Array(selection.AttachPoints.OfType<ModelNode>().Distinct(), node => new JsonObject
            {
                [nameof(TextureAnimationClip.Bone.boneName)] = node.Name,
                [nameof(TextureAnimationClip.Bone.frames)] = TemplateJson.Array(
                    added, frame => TemplateJson.Numbers(clip.MatrixOf(node, frame.Seconds) * AttachPoint.PoseOn(node).Matrix)),
            }),
        });
        frames.AddRange(added);
    }

    private void AddRenderers(JsonObject root, ModelSkin skin, IEnumerable<(ModelNode Node, ModelMesh Mesh)> meshes)
    {
        var texture = new BoneTexture(skin, frames, boneCount);
        if (texture.LosesScale)
            warnings.Add(selection.Describe($"the bones of \"{meshes.First().Node.Name}\" are scaled unevenly or by a clip, which baking leaves out"));
        string textureReference = AddTexture(texture);
        var materials = new Dictionary<ModelMaterial, string>();
        foreach (var (node, mesh) in meshes)
        {
            if (!materials.TryGetValue(mesh.Material, out string? material))
                materials.Add(mesh.Material, material = AddMaterial(mesh.Material, textureReference));
            root.AddChild(selection.ObjectFor(node, TemplateJson.Identity with { Scale = new(texture.Scale) })).AddComponent<DrawnMesh>(new()
            {
                [nameof(DrawnMesh.Mesh)] = selection.PartReference(mesh.Name),
                [nameof(DrawnMesh.SharedMaterial)] = material,
                [nameof(DrawnMesh.CustomBounds)] = TemplateJson.Numbers(texture.BoundsOf(mesh)),
            });
        }
    }

    private string AddTexture(BoneTexture texture)
    {
        string path = selection.OutputPath($"_bones{textures.Count}");
        var settings = new JsonObject
        {
            ["texels"] = Add(SourceFile.Made(path + ".bytes", texture.Texels)),
            ["width"] = BoneTexture.Width,
            ["height"] = texture.Height,
            ["format"] = nameof(PixelFormat.Rgba16Float),
            ["filter"] = nameof(Filter.Point),
        };
        string reference = Add(settings.ToFile(path + ".texture"));
        textures.Add(reference);
        return reference;
    }

    private string AddMaterial(ModelMaterial source, string boneTexture)
    {
        var values = new JsonObject
        {
            ["_SkinningTex"] = boneTexture,
            ["_MainTex"] = source.Image is { } image ? selection.PartReference(image.Name) : null,
            ["_Color"] = TemplateJson.Numbers(source.Color.R, source.Color.G, source.Color.B, source.Color.A),
        };
        foreach (var (name, value) in source.Values)
            values[name] = value;
        var material = new JsonObject
        {
            ["shader"] = "Stage/BakedSkin",
            ["blended"] = source.IsBlended,
            ["doubleSided"] = source.IsDoubleSided,
            ["keywords"] = source.IsCutout ? new JsonArray(ModelMaterial.CutoutKeyword) : [],
            ["values"] = values,
        };
        return Add(material.ToFile(selection.OutputPath($"_material{files.Count}.material")));
    }

    private string AddData() => Add(TemplateJson.Typed<AnimationData>(new()
    {
        [nameof(AnimationData.boneCount)] = boneCount,
        [nameof(AnimationData.exportBoneName)] = TemplateJson.Array(selection.AttachPoints, node => node?.Name ?? ""),
        [nameof(AnimationData.animaTexture)] = textures,
        [nameof(AnimationData.clips)] = clips,
    }).ToFile(selection.OutputPath("_animation.data")));

    /// <summary>Returns the reference to the file.</summary>
    private string Add(SourceFile file)
    {
        files.Add(file);
        return "@" + file.Path;
    }
}
