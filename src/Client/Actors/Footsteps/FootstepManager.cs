using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Footsteps;

/// <summary>
/// Receives a character's footstep events and looks up the ground under the foot in a surface map. It plays no sound; steps are logged in debug mode.
/// It must sit on the same object as the animator.
/// </summary>
public class FootstepManager : StageBehaviour
{
    private const float FootSideOffset = 0.2f;
    private const float FootHeight = 0.05f;

    /// <summary>Laid over the world's x-z plane; its red channel holds <see cref="SurfaceType"/> values.</summary>
    public Texture? surfaceTypeMap;

    /// <summary>The world position of the map's corner at UV (0, 0).</summary>
    public Vector3 worldOrigin;

    /// <summary>The extent of the map along x and z.</summary>
    public Vector2 worldSize = new(100, 100);

    public List<SurfaceTypeInfo> surfaceTypes = [];
    public bool debugMode;

    // Settings that templates carry for the game code; nothing here reads them.
    public LayerSet raycastLayers;
    public float raycastHeight = 100;
    public float raycastDistance = 200;
    public float gridSpacing = 1;
    public bool showDebugInfo;
    public float masterVolume = 1;

    /// <summary>Built from <see cref="surfaceTypes"/>.</summary>
    public Dictionary<SurfaceType, SurfaceTypeInfo>? SurfaceTypeInfo;

    static FootstepManager() => App.Ended += static () => Instance = null;

    /// <summary>The manager that was created last; null before the first.</summary>
    public static FootstepManager? Instance { get; private set; }

    /// <summary>Rebuilds the lookup. Of two entries for one surface type the later one wins.</summary>
    public void InitializeSurfaceTypeMapping()
    {
        SurfaceTypeInfo = [];
        foreach (SurfaceTypeInfo info in surfaceTypes)
            SurfaceTypeInfo[info.surfaceType] = info;
    }

    /// <summary>The surface's sound name, or "" when it has no entry.</summary>
    public string GetSurfaceAudio(SurfaceType surfaceType)
    {
        if (SurfaceTypeInfo == null)
            InitializeSurfaceTypeMapping();
        return SurfaceTypeInfo!.GetValueOrDefault(surfaceType)?.audio ?? "";
    }

    /// <summary>Positions outside the map take its nearest edge. The map is filtered, so the border between two surfaces mostly gives None.</summary>
    public SurfaceType GetSurfaceTypeAtPosition(Vector3 worldPosition)
    {
        if (surfaceTypeMap == null)
            return SurfaceType.None;
        float u = Math.Clamp((worldPosition.X - worldOrigin.X) / worldSize.X, 0, 1);
        float v = Math.Clamp((worldPosition.Z - worldOrigin.Z) / worldSize.Y, 0, 1);
        Color pixel = surfaceTypeMap.Sample(u, v);
        int id = (int)MathF.Round(pixel.R * 255, MidpointRounding.ToEven);
        if (Enum.IsDefined((SurfaceType)id))
            return (SurfaceType)id;
        if (debugMode)
            Log.Info($"Position: {TextForm.Of(worldPosition)}, UV: ({u}, {v}), Pixel: {TextForm.Of(pixel)}, TypeID: {id}");
        return SurfaceType.None;
    }

    public void PlayFootstepSound(Vector3 position, FootstepAction action)
    {
        SurfaceType surface = GetSurfaceTypeAtPosition(position);
        if (debugMode)
            Log.Info($"播放脚步声: 位置={TextForm.Of(position)}, 地表类型={surface}, 动作={action}");
    }

    /// <summary>A point beside the character, at a fixed world height.</summary>
    public Vector3 GetFootPosition(bool leftFoot) =>
        (Transform.Position + Transform.Right * (leftFoot ? -FootSideOffset : FootSideOffset)) with { Y = FootHeight };

    /// <summary>Called by animation events.</summary>
    public void OnLeftFootstep(FootstepAction actionType) => PlayFootstepSound(GetFootPosition(leftFoot: true), actionType);

    /// <inheritdoc cref="OnLeftFootstep"/>
    public void OnRightFootstep(FootstepAction actionType) => PlayFootstepSound(GetFootPosition(leftFoot: false), actionType);

    /// <inheritdoc cref="OnLeftFootstep"/>
    public void OnLanding() => PlayFootstepSound(Transform.Position, FootstepAction.Land);

    protected override void OnCreated()
    {
        Instance = this;
        if (surfaceTypeMap == null)
            Log.Warning("未设置地表类型贴图！将无法正确检测地表类型。", this);
        InitializeSurfaceTypeMapping();
    }
}
