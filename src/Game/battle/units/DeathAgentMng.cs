namespace Meridel;

/// <summary>Dead units whose bodies still lie in the scene.</summary>
public static partial class DeathAgentMng
{
    internal static void Update() { }

    public static void Shutdown() { }
}
