using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using SharpGLTF.Schema2;
using Material = Engine.Graphics.Material;
using Mesh = Engine.Graphics.Mesh;
using Texture = Engine.Graphics.Texture;

namespace Engine.Animation;

/// <summary>Makes a template of a .glb file. There x runs the other way, so everything is mirrored.</summary>
internal sealed class ModelReader
{
    private const int CurveSamples = 30;

    private readonly ModelRoot root;
    private readonly Dictionary<int, (int Width, int Height, byte[] Texels)> pictures = [];
    private readonly Dictionary<(int Mesh, int Part), Shape> shapes = [];
    private readonly Dictionary<int, SceneObject> objects = [];

    /// <summary>Decodes all that takes time; on any thread.</summary>
    public ModelReader(byte[] file)
    {
        root = ModelRoot.ParseGLB(file);
        foreach (Image image in root.LogicalImages)
            pictures.Add(image.LogicalIndex, Pictures.Decode(image.Content.Content.ToArray()));
        foreach (SharpGLTF.Schema2.Mesh mesh in root.LogicalMeshes)
        {
            foreach (MeshPrimitive part in mesh.Primitives)
            {
                if (part.GetVertexAccessor("POSITION") != null)
                    shapes.Add((mesh.LogicalIndex, part.LogicalIndex), new(part));
            }
        }
    }

    /// <summary>Makes template, meshes, materials and clips; on the main thread.</summary>
    public SceneObject Make(AssetFile file)
    {
        Dictionary<int, Texture> textures = pictures.ToDictionary(picture => picture.Key, picture => Texture.Of(picture.Value, mipmaps: true));
        Dictionary<int, Material> materials = [];
        foreach (SharpGLTF.Schema2.Material source in root.LogicalMaterials)
        {
            if (MaterialOf(source, textures) is { } material)
            {
                materials.Add(source.LogicalIndex, material);
                file.AddPart(material.Name, material);
            }
        }

        Dictionary<(int, int), Mesh> meshes = [];
        foreach (var (place, shape) in shapes)
        {
            string name = root.LogicalMeshes[place.Mesh].Name ?? $"Mesh {place.Mesh}";
            Mesh mesh = shape.Make(place.Part == 0 ? name : $"{name} {place.Part}");
            meshes.Add(place, mesh);
            file.AddPart(mesh.Name, mesh);
        }

        var template = new SceneObject(file.Name, null, isTemplate: true, isHeld: false);
        foreach (Node node in (root.DefaultScene ?? root.LogicalScenes.FirstOrDefault())?.VisualChildren ?? [])
            Add(node, template.Transform);
        foreach (Node node in root.LogicalNodes)
        {
            if (node.Mesh != null && objects.TryGetValue(node.LogicalIndex, out SceneObject? owner))
                Dress(owner, node, meshes, materials, file);
        }

        foreach (SharpGLTF.Schema2.Animation animation in root.LogicalAnimations)
        {
            string name = animation.Name ?? $"Clip {animation.LogicalIndex}";
            file.AddPart(name, new MotionClip(name, animation.Duration, loops: true, Tracks(animation)));
        }

        return template;
    }

    private static Vector3 Mirror(Vector3 v) => new(-v.X, v.Y, v.Z);

    private static Quaternion Mirror(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);

    private static Matrix4 Mirror(Matrix4x4 m)
    {
        (m.M12, m.M13, m.M14, m.M21, m.M31, m.M41) = (-m.M12, -m.M13, -m.M14, -m.M21, -m.M31, -m.M41);
        return Matrix4.FromRowVectors(m);
    }

    private static string NameOf(Node node) => node.Name ?? $"Node {node.LogicalIndex}";

    private static Material? MaterialOf(SharpGLTF.Schema2.Material source, Dictionary<int, Texture> textures)
    {
        if (Shader.Find("Stage/Lit") is not { } shader)
            return null;
        var material = new Material(shader) { Name = source.Name ?? $"Material {source.LogicalIndex}" };
        if (source.Alpha == AlphaMode.BLEND)
            material.Queue = 3000;
        if (source.FindChannel("BaseColor") is not { } color)
            return material;
        material.Set("_Color", new Color(color.Color.X, color.Color.Y, color.Color.Z, color.Color.W));
        if (color.Texture?.PrimaryImage is { } image)
        {
            Texture texture = textures[image.LogicalIndex];
            texture.Wrap = color.TextureSampler is { WrapS: TextureWrapMode.CLAMP_TO_EDGE } ? Wrap.Clamp : Wrap.Repeat;
            material.MainTexture = texture;
        }

        return material;
    }

    private void Add(Node node, Transform parent)
    {
        var made = new SceneObject(NameOf(node), parent);
        objects.Add(node.LogicalIndex, made);
        SharpGLTF.Transforms.AffineTransform pose = node.LocalTransform.GetDecomposed();
        made.Transform.SetLocalPoseQuietly(Mirror(pose.Translation), Mirror(pose.Rotation), pose.Scale);
        foreach (Node child in node.VisualChildren)
            Add(child, made.Transform);
    }

    private void Dress(SceneObject owner, Node node, Dictionary<(int, int), Mesh> meshes, Dictionary<int, Material> materials, AssetFile file)
    {
        foreach (MeshPrimitive part in node.Mesh.Primitives)
        {
            if (!meshes.TryGetValue((node.Mesh.LogicalIndex, part.LogicalIndex), out Mesh? mesh))
                continue;
            Renderer renderer;
            if (node.Skin is { } skin)
            {
                mesh.Skin ??= shapes[(node.Mesh.LogicalIndex, part.LogicalIndex)].Bind([.. skin.InverseBindMatrices.Select(Mirror)]);
                DrawnSkin drawn = owner.Add<DrawnSkin>();
                drawn.Mesh = mesh;
                drawn.Bones = [.. skin.Joints.Select(joint => objects.GetValueOrDefault(joint.LogicalIndex)?.Transform)];
                drawn.RootBone = skin.Skeleton is { } top && objects.TryGetValue(top.LogicalIndex, out SceneObject? first) ? first.Transform : drawn.Bones.FirstOrDefault();
                file.AddPart(mesh.Name, drawn);
                renderer = drawn;
            }
            else
            {
                DrawnMesh drawn = owner.Add<DrawnMesh>();
                drawn.Mesh = mesh;
                renderer = drawn;
            }

            if (part.Material != null && materials.TryGetValue(part.Material.LogicalIndex, out Material? material))
                renderer.SharedMaterial = material;
        }
    }

    private static BoneTrack[] Tracks(SharpGLTF.Schema2.Animation animation)
    {
        var tracks = new List<BoneTrack>();
        foreach (IGrouping<int, AnimationChannel> bone in animation.Channels.Where(channel => channel.TargetNode != null).GroupBy(channel => channel.TargetNode.LogicalIndex))
        {
            var track = new BoneTrack(NameHash.Of(NameOf(bone.First().TargetNode)), null, null, null);
            foreach (AnimationChannel channel in bone)
            {
                track = channel.TargetNodePath switch
                {
                    PropertyPath.translation => track with { Position = Track(channel.GetTranslationSampler(), Mirror, Vector3.Lerp) },
                    PropertyPath.rotation => track with { Rotation = Track(channel.GetRotationSampler(), Mirror, Quaternion.Slerp) },
                    PropertyPath.scale => track with { Scale = Track(channel.GetScaleSampler(), static v => v, Vector3.Lerp) },
                    _ => track,
                };
            }

            tracks.Add(track);
        }

        return [.. tracks];
    }

    private static KeyTrack<T> Track<T>(IAnimationSampler<T> sampler, Func<T, T> mirror, Func<T, T, float, T> mix)
    {
        if (sampler.InterpolationMode != AnimationInterpolationMode.CUBICSPLINE)
        {
            (float Time, T Value)[] keys = [.. sampler.GetLinearKeys()];
            return new([.. keys.Select(key => key.Time)], [.. keys.Select(key => mirror(key.Value))], sampler.InterpolationMode == AnimationInterpolationMode.STEP ? null : mix);
        }

        // Curves become short straight pieces.
        float[] ends = [.. sampler.GetCubicKeys().Select(key => key.Item1)];
        var curve = sampler.CreateCurveSampler();
        var times = new List<float>();
        for (int i = 0; i + 1 < ends.Length; i++)
        {
            int pieces = Math.Max(1, (int)MathF.Ceiling((ends[i + 1] - ends[i]) * CurveSamples));
            for (int piece = 0; piece < pieces; piece++)
                times.Add(ends[i] + (ends[i + 1] - ends[i]) * piece / pieces);
        }

        times.Add(ends[^1]);
        return new([.. times], [.. times.Select(time => mirror(curve.GetPoint(time)))], mix);
    }

    /// <summary>The arrays of a mesh.</summary>
    private sealed class Shape(MeshPrimitive part)
    {
        private readonly Vector3[] positions = [.. part.GetVertexAccessor("POSITION").AsVector3Array().Select(Mirror)];
        private readonly Vector3[] normals = [.. part.GetVertexAccessor("NORMAL")?.AsVector3Array().Select(Mirror) ?? []];
        private readonly Vector2[] uv = [.. part.GetVertexAccessor("TEXCOORD_0")?.AsVector2Array().Select(static uv => new Vector2(uv.X, 1 - uv.Y)) ?? []];
        private readonly Color32[] colors = [.. part.GetVertexAccessor("COLOR_0")?.AsColorArray(1).Select(static c => new Color(c.X, c.Y, c.Z, c.W).To32()) ?? []];
        private readonly Vector4[] bones = part.GetVertexAccessor("JOINTS_0")?.AsVector4Array().ToArray() ?? [], weights = part.GetVertexAccessor("WEIGHTS_0")?.AsVector4Array().ToArray() ?? [];
        // There a front's corners run counter-clockwise.
        private readonly int[] triangles = [.. part.GetTriangleIndices().SelectMany(static corners => new[] { corners.Item1, corners.Item3, corners.Item2 })];

        public Mesh Make(string name) => new() { Name = name, Positions = positions, Normals = normals, Uv = uv, Colors = colors, Triangles = triangles };

        public MeshSkin Bind(Matrix4[] inverses)
        {
            var corners = new BoneWeights[positions.Length];
            for (int i = 0; i < corners.Length && i < bones.Length && i < weights.Length; i++)
                corners[i] = new((ushort)bones[i].X, (ushort)bones[i].Y, (ushort)bones[i].Z, (ushort)bones[i].W, weights[i]);
            return new(corners, inverses);
        }
    }
}
