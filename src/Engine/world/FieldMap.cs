using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Engine;

/// <summary>
/// The stored members of a type: public fields and [Stored] properties that hold what StoredTypes lists. Structs and
/// plain classes store all they have. Serves loader and clones.
/// </summary>
internal sealed class FieldMap
{
    private const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, FieldMap> Maps = new(); // files are read on any thread

    private readonly Type _type;
    private readonly List<StoredField> _fields = [];
    private Action<object, object>? _copy;

    private FieldMap(Type type)
    {
        _type = type;
        AddMembers(type);
    }

    public static FieldMap Of(Type type) => Maps.GetOrAdd(type, static t => new FieldMap(t));

    public StoredField? Find(string name)
    {
        foreach (var field in _fields)
        {
            if (field.Name == name)
                return field;
        }

        return null;
    }

    /// <summary>Gives an object the stored data of another of this type.</summary>
    public void Copy(object from, object to) => (_copy ??= CompileCopy())(from, to);

    private void AddMembers(Type type)
    {
        if (type.BaseType is { } parent)
            AddMembers(parent);

        var isData = !typeof(EngineObject).IsAssignableFrom(type);
        foreach (var field in type.GetFields(Declared))
        {
            if ((isData || field is { IsPublic: true, IsInitOnly: false }) && StoredTypes.Has(field.FieldType))
                _fields.Add(new StoredField(field));
        }

        foreach (var property in type.GetProperties(Declared))
        {
            if (property.IsDefined(typeof(StoredAttribute)) && StoredTypes.Has(property.PropertyType))
                _fields.Add(new StoredField(property));
        }
    }

    /// <summary>to.A = from.A; to.B = StoredCopy.Of(from.B); ...</summary>
    private Action<object, object> CompileCopy()
    {
        var method = new DynamicMethod(
            $"Copy {_type.Name}", null, [typeof(object), typeof(object)], typeof(FieldMap).Module, skipVisibility: true);
        var code = method.GetILGenerator();
        foreach (var field in _fields)
        {
            code.Emit(OpCodes.Ldarg_1);
            code.Emit(OpCodes.Ldarg_0);
            field.EmitGet(code);
            if (!StoredTypes.IsShared(field.Type))
                code.Emit(OpCodes.Call, typeof(StoredCopy<>).MakeGenericType(field.Type).GetMethod(nameof(StoredCopy<>.Of))!);

            field.EmitSet(code);
        }

        code.Emit(OpCodes.Ret);
        return method.CreateDelegate<Action<object, object>>();
    }
}
