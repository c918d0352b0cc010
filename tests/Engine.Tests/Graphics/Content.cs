using System.Text;
using Engine.Assets;

namespace Engine.Tests.Graphics;

/// <summary>Bundles of a few small files, and the colours that tests draw with.</summary>
internal static class Content
{
    public static readonly Color32 White = new(255, 255, 255), Black = new(0, 0, 0), Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255);

    /// <summary>A shader that fills the target with the colour that the body puts into "result".</summary>
    public static (string, object)[] Filling(string name, string uniforms, string body, string more = "") =>
    [
        ($"{name}.shader", $$"""{ "name": "{{name}}", "passes": [ { "vertex": "fill.vert", "fragment": "{{name}}.frag", "cull": "off" } ] {{more}} }"""),
        ("fill.vert", "#include \"engine.glsl\"\nvoid main() { gl_Position = Project(aPosition); }"),
        ($"{name}.frag", $"{uniforms} out vec4 result; void main() {{ {body} }}"),
    ];

    public static Bundle Open(params (string Path, object Content)[] files)
    {
        string path = Path.GetTempFileName();
        Bundle.Write(path, files.DistinctBy(file => file.Path)
            .Select(file => (file.Path, file.Content as byte[] ?? Encoding.UTF8.GetBytes((string)file.Content))));
        byte[] bytes = File.ReadAllBytes(path);
        File.Delete(path);
        return Bundle.Open(bytes)!;
    }
}
