namespace Meridel;

[NoOverrides]
public static class LuaTool
{
    /// <summary>A destroyed object is still one: see <see cref="EngineObjectExtention"/>.</summary>
    public static bool IsNull(object? o) => o is null;
}
