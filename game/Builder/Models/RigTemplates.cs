using System.Text.Json.Nodes;
using Engine.Animation;
using Engine.Maths;
using Engine.Rendering;

namespace Builder.Models;

/// <summary>Fills the templates that the engine's animator moves: skeletons, whole models and parts.</summary>
internal sealed class RigTemplates(ModelSelection selection, JsonObject root)
{
    private readonly Dictionary<ModelNode, JsonObject> objects = [];

    /// <summary>A skeleton, or a whole model when meshes are selected.</summary>
    public void WriteRig()
    {
        foreach (ModelNode node in RigNodes())
            Add(node, node.Pose, node.Parent == null ? root : objects[node.Parent]);
        foreach (ModelNode node in selection.MeshNodes)
        {
            foreach (ModelMesh mesh in node.Meshes)
                AddBoundRenderer(objects[node], mesh);
        }

        if (selection.Recipe.Kind == ModelKind.Skeleton || selection.Recipe.Controller != null || selection.Model.Clips.Count > 0)
            root.AddComponent<Animator>(new() { [nameof(Animator.Controller)] = selection.Recipe.Controller });
        AddBoneInfo();
    }

    /// <summary>The meshes and attach points as direct children in their rest pose. The assembler binds the bones by name.</summary>
    public void WritePart()
    {
        Matrix4 toOrigin = selection.NodeOrNull(selection.Recipe.Origin) is { } origin ? AttachPoint.RestMatrix(origin).Inverse : Matrix4.Identity;
        foreach (ModelNode node in selection.MeshNodes.Union(selection.AttachPoints.OfType<ModelNode>()))
        {
            Matrix4 rest = toOrigin * node.RestMatrix;
            Add(node, new(rest.Position, rest.Rotation, rest.Scale), root);
        }

        foreach (ModelNode node in selection.MeshNodes)
        {
            // Also for rigid meshes: a character only tints and dissolves the skinned renderers of its parts.
            foreach (ModelMesh mesh in node.Meshes)
                objects[node].AddComponent<DrawnSkin>(RendererFields(mesh));
            if (node.Meshes.Select(mesh => mesh.Skin).FirstOrDefault(skin => skin != null) is { Joints: var joints })
                objects[node].AddComponent<BoneIndex>(new() { [nameof(BoneIndex.mBoneHash)] = BoneHashes(joints) });
        }

        if (selection.Recipe.AttachPoints.Count > 0)
            AddBoneInfo();
    }

    private static string BoneHashes(ModelNode[] joints) =>
        string.Join(';', joints.Select(joint => FormattableString.Invariant($"{NameHash.Of(joint.Name)}")));

    /// <summary>All nodes except those that only exist to show a mesh that is not selected.</summary>
    private IEnumerable<ModelNode> RigNodes()
    {
        ModelFile model = selection.Model;
        HashSet<ModelNode?> needed =
        [
            .. selection.MeshNodes, .. selection.AttachPoints, .. model.Nodes.Select(node => node.Parent),
            .. model.Meshes.SelectMany(mesh => mesh.Skin?.Joints ?? []),
        ];
        return model.Nodes.Where(node => node.Meshes.Count == 0 || needed.Contains(node));
    }

    private void Add(ModelNode node, BonePose pose, JsonObject parent)
    {
        JsonObject added = parent.AddChild(selection.ObjectFor(node, pose));
        added["id"] = $"node{objects.Count}";
        objects.Add(node, added);
    }

    private void AddBoundRenderer(JsonObject owner, ModelMesh mesh)
    {
        JsonObject fields = RendererFields(mesh);
        if (mesh.Skin is not { } skin)
        {
            owner.AddComponent<DrawnMesh>(fields);
            return;
        }

        fields[nameof(DrawnSkin.RootBone)] = ReferenceTo(skin.Root);
        fields[nameof(DrawnSkin.Bones)] = TemplateJson.Array(skin.Joints, ReferenceTo);
        owner.AddComponent<DrawnSkin>(fields);
    }

    private void AddBoneInfo()
    {
        Dictionary<ModelNode, string> ids = selection.AttachPoints.OfType<ModelNode>().Distinct().ToDictionary(node => node, AddAttachPoint);
        JsonArray points = TemplateJson.Array(selection.AttachPoints, node => node == null ? null : $"#{ids[node]}");
        root.AddComponent<CharacterBoneInfo>(new() { [nameof(CharacterBoneInfo.m_BoneArray)] = points });
    }

    /// <summary>Returns the id of the node itself or, when that is scaled, of a new child that is not.</summary>
    private string AddAttachPoint(ModelNode node)
    {
        JsonObject bone = objects[node];
        if (!AttachPoint.IsScaled(node))
            return $"{bone["id"]}";
        string id = $"{bone["id"]}point";
        bone.AddChild(TemplateJson.Object($"{node.Name} Point", AttachPoint.PoseOn(node)))["id"] = id;
        return id;
    }

    private JsonObject RendererFields(ModelMesh mesh) => new()
    {
        [nameof(DrawnMesh.Mesh)] = selection.PartReference(mesh.Name),
        [nameof(Renderer.SharedMaterial)] = selection.PartReference(mesh.Material.Name),
    };

    private JsonNode? ReferenceTo(ModelNode? node) => node != null && objects.TryGetValue(node, out JsonObject? target) ? $"#{target["id"]}" : null;
}
