/*
 * Loads an island with a hero, shows it in a map view and offers switches for its render features.
 * Build lays out the frame and starts Load, which waits for the assets, creates the world and only
 * then adds the controls. So world stays null until loading succeeds, and what uses it runs after
 * that or checks for null. The panel owns the world and the asset requests, and OnDestroyed gives
 * up both.
 */
using System.Collections;
using Engine.Application;
using Engine.Rendering;
using Engine.Text;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>An island to drag and zoom, with a switch for each render feature.</summary>
public sealed class WorldPanel : Panel, IToured
{
    private const float SwitchWidth = 290, SwitchHeight = 40, ZoomButtonWidth = 76, ZoomSteps = 2;

    /// <summary>
    /// A refused request is kept as null, so that Load can tell it from a finished one.
    /// </summary>
    private readonly List<AssetRequest?> requests = [];
    private MapView view = null!;
    private Stack card = null!;
    private Label status = null!;
    private Routine? loading;
    private WorldScene? world;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack frame = sides.Card().Growing(3.1f, minHeight: 500);
        frame.Padding = Look.Gap / 2;
        view = frame.Fill<MapView>("Map").Growing();
        view.Color = Look.Well;
        status = view.Text("Loading the island…", color: Look.QuietText, anchor: TextAnchor.MiddleCenter);
        card = sides.Card().Growing();
        loading = StartRoutine(Load());
    }

    IEnumerator IToured.Tour()
    {
        yield return loading;
        // A failed load also ends the routine, but without a world to show.
        if (world == null)
            yield break;
        // Turns each switch over and back with a frame between, so each feature is rendered in its
        // other state and ends as it began.
        foreach (Toggle toggle in card.SceneObject.GetAllBelow<Toggle>())
        {
            toggle.IsOn = !toggle.IsOn;
            yield return null;
            toggle.IsOn = !toggle.IsOn;
        }

        // Four steps out, as much as two clicks on the minus button. The waits then confirm that
        // the second detail level of the tiles comes on, and that the open dialog puts the map
        // camera to rest.
        world.Map.Zoom(-2 * ZoomSteps);
        yield return Wait.Until(() => world.Ornaments.mTileLodGroups[1].Enabled);
        BlurredDialog dialog = OpenDialog();
        yield return Wait.While(() => world.Map.Camera.Enabled);
        dialog.Close();
        Log.Info("The world was shown with every switch");
    }

    protected override void OnDestroyed()
    {
        // The world goes before the requests, since it is a copy that uses their assets. If the
        // panel closes while loading, there is no world yet, but the requests are already in the
        // list and are released.
        if (world != null)
            Destroy(world.SceneObject);
        foreach (AssetRequest? request in requests)
            request?.Release();
    }

    private IEnumerator Load()
    {
        AssetRequest? island = AssetsManager.LoadAssetAsync("world/world", ResourceType.ModelTemplate);
        AssetRequest? hero = AssetsManager.LoadAssetAsync("guard", ResourceType.ModelTemplate);
        // The tile controller reads the placement files synchronously, so they have to be on disk before it starts.
        // It takes references of its own through HotfixManager.GetBinaryFilePath, which never releases them.
        requests.AddRange([island, hero, AssetsManager.LoadRawFileAsync("world/near"), AssetsManager.LoadRawFileAsync("world/far")]);
        // Null counts as finished here, or a refused request would keep the routine waiting
        // forever. The check that follows treats it as a failure, so the island appears only if
        // all four requests succeed.
        yield return Wait.Until(() => requests.TrueForAll(static request => request is null or { isDone: true }));
        if (requests.Exists(static request => request is null or { isError: true }))
        {
            status.Text = "The island could not be loaded. Go back and try again.";
            yield break;
        }

        world = Clone((SceneObject)island!.asset!).Get<WorldScene>()!;
        world.AddHero((SceneObject)hero!.asset!);
        // The tile controller starts in the next frame; until then the island would be bare.
        yield return null;
        // The status text is no longer needed and no later step may write to it.
        Destroy(status.SceneObject);
        AddControls(world);
        view.Map = world.Map;
        // The camera starts last, when the view has its map and the controls are in place.
        world.Map.Camera.Enabled = true;
    }

    private void AddControls(WorldScene scene)
    {
        var switches = card.Fill<Tiles>("Switches").Growing();
        switches.LeastWidth = SwitchWidth;
        switches.Height = SwitchHeight;
        switches.Spacing = Look.Gap / 2;
        switches.Switch("Ornaments", isOn: true, scene.ShowOrnaments);
        switches.Switch("Ground texture", isOn: true, scene.ShowGroundTexture);
        switches.Switch("Forest camp", isOn: true, scene.ShowCamp);
        // Without a cache camera the feature adds no passes, and a re-enabled one draws its map anew.
        switches.Switch("Shadows", isOn: true, on => scene.Shadows.Enabled = on);
        switches.Switch("Shadow cache", isOn: true, on => scene.Shadows.enableCache = on);
        // These features differ only in their type, so AddFeature makes a switch that sets Enabled
        // on the feature of that type.
        AddFeature<FogRenderFeature>("Fog");
        AddFeature<RoleShadowFeature>("Hero's shadow");
        AddFeature<FasterRenderFeature>("Planar shadow");
        AddFeature<OutlineRenderFeature>("Outline");
        switches.Switch("Heat haze", isOn: true, scene.ShowHaze);
        switches.Switch("Smooth edges", isOn: true, on => scene.Smoothing.Enabled = on);
        switches.Switch("Sharper haze", isOn: false, scene.UseLargeGrab);
        switches.Switch("Depth pre-pass", isOn: false, on => scene.Feature<ExtraPassFeature>().DrawsDepthFirst = on);
        // Switches the camera's kind instead of a feature; turning it off returns to the normal
        // game view.
        switches.Switch("Overdraw view", isOn: false, on => scene.Map.Camera.Kind = on ? CameraKind.SceneView : CameraKind.Game);

        card.Text("Drag the map, scroll to zoom.", Look.SmallSize, Look.QuietText);
        Stack buttons = card.Row(Look.Gap / 2);
        buttons.Button("−", () => scene.Map.Zoom(-ZoomSteps), Look.Blue).Sized(ZoomButtonWidth, 0);
        buttons.Button("+", () => scene.Map.Zoom(ZoomSteps), Look.Blue).Sized(ZoomButtonWidth, 0);
        buttons.Button("Dialog", () => OpenDialog()).Growing();

        // The feature is looked up at each flip of the switch, not once when the switch is made.
        void AddFeature<T>(string text) where T : RenderFeature => switches.Switch(text, isOn: true, on => scene.Feature<T>().Enabled = on);
    }

    /// <summary>
    /// Needs a loaded world. The button that calls it is created after the world is, and the tour
    /// checks for null before it gets here.
    /// </summary>
    private BlurredDialog OpenDialog() => BlurredDialog.Open(SceneObject.GetAbove<PanelScreen>()!, world!.Map.Camera, "News from the castle",
        "The harvest is in, and scouts have pitched their camp in the eastern woods. The island rests behind this dialog until you close it.");
}
