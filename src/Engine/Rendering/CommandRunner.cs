using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Executes command lists and pools them.</summary>
internal sealed class CommandRunner(RenderLists lists, GraphicsState graphics)
{
    private static readonly int shadowBias = Shader.Property("_ShadowBias"), lightDirection = Shader.Property("_LightDirection");

    private readonly Stack<CommandList> free = [];

    public CommandList Rent(string name)
    {
        if (!free.TryPop(out CommandList? list))
            return new(name);
        (list.Name, list.IsFree) = (name, false);
        return list;
    }

    public void GiveBack(CommandList list)
    {
        if (list.IsFree)
            return;
        list.IsFree = true;
        free.Push(list);
    }

    public void Run(CommandList list)
    {
        if (graphics.DrawContext is not { } drawContext || list.Commands.IsEmpty)
            return;
        // Outside a camera's rendering no target is bound yet, so default to the screen.
        if (lists.CurrentRenderer == null)
            drawContext.SetTarget(graphics.Surface, graphics.Surface.Depth);
        drawContext.Device.BeginLabel(list.Name);
        try
        {
            foreach (ref readonly Command command in list.Commands)
                Run(drawContext, command, list);
        }
        finally
        {
            drawContext.Device.EndLabel();
        }
    }

    private void Run(DrawContext drawContext, in Command command, CommandList list)
    {
        Vector4 v = command.Vector;
        switch (command.Kind)
        {
            case CommandKind.RentTarget:
                lists.TemporaryTargets.Rent(command.Id, command.Info);
                break;
            case CommandKind.GiveBackTarget:
                lists.TemporaryTargets.GiveBack(command.Id);
                break;
            case CommandKind.SetTarget:
                var (color, depth) = lists.TemporaryTargets.Resolve(command.First, command.Second);
                drawContext.SetTarget(color, depth);
                break;
            case CommandKind.ClearTarget:
                drawContext.Clear((command.Parts & ClearParts.Color) != 0 ? new(v.X, v.Y, v.Z, v.W) : null, (command.Parts & ClearParts.Depth) != 0);
                break;
            case CommandKind.SetViewport:
                drawContext.SetViewport(new((int)v.X, (int)v.Y, (int)v.Z, (int)v.W));
                break;
            case CommandKind.SetCamera:
                drawContext.SetCamera(command.Matrix, command.Projection, command.Matrix.Inverse.Position);
                break;
            case CommandKind.CopyDepth:
                CopyDepth(drawContext, lists.TemporaryTargets.Find(command.First)?.Depth, lists.TemporaryTargets.Find(command.Second));
                break;
            case CommandKind.Blit:
                if (lists.TemporaryTargets.Find(command.First) is { } source && lists.TemporaryTargets.Find(command.Second) is { } target)
                    drawContext.Blit(source, target, command.Material, command.Id);
                break;
            case CommandKind.DrawMesh:
                if (command.Mesh != null && command.Material != null)
                    drawContext.DrawMesh(command.Mesh, command.Matrix, command.Material, command.Id);
                break;
            case CommandKind.DrawFullScreen:
                if (command.Material != null)
                    drawContext.DrawFullScreen(command.Material, command.Id);
                break;
            case CommandKind.SetFloat:
                graphics.Globals.Set(command.Id, v.X);
                break;
            case CommandKind.SetInt:
                graphics.Globals.Set(command.Id, command.Integer);
                break;
            case CommandKind.SetVector:
                graphics.Globals.Set(command.Id, v);
                break;
            case CommandKind.SetTexture:
                graphics.Globals.Set(command.Id, (Texture?)command.Reference);
                break;
            case CommandKind.SetVectors:
                graphics.Globals.Set(command.Id, list.Vectors[command.Elements]);
                break;
            case CommandKind.SetMatrices:
                graphics.Globals.Set(command.Id, list.Matrices[command.Elements]);
                break;
            case CommandKind.SetGlobalTarget:
                graphics.Globals.Set(command.Id, lists.TemporaryTargets.Find(command.First));
                break;
            case CommandKind.EnableKeyword or CommandKind.DisableKeyword:
                graphics.Keywords.Set((string)command.Reference!, command.Kind == CommandKind.EnableKeyword);
                break;
            case CommandKind.SetShadowCaster:
                graphics.Globals.Set(shadowBias, v);
                if ((command.Reference as Light).OrNull() is { } light)
                    graphics.Globals.Set(lightDirection, new Vector4(-light.Transform.Forward, 0));
                break;
        }
    }

    private void CopyDepth(DrawContext drawContext, TargetTexture? source, TargetTexture? target)
    {
        if (source != null && target != null)
            drawContext.Blit(source, target, graphics.MaterialOf("Hidden/CopyDepth"), target.IsDepth ? 0 : 1);
    }
}
