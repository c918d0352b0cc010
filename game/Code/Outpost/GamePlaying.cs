using Engine.Application;
using QUON.Common;

namespace Outpost;

/// <summary>The game state that the client is in during play.</summary>
public sealed class GamePlaying() : FSMState(GameStateId.GamePlaying)
{
    private Canvas? canvas;
    private int visits;

    public override void OnEnter()
    {
        Tables.Open();
        Log.Info($"Outpost {GameVersion.GetResVersion()}: {Tables.News}");
        Log.Info("Mana costs: " + string.Join(", ", Tables.Skills.Select(skill => $"{skill.skill_name} {skill.ap_cost}")));
        OpenMainScreen(++visits);
    }

    /// <summary>Destroys the UI and releases all assets, so that an update can replace them.</summary>
    public override void OnExit()
    {
        visits++;
        if (canvas != null)
            EngineObject.DestroyNow(canvas.SceneObject);
        GameSounds.Stop();
        Library.Release();
    }

    private async void OpenMainScreen(int visit)
    {
        await Library.LoadMainScreen();
        // An update may have begun meanwhile.
        if (visit != visits)
            return;
        canvas = MainScreen.Open();
        GameServer.Connect();
        GameSounds.Start();
        LoadingController.Instance?.Close(true);
        if (Settings.Text("Outpost.Tour").Length > 0)
            canvas.SceneObject.Add<Tour>();
    }
}
