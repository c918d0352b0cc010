using System.Runtime.CompilerServices;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Fades objects tagged "SceneAlpha" while they are between the camera and its target.</summary>
public class CameraCollider : StageBehaviour, ITriggerListener
{
    private const string FadingTag = "SceneAlpha";
    private const float NoParentDistance = 2;

    private static readonly Vector3 nowhere = new(float.NaN);
    private static readonly int minTransparent = Shader.Property("_MinTransparent"), countDownTime = Shader.Property("_CountDownTime");

    public string tShaderName = "Scene/GradualTransparent";
    /// <summary>The point that the camera looks at; NaN means where its view meets the ground (y = 0).</summary>
    public Vector3 TargetPosition = nowhere;
    public Shape3D? m_Collider;
    /// <summary>The camera's transform.</summary>
    public Transform? m_Parent;
    public float m_RectWidth = 0.5f;
    public Shader? m_ReplaceShader;
    public float m_distanceOffset = -1;
    /// <summary>The opacity of a fully faded object.</summary>
    public float m_MiniAlpha = 0.1f;
    /// <summary>The fade duration in seconds.</summary>
    public float m_CountDownTime;

    private readonly ConditionalWeakTable<SceneObject, FadingObject> known = [];
    private Vector3 lastPosition;

    public void TriggerEntered(Shape3D other) => AlphaSceneObject(other.SceneObject, alpha: true);

    public void TriggerLeft(Shape3D other) => AlphaSceneObject(other.OrNull()?.SceneObject, alpha: false);

    public float GetDistance()
    {
        if (m_Parent == null)
            return NoParentDistance;
        if (!float.IsNaN(TargetPosition.X))
            return Vector3.Distance(m_Parent.Position, TargetPosition) + m_distanceOffset;
        return m_distanceOffset - m_Parent.Position.Y / m_Parent.Forward.Y;
    }

    public void UpdateCollider()
    {
        float distance = GetDistance();
        if (m_Collider != null)
        {
            m_Collider.Center = new(0, 0, distance * 0.5f);
            m_Collider.Size = new(m_RectWidth, m_RectWidth, distance);
            m_Collider.IsTrigger = true;
        }
        else if (m_Parent != null)
        {
            m_Parent.LocalScale = new(m_RectWidth, m_RectWidth, distance);
        }
    }

    public void AlphaSceneObject(SceneObject? obj, bool alpha)
    {
        if (obj == null || obj.Tag != FadingTag)
            return;
        if (!known.TryGetValue(obj, out FadingObject? fading))
        {
            Renderer[] renderers = obj.GetAllBelow<Renderer>();
            if (renderers.Length == 0)
                return;
            known.Add(obj, fading = new FadingObject(renderers));
        }

        if (alpha)
            fading.Fade(this);
        else
            fading.Restore();
    }

    protected override void OnFrame()
    {
        if (m_Parent == null)
            return;
        Vector3 position = m_Parent.Position;
        if (MathfUtils.GetDistanceEx(position, lastPosition) <= 0.1f)
            return;
        if (MathF.Abs(position.Y - lastPosition.Y) > 0.01f)
            UpdateCollider();
        lastPosition = position;
    }

    protected override void OnDisabled()
    {
        TargetPosition = nowhere;
        // The trigger of an object that is switched off doesn't tell what it leaves.
        if (SceneObject.ActiveInTree)
            return;
        foreach (var (_, fading) in known)
            fading.Restore();
    }

    /// <summary>An object that has blocked the view, with the original shaders of its faded materials.</summary>
    private sealed class FadingObject(Renderer[] renderers)
    {
        private readonly Dictionary<Material, Shader> usual = [];

        public void Fade(CameraCollider collider)
        {
            if (collider.m_ReplaceShader == null)
                return;
            foreach (Renderer renderer in renderers)
            {
                if (renderer == null)
                    continue;
                foreach (Material material in renderer.OwnMaterials)
                {
                    // Skip a material that is already faded, also by another camera, so that its original shader isn't overwritten.
                    if (material == null || material.Shader == collider.m_ReplaceShader || !usual.TryAdd(material, material.Shader))
                        continue;
                    material.Shader = collider.m_ReplaceShader;
                    material.Set(minTransparent, collider.m_MiniAlpha);
                    material.Set(countDownTime, collider.m_CountDownTime);
                }
            }
        }

        public void Restore()
        {
            foreach ((Material material, Shader shader) in usual)
            {
                if (material != null)
                    material.Shader = shader;
            }

            usual.Clear();
        }
    }
}
