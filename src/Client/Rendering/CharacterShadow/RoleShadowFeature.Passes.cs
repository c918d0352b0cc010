/*
 * Renders a character's shadow map as an atlas in which head and body each get a slice.
 * CascadePass holds the shared sequence: bind the atlas, fit a camera, draw the casters, and store
 * the matrices and sphere under the cascade's index. The two subclasses supply the camera, bias
 * and extra constants. The passes share static matrix arrays, the named shadow map and the
 * Settings object, so they must run in ascending index order: the first clears and the last
 * publishes what all have stored. EditorPlayPass takes a separate, simpler route and draws no
 * casters.
 */
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using static RoleShadowFeature.UniqueShadowConstantBufferID;

public sealed partial class RoleShadowFeature
{
    /// <summary>Draws one cascade. The first one clears the map, the last one publishes the receiver constants.</summary>
    internal abstract class CascadePass : RenderPass
    {
        private readonly int cascadeIndex;
        private readonly float maxShadowDistance;
        private readonly DrawFilter filter;

        protected CascadePass(Settings settings, int cascadeIndex)
        {
            Settings = settings;
            this.cascadeIndex = cascadeIndex;
            Event = settings.renderPassEvent;
            maxShadowDistance = settings.maxShadowDistance;
            // Limits the casters to a range of render queues and to the configured layers.
            filter = DrawFilter.Between(settings.overlayQueueMin, settings.overlayQueueMax) with { Layers = settings.overRenderLayer };
        }

        protected Settings Settings { get; }

        /// <summary>Fits the controller's camera for this cascade; null when there is nothing to draw.</summary>
        protected abstract Cascade? Fit(UniqueShadowController controller);

        /// <summary>
        /// Without an override the cascade has no colour target and renders only into the shadow
        /// map.
        /// </summary>
        protected virtual Target RentColorTarget(CommandList commands) => Target.None;

        protected virtual void SetCasterConstants(CommandList commands, in Matrix4 slice) { }

        /// <summary>
        /// Called only for the last cascade, just before the cascades are published, so an override
        /// in an earlier cascade has no effect.
        /// </summary>
        protected virtual void SetOwnReceiverConstants(CommandList commands) { }

        protected override void CameraSetup(CommandList commands, FrameData frame)
        {
            // Only warns; Execute doesn't check the light's kind and goes on.
            if (frame.MainLight >= 0 && frame.Lights[frame.MainLight] is { Kind: not LightKind.Directional, Light.Shadows: not ShadowKind.None })
                Log.Warning("Only directional lights are supported as main light.");
        }

        protected override void Configure(CommandList commands, TextureInfo camera)
        {
            Target color = RentColorTarget(commands);
            commands.RentTarget(_uniqueShadowMapID, MapInfo(Settings, Filter.Linear));
            SetTarget(color, Target.Named(_uniqueShadowMapID));
            // The cascades share one atlas, so a clear in a later pass would erase the slices
            // already drawn.
            if (cascadeIndex == 0)
                SetClear(ClearParts.Color | ClearParts.Depth, Color.Black);
        }

        protected override void Execute(RenderContext context, FrameData frame)
        {
            UniqueShadowController? controller = _cameraCtrl;
            bool isLast = Settings.numCascade == cascadeIndex + 1;
            // The order counts: Fit is reached only with a controller and a main light, and it
            // updates the camera from which the culling is then taken.
            if (controller == null || controller.m_Light == null || frame.MainLight < 0
                || Fit(controller) is not { } cascade || !cascade.Camera.TryGetCulling(out Culling culling))
            {
                // Only the last cascade publishes the matrices. With stale ones, the shadow would appear where the character stood before.
                if (isLast)
                    HideShadow();
                return;
            }

            int width = Settings.shadowmapResolutionX, height = Settings.shadowmapResolutionY;
            // Places the slices in two columns, filled row by row. With slices of 1024 x 1024,
            // index 0 starts at (0, 0), 1 at (1024, 0), 2 at (0, 1024) and 3 at (1024, 1024).
            var viewport = new Rect(cascadeIndex % 2 * width, cascadeIndex / 2 * height, width, height);
            Matrix4 view = cascade.Camera.View, projection = cascade.Camera.Projection;
            VisibleLight light = frame.Lights[frame.MainLight];
            // Each cascade fills its own slot here and in the two arrays below; the last one
            // publishes them together.
            Settings.cascadeSplitDistances[cascadeIndex] = cascade.Sphere;
            shadowMatrices[cascadeIndex] = projection * view;
            offsetMatrices[cascadeIndex] = SliceTransform(viewport, Settings.shadowmapsize);

            CommandList commands = CommandList.Rent(Label);
            SetCasterConstants(commands, offsetMatrices[cascadeIndex]);
            commands.SetViewport(viewport);
            commands.SetCamera(view, projection);
            Vector4 bias = GetShadowBias(light, frame.MainLight, supportsSoftShadows: true, maxShadowDistance, cascade.Bias, projection, height);
            commands.SetGlobal(_UniqueShadowBiasID, bias);
            commands.SetGlobal(_OffsetDirectID, cascade.OffsetDirection);
            // The draw goes through the context and not through this list, so the viewport, camera
            // and bias must be submitted first to apply to it.
            commands.Flush();
            context.Draw(context.Cull(culling), new(UniqueShadowCasterName, frame.OpaqueOrder), filter);

            commands.SetGlobal(_UniqueDistanceID, Settings.uniqueDistance);
            commands.SetGlobal(_UniqueRolePosID, new Vector4(controller.Transform.Position, 0));
            commands.SetGlobal(_uniqueShadowMapID, Target.Named(_uniqueShadowMapID));
            // Receiver constants need the data of all cascades, so earlier passes leave them out.
            if (isLast && light.Light != null)
                SetReceiverConstants(commands, light.Light);
            commands.Execute();
            commands.GiveBack();
        }

        /// <summary>Maps a cascade's own texture coordinates to its place in the atlas.</summary>
        private static Matrix4 SliceTransform(Rect viewport, Int2 atlas)
        {
            // Scale is on the diagonal and offset in the last column. In an atlas of 2048 x 1024,
            // the slice at (1024, 0) with 1024 x 1024 gets scale (0.5, 1) and offset (0.5, 0), so
            // u = 0.5 maps to 0.75.
            Matrix4 slice = Matrix4.Identity;
            slice[0, 0] = viewport.Width / atlas.X;
            slice[1, 1] = viewport.Height / atlas.Y;
            slice[0, 3] = viewport.X / atlas.X;
            slice[1, 3] = viewport.Y / atlas.Y;
            return slice;
        }

        private void SetReceiverConstants(CommandList commands, Light light)
        {
            commands.SetGlobal(_ShadowParamID, ShadowMaps.Parameters(light, isSoft: true, maxShadowDistance));
            SetOwnReceiverConstants(commands);
            PublishCascades(commands, Settings);
            // Half a texel of one slice, not of the atlas: 0.5 / 1024 is about 0.00049. The four
            // offsets below are the corners of a square one texel wide around the sample point.
            float x = 0.5f / Settings.shadowmapResolutionX, y = 0.5f / Settings.shadowmapResolutionY;
            commands.SetGlobal(_ShadowOffset0, new Vector4(-x, -y, 0, 0));
            commands.SetGlobal(_ShadowOffset1, new Vector4(x, -y, 0, 0));
            commands.SetGlobal(_ShadowOffset2, new Vector4(-x, y, 0, 0));
            commands.SetGlobal(_ShadowOffset3, new Vector4(x, y, 0, 0));
            commands.SetGlobal(_ShadowmapSize, ShadowMaps.Size(Settings.shadowmapResolutionX, Settings.shadowmapResolutionY));
            commands.SetGlobal(_selectCascadeOffsetID, Settings.selectCascadeOffset);
        }

        protected readonly record struct Cascade(Camera Camera, Vector4 Sphere, Vector2 Bias, float OffsetDirection);
    }

    /// <summary>The head's cascade.</summary>
    internal sealed class UniqueShadowPass : CascadePass
    {
        public UniqueShadowPass(Settings settings, int cascadeIndex) : base(settings, cascadeIndex) => Label = ProfilerTag + "1";

        /// <summary>
        /// UpdateHead stands last so that it is skipped without a usable camera, and it runs before
        /// the bounding sphere is read. The main camera is refused, as fitting it to the head would
        /// move the player's view.
        /// </summary>
        protected override Cascade? Fit(UniqueShadowController controller) =>
            controller.shadowCamera != null && controller.shadowCamera != Camera.Main && controller.UpdateHead()
                ? new(controller.shadowCamera, controller.GetHeadBoundingSphere(), Settings.headbias, OffsetDirection: -0.5f)
                : null;

        protected override void SetCasterConstants(CommandList commands, in Matrix4 slice) => commands.SetGlobal(_OffsetMatrixID, slice);
    }

    internal sealed class UniqueShadowBodyPass : CascadePass
    {
        public UniqueShadowBodyPass(Settings settings, int cascadeIndex) : base(settings, cascadeIndex) => Label = ProfilerTag;

        /// <summary>
        /// UpdateBody must succeed before the sphere is read; if it returns false, the null result
        /// makes Execute skip the cascade.
        /// </summary>
        protected override Cascade? Fit(UniqueShadowController controller) =>
            controller.shadowBodyCamera != null && controller.UpdateBody()
                ? new(controller.shadowBodyCamera, controller.GetBodyBoundingSphere(), Settings.bodybias, OffsetDirection: 0.5f)
                : null;

        protected override Target RentColorTarget(CommandList commands)
        {
            // Colour is needed only for variance shadows. Both textures have the size of the whole
            // atlas, but just the first is bound for drawing here.
            if (!Settings.UseVSM)
                return Target.None;
            var variance = new TextureInfo { Width = Settings.shadowmapsize.X, Height = Settings.shadowmapsize.Y };
            commands.RentTarget(_varianceMapID, variance);
            commands.RentTarget(_varianceMapID_Back, variance);
            return Target.Named(_varianceMapID);
        }

        /// <summary>
        /// Takes effect only when the body is the last cascade, because the base class calls it for
        /// that one alone.
        /// </summary>
        protected override void SetOwnReceiverConstants(CommandList commands) => commands.SetGlobal(_UniqueDepthBufferParamsID, Settings.zBufferParams);
    }

    /// <summary>Outside play mode, publishes an empty map so that receivers have valid inputs.</summary>
    internal sealed class EditorPlayPass : RenderPass
    {
        private readonly Settings settings;

        public EditorPlayPass(Settings settings)
        {
            this.settings = settings;
            Event = settings.renderPassEvent;
            Label = ProfilerTag;
        }

        protected override void Configure(CommandList commands, TextureInfo camera)
        {
            commands.RentTarget(_uniqueShadowMapID, MapInfo(settings, Filter.Point));
            SetTarget(Target.Named(_uniqueShadowMapID));
            SetClear(ClearParts.Color | ClearParts.Depth, Color.Black);
        }

        protected override void Execute(RenderContext context, FrameData frame)
        {
            // Without any visible light nothing is published, and the globals keep their earlier
            // values.
            if (frame.Lights.Count == 0)
                return;
            CommandList commands = CommandList.Rent(Label);
            commands.SetGlobal(_uniqueShadowMapID, Target.Named(_uniqueShadowMapID));
            if (frame.MainLight >= 0 && frame.Lights[frame.MainLight].Light is { } light)
                commands.SetGlobal(_ShadowParamID, new Vector4(light.ShadowStrength, 1, 9.999998f, -8.999998f));
            // Overwrites matrices left by an earlier run before PublishCascades sends them on. The
            // array is shared with the cascade passes, which refill their own slots when they
            // draw.
            Array.Fill(shadowMatrices, Matrix4.Identity);
            PublishCascades(commands, settings);
            commands.Execute();
            commands.GiveBack();
        }
    }
}
