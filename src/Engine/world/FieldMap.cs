namespace Engine;

/// <summary>One stored member of a type.</summary>
internal sealed class StoredField
{
    public string Name => throw null!;
    public Type Type => throw null!;
    public object? Get(object owner) => throw null!;
    public void Set(object owner, object? value) => throw null!;
}

/// <summary>The stored members of a type. Serves loader, clones and interface clips.</summary>
internal sealed class FieldMap
{
    public static FieldMap Of(Type type) => throw null!;
    public IReadOnlyList<StoredField> Fields => throw null!;
    public StoredField? Find(string name) => throw null!;
}
