using Engine.Rendering;

/// <summary>A box that is given in world space and then measured in a light's local space.</summary>
public sealed class ObjectAABB
{
    public Vector3[] m_Corners = new Vector3[8];
    public Vector3 m_Min, m_Max, m_Size, m_Center;

    /// <summary>The last world box.</summary>
    public Box m_CacheBounds;

    /// <summary>Centre and radius of the sphere through the corners of the last world box.</summary>
    public Vector4 WorldSphere => new(m_CacheBounds.Center, m_CacheBounds.Extents.Length());

    public void UpdateAABB(Box bounds)
    {
        m_Min = bounds.Min;
        m_Max = bounds.Max;
        m_Size = bounds.Extents * 2;
        m_Center = bounds.Center;
        m_CacheBounds = bounds;
        ShadowUtilties.GetObjectAABB(bounds, m_Corners);
    }

    /// <summary>Converts the box to the light's space. <see cref="m_Center"/> becomes the world centre of the face nearest to the light.</summary>
    public void TransformLightSpace(Light light)
    {
        ShadowUtilties.TransformTOLightSpace(light, ref m_Corners, ref m_Min, ref m_Max, ref m_Size);
        m_Center = light.Transform.ToWorld(m_Min + (m_Size with { Z = 0 }) * 0.5f);
    }
}
