using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// Pictures that face one way, as plain triangles. Thousands come in every frame, so a <see cref="Vertex"/> is written
/// in blocks of four floats: position and normal.X; the rest of the normal and Uv; Uv2, colour and bones.
/// </summary>
/// <param name="size">Of the shown part of the texture.</param>
internal readonly struct FacingQuads(Vector3 normal, Vector2 size)
{
    private readonly Vector4 _lowLeft = new(normal.Y, normal.Z, 0, 0), _highLeft = new(normal.Y, normal.Z, 0, size.Y);
    private readonly Vector4 _highRight = new(normal.Y, normal.Z, size.X, size.Y), _lowRight = new(normal.Y, normal.Z, size.X, 0);
    private readonly float _normalX = normal.X;

    /// <param name="x">Half of its width.</param>
    /// <param name="y">Half of its height.</param>
    /// <param name="low">The lower left corner of the shown part of the texture.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Write(Span<Vertex> into, Vector3 middle, Vector3 x, Vector3 y, Vector2 low, uint color)
    {
        into = into[..6];
        var (place, right, up) = (new Vector4(middle, _normalX), new Vector4(x, 0), new Vector4(y, 0));
        var (toLeft, toRight) = (place - right, place + right);
        var picture = new Vector4(0, 0, low.X, low.Y);
        var paint = Vector128.Create(0, 0, color, 0).AsSingle();

        // Two triangles, which share two of the corners.
        var lowLeft = (toLeft - up, _lowLeft + picture, paint.AsVector4());
        var highRight = (toRight + up, _highRight + picture, (Vector128.Create(1f, 1, 0, 0) | paint).AsVector4());
        Put(ref into[0], lowLeft);
        Put(ref into[1], (toLeft + up, _highLeft + picture, (Vector128.Create(0f, 1, 0, 0) | paint).AsVector4()));
        Put(ref into[2], highRight);
        Put(ref into[3], lowLeft);
        Put(ref into[4], highRight);
        Put(ref into[5], (toRight - up, _lowRight + picture, (Vector128.Create(1f, 0, 0, 0) | paint).AsVector4()));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static void Put(ref Vertex vertex, (Vector4 First, Vector4 Second, Vector4 Third) blocks)
    {
        ref var block = ref Unsafe.As<Vertex, Vector4>(ref vertex);
        block = blocks.First;
        Unsafe.Add(ref block, 1) = blocks.Second;
        Unsafe.Add(ref block, 2) = blocks.Third;
        vertex.Weights = 0;
    }
}
