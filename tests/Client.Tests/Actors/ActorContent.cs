/*
 * Builds in memory the asset package that the actor tests load. Files hands out a bundle list, the
 * glTF rig from MakeRig and the JSON entries from Documents, while Effects adds particle templates
 * separately. The entries refer to one another and to the rig by path and name, so a bone, mesh or
 * clip renamed in one place must be renamed in the others. Helpers such as Node, Bone and
 * Component return anonymous objects whose property names become the JSON keys. A few entries are
 * templates of the wrong shape, which the tests use to make loads fail.
 */
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using SharpGLTF.Schema2;

namespace Client.Tests.Actors;

/// <summary>Source content for the actor tests and benchmarks: a 20-bone skeleton, parts, whole models and clips.</summary>
internal static class ActorContent
{
    /// <summary>
    /// The rig's node, the templates' name and id, and the part hashes are all derived from this
    /// one string. They have to agree, or a part no longer finds its bone.
    /// </summary>
    public const string Pelvis = "Bip001 Pelvis";
    public const int DanceClips = 16;

    private const string Assets = "Assets/BrennAssets";
    /// <summary>
    /// The @ marks a reference to another asset, and a #name added behind it picks a clip or mesh
    /// inside the rig. References leave out the "Main/" that Files puts before the same path.
    /// </summary>
    private const string Rig = $"@{Assets}/Shared/rig.glb";
    private const string Material = $"@{Assets}/Shared/skin.material";
    private const string Controller = $"@{Assets}/Character_Anim/hero.controller";
    /// <summary>
    /// Together with pelvis, head and hand this makes 20 bones. The tail bones are siblings under
    /// the pelvis, not a chain, and no mesh is skinned to them; they add bones to the skeleton and
    /// channels to "run".
    /// </summary>
    private const int TailBones = 17;

    /// <summary>Paths begin with the package.</summary>
    public static IEnumerable<(string Path, byte[] Content)> Files()
    {
        yield return ("Main/bundles.json", """[{ "path": "", "builtIn": true }]"""u8.ToArray());
        yield return ($"Main/{Assets}/Shared/rig.glb", MakeRig());
        // A string is written as it stands, which allows content such as "[]"; everything else is
        // serialized by its runtime type, so nested anonymous objects keep their properties.
        foreach (var (path, value) in Documents())
            yield return ($"Main/{Assets}/{path}", Encoding.UTF8.GetBytes(value as string ?? JsonSerializer.Serialize(value)));
    }

    /// <summary>The effects "fire", which loops, and "spark".</summary>
    public static IEnumerable<(string Path, byte[] Content)> Effects() =>
    [
        ($"Main/{Assets}/Particle/fx.material", """{ "shader": "Stage/Effect" }"""u8.ToArray()),
        Effect("fire", loops: true),
        Effect("spark", loops: false),
    ];

    /// <summary>Two emitters, the second one drawn above the first.</summary>
    private static (string Path, byte[] Content) Effect(string name, bool loops) => ($"Main/{Assets}/Particle/{name}.template", Encoding.UTF8.GetBytes($$"""
        { "name": "{{name}}", "components": [
            { "type": "ParticleEmitter", "id": "main", "fields": { "Duration": 1, "Lifetime": 0.5, "Loops": {{(loops ? "true" : "false")}}, "SharedMaterial": "@{{Assets}}/Particle/fx.material" } },
            { "type": "FxSetting", "fields": { "mFxConfList": [{ "particle": "#main", "fxlevel": 3, "maxParticle": 2570 }] } },
            { "type": "QUON.Common.ParticleHelper", "fields": { "renders": ["#main"] } } ],
          "children": [{ "name": "glow", "components": [
            { "type": "ParticleEmitter", "fields": { "Order": 2, "SharedMaterial": "@{{Assets}}/Particle/fx.material" } }] }] }
        """));

    private static IEnumerable<(string Path, object Value)> Documents()
    {
        yield return ("Shared/skin.material", new { shader = "Stage/Lit" });
        // Same content as the shared material but under its own folder, where a test loads it by
        // the key "skin". The templates refer to the shared one.
        yield return ("Character_Material/skin.material", new { shader = "Stage/Lit" });

        // Each clip asset wraps the rig animation of the same name. Only "die" is marked as not
        // looping.
        foreach (string clip in (string[])["idle", "run", "die"])
            yield return ($"Shared/{clip}.clip", new { clip = $"{Rig}#{clip}", loops = clip != "die" });
        yield return ("Character_Anim/hero.controller", new { states = (object[])[State("idle"), State("run"), State("die")], @default = "idle" });
        // "c0" is 1.2 s long and doesn't loop; the others are loops of 1 s.
        for (int i = 0; i < DanceClips; i++)
            yield return ($"Character_Anim/dance/c{i}.clip", new { clip = i == 0 ? $"{Rig}#die" : $"{Rig}#run", loops = i != 0 });

        // The Animator gets no controller here, unlike the knight's below, so a character built on
        // this skeleton shows whether one is supplied during assembly.
        yield return ("Character_Bone/hero.template", Node("hero", [Component("Animator"), AttachPoints()], Bones()));
        // This skeleton has a child named "body" of its own and no attach points, which covers a
        // name clash with the body part that is added to it.
        yield return ("Character_Bone/dressed.template", Node("dressed", [], Bones(), Node("body")));
        // Valid JSON, but an array where a template is an object: the file is found and still
        // gives no model. "missing", which the tests also ask for, has no file at all.
        yield return ("Character_Bone/broken.template", "[]");

        // One entry per joint of the rig's skin, in the order of BindJoints: pelvis, head, hand.
        // The -1 names no bone, so the third slot of a bound part stays null.
        string hashes = $"{Hash(Pelvis)};{Hash("Head")};-1";
        yield return ("Character_Mesh/slim.template", Part("slim", "Slim", hashes));
        yield return ("Character_Mesh/wide.template", Part("wide", "Wide", hashes));
        // Shares the key "hero" with the skeleton in Character_Bone, so that loaders which mix up
        // the two kinds are caught.
        yield return ("Character_Mesh/hero.template", Part("namesake", "Slim", hashes));
        // Only the first entry can be resolved: "x" is no number, and "Nowhere" hashes to a bone
        // that the skeleton lacks. The expected bones are pelvis, null, null.
        yield return ("Character_Mesh/garbled.template", Part("garbled", "Slim", $"{Hash(Pelvis)};x;{Hash("Nowhere")}"));
        // Hair names its own fitting point by id, the "Crown" child that Grip makes; the hat below
        // has the component without an array.
        object crownPoint = Component("CharacterBoneInfo", new { m_BoneArray = (string[])["#Crown"] });
        yield return ("Character_Mesh/hair.template", Node("hair", [crownPoint, Skin("Hair")], Grip("Crown")));
        yield return ("Character_Mesh/hat.template", Node("hat", [Component("CharacterBoneInfo"), Skin("Hair")]));

        yield return ("ModelTemplate/sword.template", Node("sword", [Cube()], Grip("Grip")));
        yield return ("ModelTemplate/broken.template", "[]");
        yield return ("ModelTemplate/paint.material", new { shader = "Stage/Lit" });
        // Three cubes, of which the cape is inactive. A count of the active renderers with a
        // material therefore gives 2, a number that AssemblyTests relies on.
        yield return ("ModelTemplate/knight.template", Node(
            "knight",
            [Component("Animator", new { Controller }), AttachPoints()],
            Bones(),
            Node("armor", [Cube()]),
            new { name = "shadow", tag = "SetLayerFilter", components = (object[])[Cube()] },
            new { name = "cape", active = false, components = (object[])[Cube()] }));

        // Both clips share one data asset and are told apart by their start index, 0 and 100. Each
        // has ten frames for the single bone in exportBoneName.
        object[] clips = [BakedClip("idle", 0, loops: true), BakedClip("die", 100, loops: false)];
        yield return ("Shared/soldier.data", new
        {
            type = "AnimationData",
            fields = new { boneCount = 1, exportBoneName = (string[])["Head"], clips },
        });
        yield return ("ModelTemplate/soldier.template", Node(
            "soldier",
            [Component("AnimationInstancing", new { data = $"@{Assets}/Shared/soldier.data", playDefaultAnim = true, _curclipName = "idle" })],
            Node("mesh", [Cube()])));
    }

    /// <summary>
    /// Uses the engine's own hash, so the numbers in the templates match those computed from bone
    /// names at run time.
    /// </summary>
    private static int Hash(string bone) => Engine.Maths.NameHash.Of(bone);

    /// <summary>
    /// Missing components become an empty array rather than a JSON null.
    /// </summary>
    private static object Node(string name, object[]? components = null, params object[] children) => new { name, components = components ?? [], children };

    /// <summary>
    /// The id repeats the name, because references inside a template, such as "#Head", go by id.
    /// </summary>
    private static object Bone(string name, float[] position, params object[] children) => new { name, id = name, position, children };

    /// <summary>
    /// The offset and the quarter turn are there to be undone: had the point no pose of its own, a
    /// fitting that ignored it would still look right.
    /// </summary>
    private static object Grip(string name) => new { name, id = name, position = (float[])[0.1f, 0.2f, 0], rotation = (float[])[0, 90, 0] };

    private static object Bones() =>
        Bone(Pelvis, [0, 1, 0], [Bone("Head", [0, 0.5f, 0]), Bone("Hand", [0.5f, 0, 0]), .. Tail()]);

    private static IEnumerable<object> Tail() => Enumerable.Range(0, TailBones).Select(i => Bone($"Tail{i}", [0, 0, 0]));

    private static object Component(string type, object? fields = null) => new { type, fields = fields ?? new { } };

    /// <summary>
    /// The position in the array is the attach index: 0 is the head, 4 the hand, and 1 to 3 are
    /// empty. Index 5 and above lie outside the array.
    /// </summary>
    private static object AttachPoints() => Component("CharacterBoneInfo", new { m_BoneArray = (string?[])["#Head", null, null, null, "#Hand"] });

    private static object Cube() => Component("DrawnMesh", new { Mesh = "!Cube", SharedMaterial = Material });

    private static object Skin(string mesh) => Component("DrawnSkin", new { Mesh = $"{Rig}#{mesh}", SharedMaterial = Material });

    /// <summary>
    /// The parameter mBoneHash also names the JSON field, so renaming it would change the template.
    /// </summary>
    private static object Part(string name, string mesh, string mBoneHash) => Node(name, [Skin(mesh), Component("BoneIndex", new { mBoneHash })]);

    private static object State(string name) => new { name, clip = $"@{Assets}/Shared/{name}.clip" };

    /// <summary>Ten frames in a second, with the head at a height of 2.</summary>
    private static object BakedClip(string name, int pixelStartIndex, bool loops)
    {
        // The matrix is written row by row with the translation in the last column, so the 2 that
        // ends the second row is the height. All ten frames are equal, which makes the pose
        // independent of the playing time.
        object head = new { boneName = "Head", frames = Enumerable.Repeat((float[])[1, 0, 0, 0, 0, 1, 0, 2, 0, 0, 1, 0, 0, 0, 0, 1], 10) };
        return new { name, pixelStartIndex, frameCount = 10, frameRate = 10, isLoop = loops, bones = (object[])[head] };
    }

    /// <summary>
    /// Creates the nodes first, then the skin, the meshes and the animations, since each step needs
    /// nodes or the skin from those before it.
    /// </summary>
    private static byte[] MakeRig()
    {
        ModelRoot root = ModelRoot.CreateModel();
        Node pelvis = root.UseScene("scene").CreateNode(Pelvis).WithLocalTranslation(Vector3.UnitY);
        Node head = pelvis.CreateNode("Head").WithLocalTranslation(Vector3.UnitY / 2);
        // The hand is at x = -0.5 here and at 0.5 in Bones, while pelvis and head have the same
        // offsets in both.
        Node hand = pelvis.CreateNode("Hand").WithLocalTranslation(Vector3.UnitX / -2);
        Node[] tail = [.. Enumerable.Range(0, TailBones).Select(i => pelvis.CreateNode($"Tail{i}"))];
        SharpGLTF.Schema2.Skin skin = root.CreateSkin("Bones");
        // This order sets the joint numbers: pelvis 0, head 1, hand 2. AddQuad writes 0 and 1 into
        // the vertices, and the hashes in Documents follow the same order.
        skin.BindJoints(pelvis, head, hand);
        AddQuad(root, "Slim", skin, halfWidth: 0.2f, height: 1.5f);
        AddQuad(root, "Wide", skin, halfWidth: 0.6f, height: 1.5f);
        AddQuad(root, "Hair", skin: null, halfWidth: 0.3f, height: 0.6f);
        AddTurn(root.CreateAnimation("idle"), [head], Vector3.UnitY, seconds: 1);
        // Turns 19 of the 20 bones, all but the pelvis, whereas "idle" turns the head alone and
        // "die" the pelvis alone.
        AddTurn(root.CreateAnimation("run"), [head, hand, .. tail], Vector3.UnitX, seconds: 1);
        AddTurn(root.CreateAnimation("die"), [pelvis], Vector3.UnitZ, seconds: 1.2f);
        return root.WriteGLB().ToArray();
    }

    private static Node WithLocalTranslation(this Node node, Vector3 translation)
    {
        node.LocalMatrix = Matrix4x4.CreateTranslation(translation);
        return node;
    }

    private static void AddTurn(SharpGLTF.Schema2.Animation clip, Node[] bones, Vector3 axis, float seconds)
    {
        // Two keys, from no turn at 0 to 90 degrees at the end, so the last key also sets the
        // clip's length. Halfway through, the turn is 45 degrees.
        var keys = new Dictionary<float, Quaternion> { [0] = Quaternion.Identity, [seconds] = Quaternion.CreateFromAxisAngle(axis, MathF.PI / 2) };
        foreach (Node bone in bones)
            clip.CreateRotationChannel(bone, keys, linear: true);
    }

    /// <summary>An upright quad, visible from both sides. With a skin its lower edge follows the pelvis and its upper edge the head.</summary>
    private static void AddQuad(ModelRoot root, string name, SharpGLTF.Schema2.Skin? skin, float halfWidth, float height)
    {
        Vector3[] corners = [new(-halfWidth, 0, 0), new(halfWidth, 0, 0), new(halfWidth, height, 0), new(-halfWidth, height, 0)];
        // Two triangles, 0-1-2 and 2-3-0, followed by the same two wound the other way for the
        // back. No index buffer is used, so the four corners become 12 vertices.
        Vector3[] positions = [.. ((int[])[0, 1, 2, 2, 3, 0, 0, 3, 2, 2, 1, 0]).Select(corner => corners[corner])];
        // UseScene returns the scene that MakeRig made under this name, so the quads and the bones
        // share one scene.
        Node node = root.UseScene("scene").CreateNode(name + "Node");
        node.Mesh = root.CreateMesh(name);
        MeshPrimitive primitive = node.Mesh.CreatePrimitive();
        Set("POSITION", positions, DimensionType.VEC3, EncodingType.FLOAT);
        Set("NORMAL", Array.ConvertAll(positions, _ => Vector3.UnitY), DimensionType.VEC3, EncodingType.FLOAT);
        if (skin is null)
            return;
        // Each uint supplies the four joint bytes of one vertex. On a little-endian machine 1u is
        // stored as 1, 0, 0, 0, so an upper corner names the head first; a lower one is all zeros,
        // the pelvis.
        Set("JOINTS_0", Array.ConvertAll(positions, corner => corner.Y > 0 ? 1u : 0u), DimensionType.VEC4, EncodingType.UNSIGNED_BYTE);
        // The full weight goes to the first of the four joints, so the other three have no effect.
        Set("WEIGHTS_0", Array.ConvertAll(positions, _ => Vector4.UnitX), DimensionType.VEC4, EncodingType.FLOAT);
        node.Skin = skin;

        void Set<T>(string attribute, T[] values, DimensionType dimensions, EncodingType encoding) where T : unmanaged
        {
            // The values are copied as raw bytes, so T must have exactly the size of the declared
            // format: Vector3 is 12 bytes for three floats, and uint is 4 bytes for four unsigned
            // bytes.
            Accessor accessor = root.CreateAccessor();
            BufferView view = root.UseBufferView(MemoryMarshal.AsBytes<T>(values).ToArray(), 0, null, 0, BufferMode.ARRAY_BUFFER);
            accessor.SetVertexData(view, 0, values.Length, new SharpGLTF.Memory.AttributeFormat(dimensions, encoding));
            primitive.SetVertexAccessor(attribute, accessor);
        }
    }
}
