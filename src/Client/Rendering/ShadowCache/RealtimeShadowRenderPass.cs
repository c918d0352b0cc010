using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;

namespace ShadowCache;

/// <summary>Draws the moving casters, merges their map with the cached one, and publishes the result as the main light's shadow map.</summary>
public sealed class RealtimeShadowRenderPass : MainLightShadowPass
{
    public const int k_MaxCascades = 4;

    private const string CombineShader = "Quon SRP/Z/CombinedShadowMap";

    private static readonly int combinedMapId = Shader.Property("_MainLightShadowmapTexture"), realtimeMapId = Shader.Property("_RealTimeShadowMap");

    private readonly Matrix4[] worldToShadow = new Matrix4[k_MaxCascades + 1];
    private readonly TextureInfo mapInfo;
    private readonly Material? combineMaterial;
    private bool hasReportedCombine;

    public RealtimeShadowRenderPass(QuonCustomShadowRenderFeature.Settings settings) : base(settings, renderingLayers: 1)
    {
        Label = "RealTimeShadowPass";
        mapInfo = new()
        {
            Width = settings.shadowmapResolutionX,
            Height = settings.shadowmapResolutionY,
            DepthBits = settings.depthBit,
            Format = PixelFormat.ShadowDepth,
        };
        if (settings.combinedShadowMat != null)
            combineMaterial = settings.combinedShadowMat;
        else if (Shader.Find(CombineShader) is { } shader)
            combineMaterial = new(shader);
    }

    /// <summary>Converts biases in texels to the caster offsets in world units. Logs a warning and returns zero for a light that the frame lacks.</summary>
    public static Vector4 GetShadowBias(
        float _depthBias, float _normalBias, int shadowLightIndex, IReadOnlyList<Vector4> lightBiases, Matrix4 lightProjectionMatrix, float shadowResolution)
    {
        if (shadowLightIndex < 0 || shadowLightIndex >= lightBiases.Count)
        {
            Log.Warning($"{shadowLightIndex} is not a valid light index.");
            return Vector4.Zero;
        }

        float texel = ShadowMaps.TexelSize(lightProjectionMatrix, shadowResolution);
        return new(-_depthBias * texel, -_normalBias * texel, 0, 0);
    }

    /// <summary>The matrix from world space to the shadow map's texture space, 0 to 1 on all three axes.</summary>
    public Matrix4 GetRealTimeShadowReceiverMatrix(Matrix4 projectionMatrix, Matrix4 viewMatrix)
    {
        Matrix4 toTexture = projectionMatrix;
        for (int column = 0; column < 4; column++)
        {
            for (int row = 0; row < 3; row++)
                toTexture[row, column] = (toTexture[row, column] + toTexture[3, column]) * 0.5f;
        }

        return toTexture * viewMatrix;
    }

    protected override void Configure(CommandList commands, TextureInfo camera)
    {
        commands.RentTarget(realtimeMapId, mapInfo);
        SetTarget(Target.Named(realtimeMapId));
        SetClear(ClearParts.Depth, Color.Black);
    }

    protected override void Execute(RenderContext context, FrameData frame)
    {
        if (PrepareCache() is not { } cache || frame.MainLight < 0)
            return;
        Camera shadowCamera = cache.GetShadowCamera();
        VisibleLight light = frame.Lights[frame.MainLight];
        CommandList commands = CommandList.Rent(Label);
        if (TryDrawCasters(commands, context, frame, shadowCamera))
        {
            commands.SetKeyword("_MAIN_LIGHT_SHADOWS", on: true);
            commands.SetKeyword("_MAIN_LIGHT_SHADOWS_CASCADE", on: false);
            commands.SetKeyword("_SHADOWS_SOFT", on: false);
            commands.SetGlobal(combinedMapId, Combine(commands, cache));
            SetupMainLightShadowReceiverConstants(commands, light.Light!, frame, shadowCamera);
            commands.Execute();
        }

        commands.GiveBack();
    }

    protected override void CameraCleanup(CommandList commands)
    {
        commands.GiveBackTarget(realtimeMapId);
        commands.GiveBackTarget(combinedMapId);
    }

    /// <summary>Records the merge and returns the map to publish.</summary>
    private Target Combine(CommandList commands, ShadowCacheCamera cache)
    {
        if (combineMaterial == null)
        {
            if (!hasReportedCombine)
                Log.Error($"The shader \"{CombineShader}\" is missing and no combinedShadowMat is set: cached casters cast no shadows.");
            hasReportedCombine = true;
            return Target.Named(realtimeMapId);
        }

        commands.SetGlobal(MainLightShadowConstantBuffer._SecondTexture, cache.cachedShadowMap);
        commands.RentTarget(combinedMapId, mapInfo);
        commands.SetTarget(Target.Named(combinedMapId));
        commands.ClearTarget(ClearParts.Depth, Color.Black);
        commands.Blit(Target.Named(realtimeMapId), Target.Named(combinedMapId), combineMaterial);
        return Target.Named(combinedMapId);
    }

    private void SetupMainLightShadowReceiverConstants(CommandList commands, Light light, FrameData frame, Camera shadowCamera)
    {
        worldToShadow[0] = GetRealTimeShadowReceiverMatrix(shadowCamera.Projection, shadowCamera.View);
        commands.SetGlobal(MainLightShadowConstantBuffer._WorldToShadow, worldToShadow);

        // Receivers fade by their squared distance from the camera.
        float distance = frame.Camera.MaxShadowDistance;
        bool isSoft = light.Shadows == ShadowKind.Soft;
        commands.SetGlobal(MainLightShadowConstantBuffer._ShadowParams, ShadowMaps.Parameters(light, isSoft, distance * distance));
        commands.SetGlobal(MainLightShadowConstantBuffer._ShadowmapSize, ShadowMaps.Size(mapInfo.Width, mapInfo.Height));
    }

    internal static class MainLightShadowConstantBuffer
    {
        public static readonly int _WorldToShadow = Shader.Property("_MainLightWorldToShadow");
        public static readonly int _ShadowParams = Shader.Property("_MainLightShadowParams");
        public static readonly int _ShadowmapSize = Shader.Property("_MainLightShadowmapSize");
        public static readonly int _SecondTexture = Shader.Property("_SecondTex");
    }
}
