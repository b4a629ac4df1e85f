namespace Meridel;

// Moves that others force on the unit. They are noted here and carried out by the planner.
// The events are ranked: a pull replaces a knockback, that an injury, and nothing a death.
public abstract partial class Agent
{
    /// <summary>Adds a leg straight ahead to its charge.</summary>
    public void AddChargeData(string anim, float time, float distance) => AddChargeData(anim, time, Position + Forward * distance);

    public void AddChargeData(string anim, float time, Vector3 target)
    {
        if (!MoveableObject || !IsAlive)
            return;

        _blackBoard.ActionDataCharge.AddNode(new ActionDataCharge.Node { AnimName = anim, Time = time, Target = target });
        _worldState.SetWsProperty(PropKey.Charge, true);
    }

    public void SetInjuryData()
    {
        if (_blackBoard.ReactOnHit && !IsHaveStatus(StatusType.GoodStatusBaTi) && CanReact(GoapEventType.InInjury))
            _worldState.SetWsProperty(PropKey.EventType, GoapEventType.Injury);
    }

    /// <summary>Throws it away from the pivot. One below its feet lifts it.</summary>
    public void SetKnockbackData(string anim, float time, float distance, Vector3 pivot)
    {
        if (!CanReact(GoapEventType.InKnockback))
            return;

        _blackBoard.ActionDataKnockback.Set(anim, time, Mathfx.NodicalPos(Position, pivot, -distance));
        _worldState.SetWsProperty(PropKey.EventType, GoapEventType.Knockback);
    }

    /// <summary>Drags it towards the pivot, and never beyond.</summary>
    public void SetPullData(string anim, float time, float distance, Vector3 pivot)
    {
        if (!CanReact(GoapEventType.InPull))
            return;

        var target = distance >= Vector3.Distance(Position, pivot) ? pivot : Mathfx.NodicalPos(Position, pivot, distance);
        _blackBoard.ActionDataPull.Set(anim, time, target);
        _worldState.SetWsProperty(PropKey.EventType, GoapEventType.Pull);
    }

    public void PlayAnim(string anim)
    {
        if (!_isBorned)
            return;

        _worldState.SetWsProperty(PropKey.PlayAnim, true);
        _blackBoard.DesiredAnim = anim;
    }

    /// <summary>Else a unit that is frozen in the step of a blow would fly off after the thaw.</summary>
    private void DropReaction()
    {
        if (_worldState.Event is GoapEventType.Injury or GoapEventType.Knockback or GoapEventType.Pull)
            _worldState.SetWsProperty(PropKey.EventType, GoapEventType.None);
    }

    private bool CanReact(GoapEventType strongestToReplace) =>
        _worldState.Event <= strongestToReplace && MoveableObject && IsAlive && !Invulnerable && !_worldState.Is(PropKey.InFrz);
}
