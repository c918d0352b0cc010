using Engine.Scene;

namespace Engine.Tests;

/// <summary>A behaviour that writes down its hooks.</summary>
internal class Recorder : StageBehaviour
{
    [NotStored] public List<string> Calls = [];

    public string Taken()
    {
        string text = string.Join(" ", Calls);
        Calls.Clear();
        return text;
    }

    protected override void OnCreated() => Calls.Add("Created");
    protected override void OnEnabled() => Calls.Add("Enabled");
    protected override void OnStarted() => Calls.Add("Started");
    protected override void OnFrame() => Calls.Add("Frame");
    protected override void OnLateFrame() => Calls.Add("Late");
    protected override void OnDisabled() => Calls.Add("Disabled");
    protected override void OnDestroyed() => Calls.Add("Destroyed");
    protected override void OnFocusChanged(bool focused) => Calls.Add("Focus" + focused);
    protected override void OnQuitting() => Calls.Add("Quitting");
}
