using System.Reflection;
using System.Reflection.Emit;

namespace Engine;

/// <summary>One stored member of a type.</summary>
internal sealed class StoredField
{
    private readonly FieldInfo? _field;
    private readonly PropertyInfo? _property;

    public StoredField(FieldInfo field)
    {
        _field = field;

        // A record's members are properties; "<Width>k__BackingField" is stored as Width.
        Name = field.Name[0] == '<' ? field.Name[1..field.Name.IndexOf('>')] : field.Name;
        Type = field.FieldType;
    }

    public StoredField(PropertyInfo property)
    {
        _property = property;
        Name = property.Name;
        Type = property.PropertyType;
    }

    public string Name { get; }

    public Type Type { get; }

    public object? Get(object owner) => _field is not null ? _field.GetValue(owner) : _property!.GetValue(owner);

    /// <summary>A boxed struct is changed in its box.</summary>
    public void Set(object owner, object? value)
    {
        if (_field is not null)
            _field.SetValue(owner, value);
        else
            _property!.SetValue(owner, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    /// <summary>Takes the owner from the stack and leaves the value.</summary>
    public void EmitGet(ILGenerator code)
    {
        if (_field is not null)
            code.Emit(OpCodes.Ldfld, _field);
        else
            code.Emit(OpCodes.Callvirt, _property!.GetMethod!);
    }

    /// <summary>Takes owner and value from the stack.</summary>
    public void EmitSet(ILGenerator code)
    {
        if (_field is not null)
            code.Emit(OpCodes.Stfld, _field);
        else
            code.Emit(OpCodes.Callvirt, _property!.SetMethod!);
    }
}
