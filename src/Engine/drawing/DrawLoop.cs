namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class DrawLoop
{
    private static readonly RenderListBuilder List = new();
    private static readonly Lighting Lighting = new();
    private static readonly ItemWriter Writer = new(List, Lighting);
    private static readonly LayerWriter Layers = new(List, Writer);
    private static readonly DrawQueue Queue = new(List, Writer);
    private static readonly List<ICameraDrawn> Listeners = [];
    private static int _frame;
    private static bool _screenCleared;

    /// <summary>What the front was given last.</summary>
    public static RenderList Drawn => List.List;

    public static void Particles() => Emitter.AdvanceAll(Clock.Delta);

    /// <summary>Cameras by depth, then what lies over all; one render list for the front.</summary>
    public static void Frame(IFront front)
    {
        GpuHandle.FreeCollected(front.Gpu);
        RenderTarget.FreeIdle();
        if (front.IsHidden)
            return;

        Writer.Clear();
        _frame++;
        _screenCleared = false;

        Lighting.Gather();
        Drawable.MeasureAll();
        Camera.Sort();
        for (var i = 0; i < Camera.Running.Count; i++)
        {
            var camera = Camera.Running[i];
            DrawCamera(camera, front.Gpu);

            // Once drawn, it may have switched itself off: the next one has taken its place.
            if (i < Camera.Running.Count && Camera.Running[i] != camera)
                i--;
        }

        DrawOverlays();
        front.Gpu.Draw(List.List);
        Drawable.TellWatchers(_frame);
    }

    public static void Reset()
    {
        Writer.Clear();
        RenderTarget.Reset();
        SceneLook.Reset();
        Shader.Reset();
        Draw.Target = null;
    }

    private static void DrawCamera(Camera camera, IGpu gpu)
    {
        var view = new Viewpoint(camera);
        var target = camera.Target.OrNull()?.Handle ?? 0;
        var effects = ImageEffect.CountOn(camera.Node);
        var picture = effects == 0 ? null : RenderTarget.Borrow((int)camera.PixelSize.X, (int)camera.PixelSize.Y, 24);

        BeginPass(picture?.Handle ?? target, camera.ClearColor || picture != null, camera.Background, in view);
        AddDrawables(null, 0, in view, camera.Layers);
        foreach (var layer in UiDrawing.Layers)
            if (layer.Camera == camera)
                AddLayer(layer, in view, camera.Layers);
        if (picture != null)
            AddEffects(camera.Node, picture, target, effects);
        TellListeners(camera.Node, gpu);
    }

    // They may read or paint over what the camera has drawn, so it must be there.
    private static void TellListeners(Node node, IGpu gpu)
    {
        node.GetAll(Listeners);
        if (Listeners.Count == 0)
            return;

        gpu.Draw(List.List);
        Writer.Clear();
        foreach (var listener in Listeners)
            if (listener is Component { IsRunning: true })
                Guard.Call(listener, static l => l.CameraDrawn());
        Listeners.Clear();
    }

    // Each effect paints what the one before it has made, the last one on the camera's own target.
    private static void AddEffects(Node node, RenderTarget picture, int target, int left)
    {
        foreach (var effect in ImageEffect.Running)
        {
            if (!effect.IsOn(node))
                continue;

            var next = --left == 0 ? null : RenderTarget.Borrow(picture.Width, picture.Height, 0);
            BeginPass(next?.Handle ?? target, false, default, in Viewpoint.Whole);
            if (Writer.Begin(new(effect.Material!, Picture: picture.Handle), out var item))
            {
                Quad.WriteWhole(List, ref item);
                Writer.End(in item);
            }

            picture.GiveBack();
            if (next == null)
                return;
            picture = next;
        }
    }

    private static void DrawOverlays()
    {
        var view = new Viewpoint(App.ScreenSize);
        BeginPass(0, false, default, in view);
        foreach (var layer in UiDrawing.Layers)
            if (layer.Camera == null)
                AddLayer(layer, in view, ~0);
    }

    private static void AddLayer(UiLayer layer, in Viewpoint view, int layers)
    {
        AddDrawables(layer, -1, in view, layers);
        Layers.Write(layer);
        AddDrawables(layer, 1, in view, layers);
    }

    /// <param name="layer">The canvas that they stand in; null = the world.</param>
    /// <param name="side">Below (-1) or above (1) the triangles of the canvas; 0 = all.</param>
    private static void AddDrawables(UiLayer? layer, int side, in Viewpoint view, int layers)
    {
        foreach (var drawable in Drawable.Running)
        {
            if (!drawable.HasShape || drawable.CanvasLayer != layer || (layers & (1 << drawable.Node.Layer)) == 0)
                continue;

            if ((side != 0 && drawable.Order < 0 != side < 0) || !view.Frustum.Sees(drawable.Bounds))
                continue;

            drawable.SeenIn = _frame;
            Queue.Add(drawable, in view);
        }

        Queue.Write(in view);
    }

    private static void BeginPass(int target, bool clear, Color background, in Viewpoint view)
    {
        // Nothing of an earlier frame may shine through.
        if (target == 0 && !_screenCleared)
            clear = _screenCleared = true;
        List.AddPass(new()
        {
            Target = target,
            ClearColor = clear,
            ClearDepth = true,
            Background = background,
            View = view.View,
            Projection = view.Projection,
        });
    }
}
