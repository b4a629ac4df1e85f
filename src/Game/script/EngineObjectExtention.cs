namespace Meridel;

public static class EngineObjectExtention
{
    /// <summary>True also for an object that is destroyed.</summary>
    public static bool IsNull(this EngineObject? o) => !o.Exists();
}
