using System.Net;
using Services.Configuration;
using Services.Files;
using Services.Game;
using Services.Gateway;
using Services.Mail;
using Services.Texts;
using Services.Users;
using Services.Versions;

namespace Services;

/// <summary>All servers that the client talks to, in one program on loopback. Tests start it in their own process.</summary>
public sealed class LocalServices : IDisposable
{
    private readonly WebApplication program;

    private LocalServices(int port)
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(server => server.Listen(IPAddress.Loopback, port));
        builder.Services.AddRoutingCore();
        program = builder.Build();
        program.UseWebSockets();

        Users = new UserService(Keys);
        Configuration = new ConfigurationService(Keys, Users, Texts);
        Versions = new VersionService(Game);
        Mail = new MailService(Keys, Gateway);
        MailContents = new ContentNetwork(Mail);
        Assets = new AssetService(Keys, Files);
        foreach (IService service in (IService[])[Configuration, Users, Texts, Gateway, Versions, Files, Echo, Mail, MailContents, Assets, EventLog])
            service.Map(program);
    }

    public ServiceKeys Keys { get; } = new();
    public ConfigurationService Configuration { get; }
    public UserService Users { get; }
    public TextService Texts { get; } = new();
    public GatewayService Gateway { get; } = new();
    public VersionService Versions { get; }
    public FileService Files { get; } = new();
    public EchoService Echo { get; } = new();
    public MailService Mail { get; }
    public ContentNetwork MailContents { get; }
    public AssetService Assets { get; }
    public EventLogService EventLog { get; } = new();
    public GameServer Game { get; } = new();

    /// <summary>The base URL of all HTTP services, without a trailing slash.</summary>
    public string Address => program.Urls.Single();

    /// <summary>Starts all services; port 0 picks a free port. The caller must dispose the result.</summary>
    public static LocalServices Start(int port = 0)
    {
        var services = new LocalServices(port);
        // Start on the thread pool: a test's main thread can't run continuations while it blocks here.
        Task.Run(() => services.program.StartAsync()).GetAwaiter().GetResult();
        return services;
    }

    /// <summary>Blocks until the process is asked to shut down, for example by Ctrl+C.</summary>
    public void WaitForEnd() => program.WaitForShutdown();

    public void Dispose() => Task.Run(async () =>
    {
        using var atOnce = new CancellationTokenSource(0);
        await program.StopAsync(atOnce.Token);
        await program.DisposeAsync();
        Game.Dispose();
    }).GetAwaiter().GetResult();
}
