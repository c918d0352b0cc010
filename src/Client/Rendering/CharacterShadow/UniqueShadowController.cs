using Engine.Rendering;
using Engine.Scene;

/// <summary>
/// Gives its character a shadow map of its own through <see cref="RoleShadowFeature"/>, by fitting one shadow camera to the head and one
/// to the body. Only one character has one at a time, the one that was enabled last.
/// </summary>
public sealed class UniqueShadowController : StageBehaviour
{
    public const string ShadowCameraName = "UniqueShadowCamera";
    public const string ShadowBodyCameraName = "UniqueBodyShadowCamera";

    private const float CameraDepth = -3;

    /// <summary>Leaves the shadow cameras' clip planes as they are.</summary>
    public bool Debug;
    public Camera? shadowCamera;
    public Camera? shadowBodyCamera;

    /// <summary>How far the shadow cameras stand back from their boxes.</summary>
    public float offset = 0.5f;

    /// <summary>By default the first directional light on layer 0.</summary>
    public Light? m_Light;

    /// <summary>The layers that the shadow cameras see; empty by default.</summary>
    public LayerSet mask;

    /// <summary>The root of the character's renderers; by default this object.</summary>
    public SceneObject? avatarRoot;

    [NotStored]
    public ObjectAABB? m_ObjectAABB, m_BodyObjectAABB;
    public string HeadTag = "Head";
    public string BodyTag = "Body";

    /// <summary>For the game's own use; the client doesn't read it.</summary>
    public ShadowCastingMode shadowCastingMode;

    /// <summary>Fits the boxes to the box shapes on the renderers' objects.</summary>
    public bool UseBoxCollider;

    private readonly CasterGroup head = new(turnsWithoutColliders: true);
    private readonly CasterGroup body = new(turnsWithoutColliders: false);

    /// <summary>
    /// Collects the tagged renderers and creates the shadow cameras. Call it after every enabling and whenever parts were added;
    /// until then there is no shadow. Does nothing while the component is inactive.
    /// </summary>
    public void UpdateRenderer()
    {
        if (!IsActive)
            return;
        RoleShadowFeature.UseShadowController(this);
        if (m_Light == null)
            m_Light = FindLight();
        GetRenderers();
        m_ObjectAABB = new();
        m_BodyObjectAABB = new();
        CheckCamera();
    }

    /// <summary>Measures the head and fits its camera. False when no head renderer is active or their box is flat.</summary>
    public bool UpdateHead()
    {
        if (!head.UpdateBounds(UseBoxCollider))
            return false;
        CheckCamera();
        FitCamera(shadowCamera, m_ObjectAABB ??= new(), head.Bounds, near: 0.001f, Color.Black);
        return true;
    }

    /// <summary>Measures the body and fits its camera. False when no body renderer is active or their box is flat.</summary>
    public bool UpdateBody()
    {
        if (!body.UpdateBounds(UseBoxCollider))
            return false;
        CheckCamera();
        FitCamera(shadowBodyCamera, m_BodyObjectAABB ??= new(), body.Bounds, near: 0.003f, Color.White);
        return true;
    }

    /// <summary>Centre and radius as of the last fit; zero before it.</summary>
    public Vector4 GetHeadBoundingSphere() => m_ObjectAABB?.WorldSphere ?? Vector4.Zero;

    /// <inheritdoc cref="GetHeadBoundingSphere"/>
    public Vector4 GetBodyBoundingSphere() => m_BodyObjectAABB?.WorldSphere ?? Vector4.Zero;

    /// <summary>Switches the "ShadowCaster" pass of each active renderer's own material to match <see cref="Renderer.CastsShadows"/>.</summary>
    public void UpdateRendererParams()
    {
        body.AlignCasterPasses();
        head.AlignCasterPasses();
    }

    protected override void OnEnabled() => RoleShadowFeature.UseShadowController(this);

    protected override void OnDisabled()
    {
        // A successor may have registered already: a destroyed object is disabled only at the end of the frame.
        if (ReferenceEquals(RoleShadowFeature._cameraCtrl, this))
            RoleShadowFeature.UnuseShadowController(this);
        head.Clear();
        body.Clear();
    }

    private static Light? FindLight()
    {
        List<Light> lights = [];
        Light.GetDirectional(lights);
        return lights.Find(static light => light.SceneObject.Layer == 0);
    }

    private void GetRenderers()
    {
        if (avatarRoot == null)
            avatarRoot = SceneObject;
        head.Clear();
        body.Clear();
        foreach (Renderer renderer in avatarRoot.GetAllBelow<Renderer>())
        {
            if (renderer.SceneObject.Tag == HeadTag)
                head.Add(renderer);
            else if (renderer.SceneObject.Tag == BodyTag)
                body.Add(renderer);
        }
    }

    [MemberNotNull(nameof(shadowCamera), nameof(shadowBodyCamera))]
    private void CheckCamera()
    {
        shadowCamera = CheckCamera(shadowCamera, ShadowCameraName);
        shadowBodyCamera = CheckCamera(shadowBodyCamera, ShadowBodyCameraName);
    }

    private Camera CheckCamera(Camera? camera, string name)
    {
        if (camera == null)
        {
            camera = Transform.Find(name)?.SceneObject.Get<Camera>() ?? new SceneObject(name, Transform).Add<Camera>();
            camera.Depth = CameraDepth;
            camera.Enabled = false;
        }

        camera.Shows = mask;
        return camera;
    }

    private void FitCamera(Camera camera, ObjectAABB box, Box bounds, float near, Color background)
    {
        if (m_Light == null)
            return;
        box.UpdateAABB(bounds);
        box.TransformLightSpace(m_Light);
        camera.Orthographic = true;
        camera.Background = background;
        // The light's whole rotation, not only its direction: the box is measured along its x and y axes.
        camera.Transform.Rotation = m_Light.Transform.Rotation;
        camera.Transform.Position = box.m_Center - m_Light.Transform.Forward * offset;
        camera.Aspect = box.m_Size.X / box.m_Size.Y;
        camera.HalfHeight = box.m_Size.Y * 0.5f;
        if (Debug)
            return;
        camera.Near = near;
        camera.Far = offset + (box.m_Max.Z - box.m_Min.Z);
    }
}
