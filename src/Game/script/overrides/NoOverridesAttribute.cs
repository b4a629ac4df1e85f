namespace Meridel;

/// <summary>
/// Marks a class whose methods scripts cannot replace, nor call unless they are public: replacing takes these methods, or
/// they keep scripts inside the game.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
internal sealed class NoOverridesAttribute : Attribute;
