using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace ShadowCache;

/// <summary>
/// Fits the shadow camera to the ground that <see cref="renderCamera"/> shows, and decides each frame whether the cached shadow map is drawn again.
/// One per scene, on an object that stands still: the shadow camera is its child, and moving it invalidates the map.
/// </summary>
public sealed class ShadowCacheCamera : StageBehaviour
{
    private const int StartupFrames = 100;
    private const float SameRotation = 0.999999f;

    /// <summary>The view camera. Set it before the component is enabled.</summary>
    public Camera? renderCamera;

    /// <summary>The lowest world height and the thickness of the layer that holds all casters and receivers. Set them before enabling.</summary>
    public float terrainBaseHeight = -5, terrainHeight = 30;

    /// <summary>Extra frames of refreshing after an initialisation.</summary>
    public int shadowCacheFrameDelay = 3;

    /// <summary>How many frames an unchanged view reuses the cached map before it is redrawn anyway.</summary>
    public int shadowCacheRemainTime = 50;

    /// <summary>How far shadows reach in a view that shows the horizon.</summary>
    public float maxShadowDistance = 700;

    /// <summary>Whether the cached map is drawn in this frame.</summary>
    public bool isDirty;
    public DirtyType _cameraDirtyType;

    /// <summary>The orthographic shadow camera; the child "ShadowCam" or a new one when not set.</summary>
    public Camera? shadowCam;

    /// <summary>When false, the map is refitted and drawn in every frame.</summary>
    public bool enableCache = true;

    /// <summary>Owned by this component and destroyed when it is disabled.</summary>
    [NotStored]
    public TargetTexture? cachedShadowMap;

    /// <summary>The relative growth of the shadow camera's box on every axis.</summary>
    public float lightboxEnlargeLong = 0.05f;
    public Light? mainLight;

    // Null until the component is enabled and has a view camera.
    private ShadowVolume? volume;
    private Int2 lastViewport;
    private Quaternion lastLightRotation;
    private int startupFramesLeft, delayFramesLeft, calmFrames;
    private Matrix4 drawnWith;

    /// <summary>True when dirty, and when the map does not match the shadow camera, as after a refit in a frame in which no camera drew it.</summary>
    internal bool NeedsDrawing => isDirty || drawnWith != ShadowViewProjection;

    private Matrix4 ShadowViewProjection => GetShadowCamera().Projection * GetShadowCamera().View;

    /// <summary>Follows another view camera from now on. Cameras are told apart by name.</summary>
    public void UpdateShadowCam(Camera camera)
    {
        if (renderCamera != null && renderCamera.Name == camera.Name)
            return;
        renderCamera = camera;
        if (volume == null)
            Initialize(camera);
        volume.UpdateFootprint(camera, maxShadowDistance);
        _cameraDirtyType = DirtyType.InIt;
        UpdateShadowInfo();
        isDirty = true;
    }

    /// <summary>The shadow camera, created when it is missing. It is disabled and never renders by itself.</summary>
    public Camera GetShadowCamera()
    {
        if (shadowCam != null)
            return shadowCam;
        shadowCam = Transform.Find("ShadowCam")?.SceneObject.Get<Camera>() ?? new SceneObject("Shadow camera", Transform).Add<Camera>();
        shadowCam.Enabled = false;
        _cameraDirtyType = DirtyType.InIt;
        return shadowCam;
    }

    /// <summary>Replaces <see cref="cachedShadowMap"/> with an empty map and has it drawn.</summary>
    public void InitCachedShadowMap(int width, int height, int depth, PixelFormat format)
    {
        DestroyNow(cachedShadowMap);
        cachedShadowMap = new(width, height, depth, format) { Wrap = Wrap.Clamp, Filter = Filter.Point };
        _cameraDirtyType = DirtyType.InIt;
        isDirty = true;
    }

    /// <summary>Refreshes the map in every frame until <see cref="UnSetCameraDirtyTypeToUserDefined"/>. Has no effect in the first 100 frames.</summary>
    public void SetCameraDirtyTypeToUserDefined()
    {
        _cameraDirtyType = DirtyType.UserDefined;
        delayFramesLeft = shadowCacheFrameDelay;
    }

    public void UnSetCameraDirtyTypeToUserDefined() => _cameraDirtyType = DirtyType.None;

    /// <summary>Refits the volume to the last footprint and, when there is a main light, the shadow camera to the volume.</summary>
    public void UpdateShadowInfo()
    {
        if (volume == null || renderCamera == null)
            return;
        volume.Fit(renderCamera.Transform.Angles.X, terrainHeight);
        if (mainLight != null)
            ConfigureShadowCamera(volume.Corners, Rotations.Look(mainLight.Transform.Forward, Vector3.UnitY));
    }

    /// <summary>Records whether the cache pass has drawn the casters after clearing the map.</summary>
    internal void SetDrawn(bool isDrawn) => drawnWith = isDrawn ? ShadowViewProjection : default;

    protected override void OnEnabled()
    {
        QuonCustomShadowRenderFeature.UseShadowCacheCamera(this);
        if (renderCamera == null)
            Log.Error("Must Assign renderCamera", this);
        else
            Initialize(renderCamera);
    }

    protected override void OnLateFrame()
    {
        if (renderCamera == null)
            return;
        if (volume == null)
            Initialize(renderCamera);
        GetShadowCamera();
        volume.UpdateFootprint(renderCamera, maxShadowDistance);
        _cameraDirtyType = DetermineDirtyType(renderCamera, volume);
        if (_cameraDirtyType == DirtyType.None && enableCache)
        {
            isDirty = calmFrames >= shadowCacheRemainTime;
            calmFrames = isDirty ? 0 : calmFrames + 1;
            return;
        }

        UpdateShadowInfo();
        isDirty = true;
    }

    protected override void OnDisabled()
    {
        // A successor may have registered already: a destroyed object is disabled only at the end of the frame.
        if (ReferenceEquals(QuonCustomShadowRenderFeature.TryGetShadowCacheCameraClass(), this))
            QuonCustomShadowRenderFeature.UnUseShadowCacheCamera();
        DestroyNow(cachedShadowMap);
        cachedShadowMap = null;
        volume = null;
    }

    private static Int2 ViewportOf(Camera camera) => new(camera.PixelWidth, camera.PixelHeight);

    [MemberNotNull(nameof(volume))]
    private void Initialize(Camera view)
    {
        GetShadowCamera();
        volume = new(terrainBaseHeight, terrainHeight);
        delayFramesLeft = shadowCacheFrameDelay;
        startupFramesLeft = StartupFrames;
        lastViewport = ViewportOf(view);
        isDirty = true;
        _cameraDirtyType = DirtyType.InIt;
        volume.UpdateFootprint(view, maxShadowDistance);
        UpdateShadowInfo();
    }

    private DirtyType DetermineDirtyType(Camera view, ShadowVolume current)
    {
        if (startupFramesLeft > 0)
        {
            startupFramesLeft--;
            return DirtyType.InIt;
        }

        if (_cameraDirtyType == DirtyType.UserDefined)
            return DirtyType.UserDefined;
        if (_cameraDirtyType == DirtyType.InIt)
            delayFramesLeft = shadowCacheFrameDelay;
        if (ViewportOf(view) != lastViewport)
        {
            lastViewport = ViewportOf(view);
            return DirtyType.CameraViewPortChange;
        }

        if (HasLightTurned())
            return DirtyType.LightDirChange;
        if (current.IsOutOfBounds())
            return DirtyType.OutOfBounds;
        if (delayFramesLeft <= 0)
            return DirtyType.None;
        delayFramesLeft--;
        return DirtyType.FrameDelayInterval;
    }

    private bool HasLightTurned()
    {
        if (mainLight == null)
            return true;
        Quaternion rotation = mainLight.Transform.Rotation;
        if (Quaternion.Dot(lastLightRotation, rotation) > SameRotation)
            return false;
        lastLightRotation = rotation;
        return true;
    }

    /// <summary>Encloses the corners in a box that is aligned with the light, and puts the camera on the face nearest to the light.</summary>
    private void ConfigureShadowCamera(ReadOnlySpan<Vector3> corners, Quaternion lightRotation)
    {
        Quaternion toLight = Quaternion.Conjugate(lightRotation);
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (Vector3 corner in corners)
        {
            Vector3 inLight = Vector3.Transform(corner, toLight);
            min = Vector3.Min(min, inLight);
            max = Vector3.Max(max, inLight);
        }

        Vector3 center = (min + max) / 2, size = (max - min) * (1 + lightboxEnlargeLong);
        // A view that sees no ground can have a degenerate footprint; the last good fit stays.
        if (!float.IsFinite(size.LengthSquared()) || size.X <= 0 || size.Y <= 0 || size.Z <= 0)
            return;
        Camera camera = GetShadowCamera();
        camera.Orthographic = true;
        camera.Transform.Rotation = lightRotation;
        camera.Transform.Position = Vector3.Transform(center with { Z = center.Z - size.Z / 2 }, lightRotation);
        camera.Near = 0.0001f;
        camera.Far = size.Z;
        camera.Aspect = size.X / size.Y;
        camera.HalfHeight = size.Y / 2;
    }
}
