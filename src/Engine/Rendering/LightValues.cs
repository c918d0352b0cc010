using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Selects a camera's lights, directional ones first and then the nearest in view, and publishes them to passes and shaders.</summary>
internal sealed class LightValues(RenderLists lists, GraphicsState graphics)
{
    private const int MaxLights = 8;

    // The cosine of a spot light's half angle, 30 degrees.
    private const float SpotEdge = 0.866f;

    private static readonly int count = Shader.Property("_LightCount"), positions = Shader.Property("_LightPlaces"),
        directions = Shader.Property("_LightDirections"), colors = Shader.Property("_LightColors"), mainLight = Shader.Property("_MainLight");

    private readonly List<(float Distance, Light Light)> near = [];
    private readonly Vector4[] positionValues = new Vector4[MaxLights], directionValues = new Vector4[MaxLights], colorValues = new Vector4[MaxLights];

    public void Set(in CameraView view, in Culling culling, FrameData frame)
    {
        near.Clear();
        for (int i = 0; i < lists.Lights.Count; i++)
        {
            if (lists.Lights[i].OrNull() is not { } light)
                continue;
            bool isDirectional = light.Kind == LightKind.Directional;
            // Shaders take a range of 0 for a directional light.
            if (!isDirectional && (light.Range <= 0 || !culling.Intersects(new(light.Transform.Position, new(light.Range)))))
                continue;
            float distance = isDirectional ? -1 : Vector3.Distance(light.Transform.Position, view.Position);
            int index = near.Count;
            while (index > 0 && near[index - 1].Distance > distance)
                index--;
            if (index < MaxLights)
                near.Insert(index, (distance, light));
        }

        int used = Math.Min(MaxLights, near.Count);
        frame.ClearLights();
        for (int i = 0; i < used; i++)
        {
            Light light = near[i].Light;
            frame.Add(light);
            Color color = light.Color * light.Intensity;
            bool isSpot = light.Kind == LightKind.Spot;
            positionValues[i] = new(light.Transform.Position, light.Kind == LightKind.Directional ? 0 : light.Range);
            directionValues[i] = new(light.Transform.Forward, isSpot ? SpotEdge : -2);
            colorValues[i] = new(color.R, color.G, color.B, 1);
        }

        graphics.Globals.Set(count, used);
        graphics.Globals.Set(mainLight, frame.MainLight);
        graphics.Globals.Set(positions, positionValues);
        graphics.Globals.Set(directions, directionValues);
        graphics.Globals.Set(colors, colorValues);
    }
}
