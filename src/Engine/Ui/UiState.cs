using Engine.Application;
using Engine.Graphics;
using Engine.Input;
using Engine.Rendering;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>Holds all canvases and runs the UI's per-frame layout, mesh rebuilds and drawing.</summary>
internal sealed class UiState : IDrawSource
{
    // A layout or rebuild can make other elements dirty; this limits the passes per frame.
    private const int MaxRounds = 10;

    private readonly GraphicsState graphics;
    private readonly VertexBuffer buffer = new();
    private List<UiGraphic> building = [];
    private List<UiRectangle> checking = [];
    private readonly List<Canvas> ordered = [];
    private int structureChanges;

    public UiState(GraphicsState graphics, RenderLists rendering, FontLibrary fonts, ScreenState screen, SceneTree tree, InputState input, Clocks clocks)
    {
        this.graphics = graphics;
        Tree = tree;
        HitTester = new HitTester(this);
        Pointer = new PointerInput(this, input, clocks);
        Debug = new DebugPanels(this, graphics, rendering, fonts, screen, input, clocks);
        rendering.Sources.Add(this);
        fonts.Atlas.WasReset += RebuildLabels;
        screen.Resized += FitCanvases;
    }

    public SceneTree Tree { get; }
    public CreationList<Canvas> Canvases { get; } = new();
    public LayoutQueue Layouts { get; } = new();
    public HitTester HitTester { get; }
    public PointerInput Pointer { get; }
    public DebugPanels Debug { get; }

    /// <summary>Graphics waiting for a rebuild.</summary>
    public List<UiGraphic> Dirty { get; private set; } = [];

    /// <summary>Rectangles whose size may have changed.</summary>
    public List<UiRectangle> Moved { get; private set; } = [];

    public Material PlainMaterial => graphics.MaterialOf("UI/Default");

    /// <summary>Incremented when anything drawn changes or moves.</summary>
    public int Changes { get; private set; }

    /// <summary>Increases when the set or order of a canvas's meshes, clip rectangles or group alphas may have changed.</summary>
    public int Structure => Tree.StructureVersion + structureChanges;

    public void MarkChanged() => Changes++;

    public void MarkStructureChanged()
    {
        structureChanges++;
        Changes++;
    }

    /// <summary>Updates sizes, layouts and meshes, repeating until nothing is dirty or <see cref="MaxRounds"/> is reached.</summary>
    public void Refresh()
    {
        FitCanvases();
        Layouts.MarkChangedChildren(Structure);
        for (int round = 0; round < MaxRounds && (Moved.Count > 0 || Layouts.IsDirty || Dirty.Count > 0); round++)
        {
            NotifyResized();
            Layouts.Run();
            NotifyResized();
            BuildGraphics();
        }

        int left = Dirty.Count;
        UpdateCanvases();
        if (Dirty.Count > left)
        {
            BuildGraphics();
            UpdateCanvases();
        }

        Canvases.Compact();
    }

    /// <summary>Runs the layouts that are due, without waiting for <see cref="Refresh"/>.</summary>
    public void LayOutNow()
    {
        Layouts.MarkChangedChildren(Structure);
        Layouts.Run();
    }

    public void FitCanvases()
    {
        for (int i = 0; i < Canvases.Count; i++)
            Canvases[i]?.Refit();
    }

    /// <summary>The active canvases in hierarchy order, parents before nested ones. The list is reused by the next call.</summary>
    public List<Canvas> OrderCanvases()
    {
        ordered.Clear();
        for (int i = 0; i < Canvases.Count; i++)
        {
            if (Canvases[i] is { IsRoot: true } canvas)
                AddOrdered(canvas);
        }

        return ordered;
    }

    void IDrawSource.AddTo(Camera camera, DrawList list)
    {
        foreach (Canvas canvas in OrderCanvases())
        {
            if (ReferenceEquals(canvas.Camera, camera))
                canvas.Painter.AddTo(list, camera.Shows);
        }
    }

    void IDrawSource.AddOverlays(DrawList list)
    {
        foreach (Canvas canvas in OrderCanvases())
        {
            if (canvas.IsOverlay)
                canvas.Painter.AddTo(list, LayerSet.All);
        }
    }

    private void UpdateCanvases()
    {
        for (int i = 0; i < Canvases.Count; i++)
            Canvases[i]?.Painter.Update();
    }

    private void AddOrdered(Canvas canvas)
    {
        if (!canvas.IsActive || canvas.IsPendingDestroy)
            return;
        canvas.Painter.Update();
        ordered.Add(canvas);
        foreach (Canvas inner in canvas.Painter.Inner)
            AddOrdered(inner);
    }

    private void NotifyResized()
    {
        (Moved, checking) = (checking, Moved);
        foreach (UiRectangle rectangle in checking)
        {
            if (rectangle.IsRemoved || !rectangle.HasRectChanged())
                continue;
            Layouts.SizeChanged(rectangle);
            if (rectangle.SceneObject.Get<UiGraphic>().OrNull() is not { } graphic)
                continue;
            try
            {
                graphic.RectangleChanged();
            }
            catch (Exception e)
            {
                Log.Exception(e, graphic);
            }
        }

        checking.Clear();
    }

    private void BuildGraphics()
    {
        (Dirty, building) = (building, Dirty);
        foreach (UiGraphic graphic in building)
        {
            try
            {
                graphic.Build(buffer);
            }
            catch (Exception e)
            {
                Log.Exception(e, graphic);
            }
        }

        building.Clear();
    }

    private void RebuildLabels()
    {
        foreach (Label label in Tree.FindAll<Label>(inactive: false))
        {
            label.TryMarkVerticesDirty();
            label.MarkMaterialDirty();
        }
    }
}
