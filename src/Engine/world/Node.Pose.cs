namespace Engine;

public sealed partial class Node
{
    private const float ToRadians = MathF.PI / 180;

    private Vector3 _localPosition, _localScale = Vector3.One;
    private Quaternion _localRotation = Quaternion.Identity;

    // World values, valid while the pose is not old. Below a node with an old pose all others are old too.
    private Matrix4x4 _matrix;
    private Quaternion _rotation;
    private bool _isPoseOld = true;
    private int _poseStamp;
    private PoseWatcher? _watchers;

    public Vector3 Position
    {
        get => Matrix.Translation;
        set => LocalPosition = Parent is null ? value : Parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            UpdatePose();
            return _rotation;
        }
        set => LocalRotation = Parent is null ? value : Quaternion.Conjugate(Parent.Rotation) * value;
    }

    /// <summary>Degrees from 0 to 360. They turn about z, then x, then y.</summary>
    public Vector3 Angles
    {
        get => ToAngles(Rotation);
        set => Rotation = SameMath.Turn(value);
    }

    public Vector3 WorldScale
    {
        get
        {
            ref readonly var m = ref Matrix;
            return new Vector3(
                Vector3.Dot(new Vector3(m.M11, m.M12, m.M13), Right),
                Vector3.Dot(new Vector3(m.M21, m.M22, m.M23), Up),
                Vector3.Dot(new Vector3(m.M31, m.M32, m.M33), Forward));
        }
    }

    public Vector3 LocalPosition
    {
        get => _localPosition;
        set
        {
            if (value == _localPosition || !IsFinite(value) || IsDestroyed)
                return;

            _localPosition = value;
            MarkPose();
        }
    }

    public Quaternion LocalRotation
    {
        get => _localRotation;
        set
        {
            var size = value.LengthSquared();
            if (value == _localRotation || !float.IsFinite(size) || size < 1e-12f || IsDestroyed)
                return;

            // Products of rotations drift away from length 1.
            _localRotation = MathF.Abs(size - 1) < 1e-5f ? value : value * (1 / MathF.Sqrt(size));
            MarkPose();
        }
    }

    public Vector3 LocalAngles
    {
        get => ToAngles(_localRotation);
        set => LocalRotation = SameMath.Turn(value);
    }

    public Vector3 LocalScale
    {
        get => _localScale;
        set
        {
            if (value == _localScale || !IsFinite(value) || IsDestroyed)
                return;

            _localScale = value;
            MarkPose();
        }
    }

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>Local to world, cached.</summary>
    internal ref readonly Matrix4x4 Matrix
    {
        get
        {
            UpdatePose();
            return ref _matrix;
        }
    }

    /// <summary>Grows whenever the world matrix may have changed.</summary>
    internal int PoseStamp
    {
        get
        {
            UpdatePose();
            return _poseStamp;
        }
    }

    public Vector3 ToWorld(Vector3 point)
    {
        ref readonly var m = ref Matrix;
        return (Turned(point, m) + m.W).AsVector3();
    }

    /// <summary>Along an axis that is scaled to nothing the answer is 0.</summary>
    public Vector3 ToLocal(Vector3 point)
    {
        if (Parent is not null)
            point = Parent.ToLocal(point);

        point = Vector3.Transform(point - _localPosition, Quaternion.Conjugate(_localRotation));
        return Divide(point, _localScale);
    }

    public void Move(Vector3 offset, bool ownAxes = false) =>
        Position += ownAxes ? Vector3.Transform(offset, Rotation) : offset;

    /// <summary>Turns about the node's own axes.</summary>
    public void Turn(Vector3 angles) => LocalRotation *= SameMath.Turn(angles);

    /// <summary>Turns forward to the point and keeps the node upright.</summary>
    public void LookAt(Vector3 point)
    {
        var way = point - Position;
        if (way != Vector3.Zero && IsFinite(way))
            Rotation = SameMath.Facing(way);
    }

    internal void Watch(PoseWatcher watcher)
    {
        watcher.Next = _watchers;
        _watchers = watcher;
    }

    internal void Unwatch(PoseWatcher watcher)
    {
        ref var link = ref _watchers;
        while (link != watcher)
            link = ref link!.Next;

        link = watcher.Next;
    }

    private void SetWorldPose(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        MarkPose();
        Position = position;
        Rotation = rotation;

        // What the nodes above do to each axis shows with a scale of 1.
        LocalScale = Vector3.One;
        LocalScale = Divide(scale, WorldScale, scale);
    }

    // These two are asked far more often than there is anything to do, so the question alone is taken in by the callers.

    private void MarkPose()
    {
        if (!_isPoseOld)
            DropPose();
    }

    private void UpdatePose()
    {
        if (_isPoseOld)
            MakePose();
    }

    private void DropPose()
    {
        _isPoseOld = true;
        for (var watcher = _watchers; watcher is not null; watcher = watcher.Next)
            watcher.Moved();

        for (var child = _firstChild; child is not null; child = child._next)
            child.MarkPose();
    }

    private void MakePose()
    {
        _isPoseOld = false;
        _poseStamp++;
        _rotation = _localRotation;
        _matrix = Matrix4x4.CreateFromQuaternion(_localRotation);
        _matrix.X *= _localScale.X;
        _matrix.Y *= _localScale.Y;
        _matrix.Z *= _localScale.Z;
        _matrix.Translation = _localPosition;
        if (Parent is null)
            return;

        // The battle reads places: so not the product of the system's own, which differs between processors.
        ref readonly var above = ref Parent.Matrix;
        _matrix.X = Turned(_matrix.X.AsVector3(), above);
        _matrix.Y = Turned(_matrix.Y.AsVector3(), above);
        _matrix.Z = Turned(_matrix.Z.AsVector3(), above);
        _matrix.W = Turned(_localPosition, above) + above.W;
        _rotation = Parent._rotation * _localRotation;
    }

    /// <summary>Turned and scaled, not moved.</summary>
    private static Vector4 Turned(Vector3 v, in Matrix4x4 by) => v.X * by.X + v.Y * by.Y + v.Z * by.Z;

    internal static Vector3 ToAngles(Quaternion rotation)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        var up = Vector3.Transform(Vector3.UnitY, rotation);
        var flat = MathF.Sqrt(forward.X * forward.X + forward.Z * forward.Z);
        var x = SameMath.Atan2(-forward.Y, flat);

        // Straight up or down, turns about y and z are the same: all goes to y.
        return flat < 1e-4f
            ? new Vector3(Degrees(x), Degrees(SameMath.Atan2(-right.Z, right.X)), 0)
            : new Vector3(Degrees(x), Degrees(SameMath.Atan2(forward.X, forward.Z)), Degrees(SameMath.Atan2(right.Y, up.Y)));
    }

    private static float Degrees(float radians)
    {
        var degrees = radians / ToRadians;
        if (degrees < 0)
            degrees += 360;

        return degrees < 360 ? degrees : 0;
    }

    private static bool IsFinite(Vector3 v) => v - v == Vector3.Zero;

    private static Vector3 Divide(Vector3 v, Vector3 by, Vector3 whenNothing = default) => new(
        by.X == 0 ? whenNothing.X : v.X / by.X,
        by.Y == 0 ? whenNothing.Y : v.Y / by.Y,
        by.Z == 0 ? whenNothing.Z : v.Z / by.Z);
}
