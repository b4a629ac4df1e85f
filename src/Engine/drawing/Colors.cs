/*
 * Hands a colour to vector code as R, G, B, A.
 */
namespace Engine;

internal static class Colors
{
    public static Vector4 ToVector(this Color color) => new(color.R, color.G, color.B, color.A);
}
