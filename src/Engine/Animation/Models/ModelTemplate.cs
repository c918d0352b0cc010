using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>Makes the template of a decoded model and registers its meshes, materials, textures and clips as parts of the asset.</summary>
internal sealed class ModelTemplate(ModelFile model, AssetFile file)
{
    private readonly Dictionary<ModelImage, Texture> textures = [];
    private readonly Dictionary<ModelMaterial, Material> materials = [];
    private readonly Dictionary<ModelMesh, Mesh> meshes = [];

    public SceneObject Make()
    {
        foreach (ModelImage image in model.Images)
            textures.Add(image, AddPart(image.Name, image.MakeTexture()));
        if (Shader.Find("Stage/Lit") is { } shader)
        {
            foreach (ModelMaterial material in model.Materials)
                materials.Add(material, AddPart(material.Name, MakeMaterial(material, shader)));
        }

        foreach (ModelMesh mesh in model.Meshes)
            meshes.Add(mesh, AddPart(mesh.Name, mesh.MakeMesh()));
        foreach (ModelClip clip in model.Clips)
            AddPart(clip.Name, new MotionClip(clip.Name, clip.Length, loops: true, clip.Tracks));

        var template = new SceneObject(file.Name, null, isTemplate: true, isHeld: false);
        var transforms = new Dictionary<ModelNode, Transform>();
        foreach (ModelNode node in model.Nodes)
        {
            Transform made = new SceneObject(node.Name, node.Parent == null ? template.Transform : transforms[node.Parent]).Transform;
            made.SetLocalPoseQuietly(node.Pose.Position, node.Pose.Rotation, node.Pose.Scale);
            transforms.Add(node, made);
        }

        foreach (ModelNode node in model.Nodes)
        {
            foreach (ModelMesh mesh in node.Meshes)
                AddRenderer(transforms[node].SceneObject, mesh, transforms).SharedMaterial = materials.GetValueOrDefault(mesh.Material);
        }

        return template;
    }

    private T AddPart<T>(string name, T part) where T : EngineObject
    {
        part.Name = name;
        file.AddPart(name, part);
        return part;
    }

    private Material MakeMaterial(ModelMaterial source, Shader shader)
    {
        var material = new Material(shader) { IsBlended = source.IsBlended, IsDoubleSided = source.IsDoubleSided };
        material.SetKeyword(ModelMaterial.CutoutKeyword, source.IsCutout);
        material.Set("_Color", source.Color);
        if (source.Image is { } image)
            material.MainTexture = textures[image];
        foreach (var (name, value) in source.Values)
            material.Set(name, value);
        return material;
    }

    private Renderer AddRenderer(SceneObject owner, ModelMesh mesh, Dictionary<ModelNode, Transform> transforms)
    {
        if (mesh.Skin is not { } skin)
        {
            DrawnMesh rigid = owner.Add<DrawnMesh>();
            rigid.Mesh = meshes[mesh];
            return rigid;
        }

        DrawnSkin skinned = owner.Add<DrawnSkin>();
        skinned.Mesh = meshes[mesh];
        skinned.Bones = [.. skin.Joints.Select(transforms.GetValueOrDefault)];
        skinned.RootBone = transforms.GetValueOrDefault(skin.Root);
        file.AddPart(mesh.Name, skinned);
        return skinned;
    }
}
