using Engine.Graphics;

public sealed partial class RoleShadowFeature
{
    /// <summary>The global shader properties that casters and receivers share with the feature.</summary>
    public static class UniqueShadowConstantBufferID
    {
        public const string UniqueShadowCasterName = "UniqueShadowCaster";

        public static readonly int _WorldToShadowID = Shader.Property("_WorldToUniqueShadowMatrices");
        public static readonly int _ShadowParamID = Shader.Property("_UniqueShadowParams");
        public static readonly int _ShadowOffset0 = Shader.Property("_UniqueShadowOffset0");
        public static readonly int _ShadowOffset1 = Shader.Property("_UniqueShadowOffset1");
        public static readonly int _ShadowOffset2 = Shader.Property("_UniqueShadowOffset2");
        public static readonly int _ShadowOffset3 = Shader.Property("_UniqueShadowOffset3");
        public static readonly int _ShadowmapSize = Shader.Property("_UniqueShadowmapSize");
        public static readonly int _ShadowmapBiasID = Shader.Property("_UniqueShadowmapBias");
        public static readonly int _UniqueDepthBufferParamsID = Shader.Property("_UniqueDepthBufferParams");
        public static readonly int _UniqueShadowBiasID = Shader.Property("_UniqueShadowBias");
        public static readonly int _OffsetMatricesID = Shader.Property("_OffsetMatrices");
        public static readonly int _OffsetMatrixID = Shader.Property("_OffsetMatrix");
        public static readonly int _OffsetDirectID = Shader.Property("_OffsetDirect");
        public static readonly int _UniqueDistanceID = Shader.Property("_UniqueDistance");
        public static readonly int _UniqueRolePosID = Shader.Property("_UniqueRolePos");
        public static readonly int _uniqueShadowMapID = Shader.Property("_UniqueMainLightShadowMap");
        public static readonly int _varianceMapID = Shader.Property("_VarianceMap");
        public static readonly int _varianceMapID_Back = Shader.Property("_VarianceMap2");
        public static readonly int _cascadeUniqueShadowSpheresID_0 = Shader.Property("_CascadeUniqueShadowSpheres0");
        public static readonly int _cascadeUniqueShadowSpheresID_1 = Shader.Property("_CascadeUniqueShadowSpheres1");
        public static readonly int _cascadeUniqueShadowSplitSphereRadii = Shader.Property("_CascadeUniqueShadowSplitSphereRadii");
        public static readonly int _selectCascadeOffsetID = Shader.Property("_SelectCascadeOffset");
        public static readonly int _isPlayingID = Shader.Property("_IsPlaying");
    }
}
