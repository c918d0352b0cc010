using System.Collections;

namespace Engine.Web;

/// <summary>A request to a web or file address. It runs on its own; routines can yield it, tasks await it, and the main thread may wait for it.</summary>
public sealed class WebRequest : IEnumerator, IDisposable
{
    private WebRequest() { }

    /// <summary>Asks for what stands at an address: of the web, "file://" + path, or an absolute path.</summary>
    public static WebRequest Get(string address) => new();

    /// <summary>Sends bytes.</summary>
    public static WebRequest Post(string address, byte[] body, string? contentType = null) => new();

    /// <summary>Sends a form.</summary>
    public static WebRequest Post(string address, WebForm form) => new();

    /// <summary>How long the whole request may take; 0 is for ever.</summary>
    public int TimeoutSeconds { get; set; }

    /// <summary>The file that the reply goes to, complete or not at all.</summary>
    public string? SaveTo { get; set; }

    /// <summary>Whether it is over, well or not.</summary>
    public bool IsDone => true;

    /// <summary>How far it is, from 0 to 1.</summary>
    public float Progress => 1;

    /// <summary>Why it failed, else empty.</summary>
    public string Error => "Cannot connect";

    /// <summary>The status of the reply; 0 before there is one.</summary>
    public int Status => 0;

    /// <summary>The reply; null when no whole one came.</summary>
    public WebReply? Reply => null;

    /// <summary>Ends with the request and never fails: look at <see cref="Error"/>.</summary>
    public Task Task => Task.CompletedTask;

    object? IEnumerator.Current => null;

    /// <summary>Adds a header, sent exactly as written.</summary>
    public void SetHeader(string name, string value) { }

    /// <summary>Sends it off.</summary>
    public WebRequest Send() => this;

    /// <summary>Blocks until it is over, for at most so many seconds of the machine's clock; false when they were too few.</summary>
    public bool Wait(float realSeconds) => true;

    /// <summary>Breaks it off and tells nobody.</summary>
    public void Dispose() { }

    bool IEnumerator.MoveNext() => !IsDone;

    void IEnumerator.Reset() => throw new NotSupportedException();
}
