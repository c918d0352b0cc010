using Engine.Graphics;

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
        if (graphics.Painter is not { } painter || list.Commands.IsEmpty)
            return;
        // Outside a camera's rendering no target is bound yet, so default to the screen.
        if (lists.Picture == null)
            painter.SetTarget(graphics.Surface, graphics.Surface.Depth);
        painter.Card.BeginLabel(list.Name);
        try
        {
            foreach (ref readonly Command command in list.Commands)
                Run(painter, command, list);
        }
        finally
        {
            painter.Card.EndLabel();
        }
    }

    private void Run(Painter painter, in Command command, CommandList list)
    {
        Vector4 v = command.Vector;
        switch (command.Kind)
        {
            case CommandKind.RentTarget:
                lists.Names.Rent(command.Id, command.Info);
                break;
            case CommandKind.GiveBackTarget:
                lists.Names.GiveBack(command.Id);
                break;
            case CommandKind.SetTarget:
                var (color, depth) = lists.Names.Resolve(command.First, command.Second);
                painter.SetTarget(color, depth);
                break;
            case CommandKind.ClearTarget:
                painter.Clear((command.Parts & ClearParts.Color) != 0 ? new(v.X, v.Y, v.Z, v.W) : null, (command.Parts & ClearParts.Depth) != 0);
                break;
            case CommandKind.SetViewport:
                painter.SetViewport(new((int)v.X, (int)v.Y, (int)v.Z, (int)v.W));
                break;
            case CommandKind.SetCamera:
                painter.SetCamera(command.Place, command.Projection, command.Place.Inverse.Position);
                break;
            case CommandKind.CopyDepth:
                CopyDepth(painter, lists.Names.Find(command.First)?.Depth, lists.Names.Find(command.Second));
                break;
            case CommandKind.Blit:
                if (lists.Names.Find(command.First) is { } source && lists.Names.Find(command.Second) is { } target)
                    painter.Blit(source, target, command.Material, command.Id);
                break;
            case CommandKind.DrawMesh:
                if (command.Mesh != null && command.Material != null)
                    painter.DrawMesh(command.Mesh, command.Place, command.Material, command.Id);
                break;
            case CommandKind.DrawFullScreen:
                if (command.Material != null)
                    painter.DrawFullScreen(command.Material, command.Id);
                break;
            case CommandKind.SetFloat:
                graphics.Globals.Set(command.Id, v.X);
                break;
            case CommandKind.SetInt:
                graphics.Globals.Set(command.Id, command.Whole);
                break;
            case CommandKind.SetVector:
                graphics.Globals.Set(command.Id, v);
                break;
            case CommandKind.SetTexture:
                graphics.Globals.Set(command.Id, (Texture?)command.About);
                break;
            case CommandKind.SetVectors:
                graphics.Globals.Set(command.Id, list.Vectors[command.Elements]);
                break;
            case CommandKind.SetMatrices:
                graphics.Globals.Set(command.Id, list.Matrices[command.Elements]);
                break;
            case CommandKind.SetGlobalTarget:
                graphics.Globals.Set(command.Id, lists.Names.Find(command.First));
                break;
            case CommandKind.SwitchOn or CommandKind.SwitchOff:
                graphics.Keywords.Set((string)command.About!, command.Kind == CommandKind.SwitchOn);
                break;
            case CommandKind.SetShadowCaster:
                graphics.Globals.Set(shadowBias, v);
                if (command.About is Light { IsPendingDestroy: false } light)
                    graphics.Globals.Set(lightDirection, new Vector4(-light.Transform.Forward, 0));
                break;
            case CommandKind.BeginLabel:
                painter.Card.BeginLabel((string)command.About!);
                break;
            case CommandKind.EndLabel:
                painter.Card.EndLabel();
                break;
        }
    }

    private void CopyDepth(Painter painter, TargetTexture? source, TargetTexture? target)
    {
        if (source != null && target != null)
            painter.Blit(source, target, graphics.MaterialOf("Hidden/CopyDepth"), target.IsDepth ? 0 : 1);
    }
}
