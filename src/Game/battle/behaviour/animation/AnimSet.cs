using System.Diagnostics.CodeAnalysis;

namespace Meridel;

/// <summary>The names of a unit's standard clips. Scripts may give it others.</summary>
public sealed class AnimSet
{
    internal const string BirthClip = "Birth", DeathClip = "Death";
    private const string ExplodeClip1 = "DeathExplode01", ExplodeClip2 = "DeathExplode02";

    public byte CurBodyLv = 1;

    private string _idle, _move, _injury, _death, _frozen, _birth;

    public AnimSet() => ResetNames();

    public string GetIdleAnim() => _idle;
    public string GetMoveAnim() => _move;
    public string GetInjuryAnim() => _injury;
    public string GetFrzAnim() => _frozen;
    public string GetBornAnim() => _birth;

    /// <summary>A blow has two clips, and chance picks one.</summary>
    public string? GetDeathAnim(DeathType deathType) => deathType switch
    {
        DeathType.Default => _death,
        DeathType.Blow => Chance.Range(0, 100) < 50 ? ExplodeClip1 : ExplodeClip2,
        DeathType.Suicide => "Suicide",
        DeathType.Burn => "Burn",
        _ => null,
    };

    /// <summary>Takes back what scripts have changed.</summary>
    [MemberNotNull(nameof(_idle), nameof(_move), nameof(_injury), nameof(_death), nameof(_frozen), nameof(_birth))]
    internal void ResetNames()
    {
        _idle = "Idle";
        _move = "Run";
        _injury = "Injury";
        _death = DeathClip;
        _frozen = "Frozen";
        _birth = BirthClip;
    }

    /// <summary>The other clip of a blow; null for any clip that has no such partner.</summary>
    internal static string? StandInFor(string? clip) => clip switch
    {
        ExplodeClip1 => ExplodeClip2,
        ExplodeClip2 => ExplodeClip1,
        _ => null,
    };

    public void SetIdleAnim(string animName) => _idle = animName;
    public void SetMoveAnim(string animName) => _move = animName;
    public void SetInjuryAnim(string animName) => _injury = animName;
    public void SetDeathAnim(string animName) => _death = animName;
    public void SetFrzAnim(string animName) => _frozen = animName;
    public void SetBornAnim(string animName) => _birth = animName;
}
