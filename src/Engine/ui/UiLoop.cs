namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class UiLoop
{
    /// <summary>Pointer events of the interface, then gestures on the scene.</summary>
    public static void Pointers()
    {
        PointerRouter.Current?.Frame();
        Control.ReadTyping();
        Gestures.Frame();
    }

    /// <summary>Layout of dirty rectangles, then interface meshes.</summary>
    public static void Layout()
    {
        Canvas.FitAll();
        UiTree.Follow();
        Control.ShowAll();
        Layouts.Run();
        UiTree.Draw();
    }

    public static void Reset()
    {
        Canvas.Reset();
        Control.Reset();
        Gestures.Reset();
        Layouts.Reset();
        PointerRouter.Reset();
        UiTree.Reset();
        GlyphAtlas.Reset();
    }
}
