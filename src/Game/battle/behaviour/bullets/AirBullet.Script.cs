/*
 * Drives the Lua module that a definition may name, from StartScript to ClearScript. Fixed steps
 * and collisions arrive through the two interfaces and are passed on only while the projectile is
 * fired. Each call goes through CallScript, which reports whether the same life still runs
 * afterwards, and a caller with more to do must stop on false.
 */
namespace Meridel;

// The module that follows one life of a projectile. Each function gets the projectile first; a missing one is skipped.
public partial class AirBullet : IFixedStep, ICollisions
{
    /// <summary>
    /// Joined with ScriptFile, so a file "Arrow" loads the module "Game.Bullet.Arrow".
    /// </summary>
    public const string SCRIPT_NAME_GameBullet = "Game.Bullet.";
    public const string SCRIPT_NAME_Start = "Start";
    public const string SCRIPT_NAME_OnInitAfter = "OnInitAfter";
    public const string SCRIPT_NAME_Update = "Update";
    public const string SCRIPT_NAME_FixedUpdate = "FixedUpdate";
    public const string SCRIPT_NAME_HitUnit = "HitUnit";
    public const string SCRIPT_NAME_AfterHitUnit = "AfterHitUnit";
    public const string SCRIPT_NAME_OnTriggerEnter = "OnTriggerEnter";
    public const string SCRIPT_NAME_OnTriggerStay = "OnTriggerStay";
    public const string SCRIPT_NAME_OnTriggerExit = "OnTriggerExit";
    public const string SCRIPT_NAME_OnCollisionEnter = "OnCollisionEnter";
    public const string SCRIPT_NAME_OnCollisionStay = "OnCollisionStay";
    public const string SCRIPT_NAME_OnCollisionExit = "OnCollisionExit";

    /// <summary>
    /// Null when the definition names no script; calls then do nothing and return true.
    /// </summary>
    private LuaScript? _script;
    /// <summary>
    /// Owned by this life and destroyed with it, so a definition that others share must not be put
    /// here.
    /// </summary>
    private BulletLib? TempBulletLib;

    // Of a projectile whose volume is solid. It hits nobody by itself: its script decides.
    public void OnCollisionEnter(Volume other) => TellScript(SCRIPT_NAME_OnCollisionEnter, other);
    public void OnCollisionStay(Volume other) => TellScript(SCRIPT_NAME_OnCollisionStay, other);
    public void OnCollisionExit(Volume other) => TellScript(SCRIPT_NAME_OnCollisionExit, other);

    void ICollisions.CollisionBegan(Volume other) => OnCollisionEnter(other);

    void ICollisions.CollisionStayed(Volume other) => OnCollisionStay(other);

    void ICollisions.CollisionEnded(Volume other) => OnCollisionExit(other);

    void IFixedStep.FixedStep()
    {
        if (_script is not null && _BulletEnable && IsBattleRunning)
            CallScript(SCRIPT_NAME_FixedUpdate);
    }

    /// <summary>False: the script has ended the projectile.</summary>
    private bool StartScript()
    {
        if (sBulletLib is { ScriptFile.Length: > 0 } lib)
            _script = LuaScript.Create(SCRIPT_NAME_GameBullet + lib.ScriptFile);

        return CallScript(SCRIPT_NAME_Start);
    }

    private void TellScript(string function, Volume other)
    {
        // The result is not needed, as nothing follows the call.
        if (_BulletEnable)
            CallScript(function, other);
    }

    /// <summary>False: the script has ended the projectile.</summary>
    private bool CallScript(string function)
    {
        // Clear raises _life. If it is 4 here and the script releases the projectile, it is 5
        // afterwards, or 6 if the pool has already handed it out again, and the result is false.
        // The bIsRelease flag could not tell, as reuse resets it.
        var life = _life;
        _script?.Action(function, this);
        return life == _life;
    }

    private bool CallScript<T>(string function, T argument)
    {
        var life = _life;
        _script?.Action(function, this, argument);
        return life == _life;
    }

    private void ClearScript()
    {
        LuaScript.Destroy(_script);
        _script = null;
        TempBulletLib?.Destroy();
        TempBulletLib = null;
    }
}
