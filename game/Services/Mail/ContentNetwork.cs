using System.Text;

namespace Services.Mail;

/// <summary>Serves the content of every mail that has a content id.</summary>
public sealed class ContentNetwork(MailService mail) : IService
{
    /// <summary>Contents of this many bytes or more are sent with Content-Encoding gzip, asked for or not.</summary>
    public const int GzipThreshold = 1024;

    public Traffic Traffic { get; } = new();

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapGet("/{contentId}_mail_{appId}", (string contentId, HttpResponse response) =>
    {
        if (mail.Mailboxes.Select(mailbox => mailbox.FindByContentId(contentId)).FirstOrDefault(found => found != null) is not { } record)
            return Results.NotFound();

        byte[] body = Encoding.UTF8.GetBytes(record.WireContent);
        if (body.Length >= GzipThreshold)
        {
            response.Headers.ContentEncoding = "gzip";
            body = Gzip.Pack(body);
        }

        return Results.Bytes(body, "text/plain; charset=utf-8");
    });
}
