namespace Engine;

public sealed partial class Node
{
    public Vector3 Position { get => throw null!; set => throw null!; }
    public Quaternion Rotation { get => throw null!; set => throw null!; }
    public Vector3 Angles { get => throw null!; set => throw null!; }
    public Vector3 WorldScale => throw null!;
    public Vector3 LocalPosition { get => throw null!; set => throw null!; }
    public Quaternion LocalRotation { get => throw null!; set => throw null!; }
    public Vector3 LocalAngles { get => throw null!; set => throw null!; }
    public Vector3 LocalScale { get => throw null!; set => throw null!; }
    public Vector3 Forward => throw null!;
    public Vector3 Right => throw null!;
    public Vector3 Up => throw null!;
    public Vector3 ToWorld(Vector3 point) => throw null!;
    public Vector3 ToLocal(Vector3 point) => throw null!;
    public void Move(Vector3 offset, bool ownAxes = false) => throw null!;
    public void Turn(Vector3 angles) => throw null!;
    public void LookAt(Vector3 point) => throw null!;

    /// <summary>Local to world, cached.</summary>
    internal ref readonly Matrix4x4 Matrix => throw null!;
    /// <summary>Grows whenever the world matrix may have changed.</summary>
    internal int PoseStamp => throw null!;
}
