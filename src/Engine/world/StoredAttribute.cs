namespace Engine;

/// <summary>A property that templates store and that clones copy. Public fields are stored without it.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class StoredAttribute : Attribute;
