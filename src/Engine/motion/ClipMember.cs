using System.Linq.Expressions;
using System.Reflection;

namespace Engine;

/// <summary>Writes the members that clips move, without boxing their values.</summary>
internal static class ClipMember
{
    private static readonly string[] Axes = ["X", "Y", "Z", "W"];

    private static readonly Dictionary<(Type, string), Action<object, Vector4>?> Writers = new()
    {
        // Clips of models move these thousands of times in a step, and writers made of expressions are slower.
        [(typeof(Node), nameof(Node.LocalPosition))] = static (node, value) => ((Node)node).LocalPosition = value.AsVector3(),
        [(typeof(Node), nameof(Node.LocalRotation))] = static (node, value) => ((Node)node).LocalRotation = value.AsQuaternion(),
        [(typeof(Node), nameof(Node.LocalScale))] = static (node, value) => ((Node)node).LocalScale = value.AsVector3(),
    };

    /// <summary>Null when a component stores no such member or a node has none to set, and when it is not made of numbers.</summary>
    public static Action<object, Vector4>? Writer(Type owner, string name)
    {
        if (!Writers.TryGetValue((owner, name), out var writer))
            Writers[(owner, name)] = writer = MakeWriter(owner, name);

        return writer;
    }

    private static Action<object, Vector4>? MakeWriter(Type owner, string name)
    {
        var exists = owner == typeof(Node)
            ? owner.GetProperty(name) is { SetMethod.IsPublic: true }
            : FieldMap.Of(owner).Find(name) is not null;
        if (!exists)
            return null;

        var target = Expression.Parameter(typeof(object));
        var vector = Expression.Parameter(typeof(Vector4));
        var member = Expression.PropertyOrField(Expression.Convert(target, owner), name);
        return FromVector(vector, member.Type) is { } value
            ? Expression.Lambda<Action<object, Vector4>>(Expression.Assign(member, value), target, vector).Compile()
            : null;
    }

    private static Expression? FromVector(Expression vector, Type type)
    {
        var x = Expression.Field(vector, Axes[0]);
        if (type == typeof(float))
            return x;

        if (type == typeof(bool))
            return Expression.GreaterThan(x, Expression.Constant(0.5f));

        // Between two keys a whole number takes the nearer one.
        if (type == typeof(int) || type.IsEnum)
            return Expression.Convert(Expression.Call(typeof(MathF), nameof(MathF.Round), null, x), type);

        if (ConstructorOf(type) is not { } constructor)
            return null;

        var numbers = new Expression[constructor.GetParameters().Length];
        for (var i = 0; i < numbers.Length; i++)
            numbers[i] = Expression.Field(vector, Axes[i]);

        return Expression.New(constructor, numbers);
    }

    /// <summary>Vectors, colours and rectangles are made of two to four floats.</summary>
    private static ConstructorInfo? ConstructorOf(Type type)
    {
        for (var count = 4; type.IsValueType && count > 1; count--)
        {
            var numbers = new Type[count];
            Array.Fill(numbers, typeof(float));
            if (type.GetConstructor(numbers) is { } constructor)
                return constructor;
        }

        return null;
    }
}
