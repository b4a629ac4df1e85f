namespace Meridel;

/// <summary>Which kind of effect changes which attribute.</summary>
public static class AttributeDefine
{
    public readonly record struct Define(EffectType EffectType, bool IsBase);

    public static readonly Define[] DefineList = MakeList();

    public static EffectType GetEffectType(AttributeType attributeType) => RowOf(attributeType).EffectType;

    public static bool IsBaseValue(AttributeType attributeType) => RowOf(attributeType).IsBase;

    private static Define RowOf(AttributeType attributeType)
    {
        if ((uint)attributeType < DefineList.Length)
            return DefineList[(int)attributeType];

        Repo.LogError("Invalid attribute type.");
        return new Define(EffectType.Invalid, IsBase: false);
    }

    // Attributes stand in the order of their kinds; a kind with a base value takes two rows.
    private static Define[] MakeList()
    {
        var rows = new List<Define>();
        for (var kind = EffectType.MaxHp1; kind <= EffectType.DamageBlood30; kind++)
        {
            if (kind <= EffectType.LuckHurt8)
                rows.Add(new Define(kind, IsBase: true));

            rows.Add(new Define(kind, IsBase: false));
        }

        return [.. rows];
    }
}
