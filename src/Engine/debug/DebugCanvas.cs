using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The elements that show the debug GUI, handed out in drawing order. There is none until somebody draws.</summary>
internal static class DebugCanvas
{
    private static readonly List<DebugPiece> Pieces = [];
    private static Node? _root;
    private static int _used, _shown; // in this frame so far, and in the last

    /// <summary>What the last frame showed, the lowest first.</summary>
    public static ReadOnlySpan<DebugPiece> Shown => CollectionsMarshal.AsSpan(Pieces)[.._shown];

    public static DebugPiece Next()
    {
        if (!_root.Exists())
            Begin();

        if (_used == Pieces.Count)
            Pieces.Add(new DebugPiece(_root!));

        _root!.Active = true;
        return Pieces[_used++];
    }

    public static void PutAwayUnused()
    {
        for (var i = _used; i < _shown; i++)
            Pieces[i].Hide();

        if (_used == 0 && _shown > 0)
            _root!.Active = false;

        _shown = _used;
        _used = 0;
    }

    public static void Reset()
    {
        Pieces.Clear();
        _root = null;
        _used = _shown = 0;
    }

    private static void Begin()
    {
        Reset();
        _root = new Node("DebugGui");
        _root.KeepAcrossScenes();
        var canvas = _root.Add<Canvas>();
        canvas.FixedScale = 1;
        canvas.Order = int.MaxValue;
    }
}
