namespace Meridel;

/// <summary>Marks a class whose methods scripts cannot replace, because replacing them takes these methods.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
internal sealed class NoOverridesAttribute : Attribute;
