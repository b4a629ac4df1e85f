namespace Engine;

using System.Linq.Expressions;
using System.Reflection;

/// <summary>Reads and writes a member that a clip moves, without boxing its value.</summary>
internal sealed class ClipMember
{
    private static readonly string[] Axes = ["X", "Y", "Z", "W"];
    private static readonly Dictionary<(Type, string), ClipMember?> Known = [];

    private ClipMember(Func<object, Vector4> read, Action<object, Vector4> write)
    {
        Read = read;
        Write = write;
    }

    public Func<object, Vector4> Read { get; }

    public Action<object, Vector4> Write { get; }

    /// <summary>Null when a component stores no such member or a node has none to set, and when it does not consist of numbers.</summary>
    public static ClipMember? Of(Type owner, string name)
    {
        if (!Known.TryGetValue((owner, name), out var member))
            Known[(owner, name)] = member = Make(owner, name);

        return member;
    }

    private static ClipMember? Make(Type owner, string name)
    {
        var exists = owner == typeof(Node)
            ? owner.GetProperty(name) is { SetMethod.IsPublic: true }
            : FieldMap.Of(owner).Find(name) is not null;
        if (!exists)
            return null;

        var target = Expression.Parameter(typeof(object));
        var vector = Expression.Parameter(typeof(Vector4));
        var member = Expression.PropertyOrField(Expression.Convert(target, owner), name);
        if (ToVector(member) is not { } read || FromVector(vector, member.Type) is not { } write)
            return null;

        return new ClipMember(
            Expression.Lambda<Func<object, Vector4>>(read, target).Compile(),
            Expression.Lambda<Action<object, Vector4>>(Expression.Assign(member, write), target, vector).Compile());
    }

    private static NewExpression? ToVector(Expression value)
    {
        var numbers = new Expression[4];
        Array.Fill(numbers, Expression.Constant(0f));
        if (value.Type == typeof(bool))
            numbers[0] = Expression.Condition(value, Expression.Constant(1f), Expression.Constant(0f));
        else if (IsNumber(value.Type))
            numbers[0] = Expression.Convert(value, typeof(float));
        else if (ConstructorOf(value.Type) is { } constructor)
        {
            // Its parameters are called as the members that they set.
            foreach (var part in constructor.GetParameters())
                numbers[part.Position] = Expression.PropertyOrField(value, part.Name!);
        }
        else
            return null;

        return Expression.New(ConstructorOf(typeof(Vector4))!, numbers);
    }

    private static Expression? FromVector(Expression vector, Type type)
    {
        var x = Expression.Field(vector, Axes[0]);
        if (type == typeof(bool))
            return Expression.GreaterThan(x, Expression.Constant(0.5f));

        if (type == typeof(float))
            return x;

        // Between two keys a whole number takes the nearer one.
        if (IsNumber(type))
            return Expression.Convert(Expression.Call(typeof(MathF), nameof(MathF.Round), null, x), type);

        if (ConstructorOf(type) is not { } constructor)
            return null;

        var numbers = new Expression[constructor.GetParameters().Length];
        for (var i = 0; i < numbers.Length; i++)
            numbers[i] = Expression.Field(vector, Axes[i]);

        return Expression.New(constructor, numbers);
    }

    private static bool IsNumber(Type type) => type == typeof(float) || type == typeof(int) || type.IsEnum;

    /// <summary>Vectors, rotations, colours and rectangles are made of two to four floats.</summary>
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
