namespace Meridel;

/// <summary>What an editor calls this value.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AliasNameAttribute(string aliasName) : Attribute
{
    public string AliasName { get; } = aliasName;
}

/// <summary>An editor shows this member's values by their captions.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class UseAliasNameAttribute : Attribute;
