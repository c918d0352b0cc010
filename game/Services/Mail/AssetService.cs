using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Services.Files;

namespace Services.Mail;

/// <summary>Takes signed multipart uploads and publishes them through the file service.</summary>
public sealed class AssetService(ServiceKeys keys, FileService files) : IService
{
    public const string Path = "/v2/common/assets/upload";

    private readonly ConcurrentQueue<Upload> uploads = new();

    public Traffic Traffic { get; } = new();

    /// <summary>The accepted uploads, oldest first.</summary>
    public IReadOnlyList<Upload> Uploads => [.. uploads];

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapPost(Path, async (HttpRequest request) =>
    {
        if (!keys.Signed(request.Query))
            return Reply.Refused("wrong signature");
        if (!request.HasFormContentType || await request.ReadFormAsync() is not { Files: [var file, ..] } form)
            return Reply.Refused("no file");

        var bytes = new MemoryStream();
        await file.CopyToAsync(bytes);
        var upload = new Upload(file.FileName, bytes.ToArray(), form.ToDictionary(field => field.Key, field => field.Value.ToString()));
        uploads.Enqueue(upload);

        // The client's file name stays out of the path.
        string path = $"uploads/{Guid.NewGuid():N}";
        files.Files[path] = upload.Bytes;
        return Reply.Data(new JsonObject { ["filename"] = file.FileName, ["url"] = $"http://{request.Host}{FileService.PathOf(path)}" });
    });
}

/// <summary>An uploaded file with the text fields of its form.</summary>
public sealed record Upload(string FileName, byte[] Bytes, IReadOnlyDictionary<string, string> Fields);
