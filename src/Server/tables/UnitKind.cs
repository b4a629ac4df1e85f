namespace Meridel.Server;

/// <summary>A shot of a skill that brings units: those of the call group with the id of its state.</summary>
/// <param name="Slot">Of the skill, in its unit's row.</param>
/// <param name="CoolDown">Seconds.</param>
internal sealed record Summons(int Slot, int SubSkill, int State, float CoolDown)
{
    public bool IsAtBirth => Slot == 9;
    public bool IsAtDeath => Slot == 10;
}

/// <summary>What the server must know of a kind of unit.</summary>
/// <param name="Production">Null unless it is a building that makes units.</param>
internal sealed record UnitKind(SNPCData Row, SArmoryData? Production, Summons[] Summons)
{
    public const int SkillSlots = 11, Shots = 8;
    public const byte Summoning = 3; // as the CalcType of a state

    /// <summary>States may raise hit points above the table's, but no report is believed beyond this.</summary>
    public ushort MostHitPoints => (ushort)Math.Min(2 * Row.HPmax, short.MaxValue);
}
