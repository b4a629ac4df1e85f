/*
 * Carries one sign-in prize as six whole numbers, each 0 until set.
 */
namespace Meridel;

/// <summary>The prize of a day's sign-in.</summary>
public sealed class CSignInAward
{
    public int SignId { get; private set; }
    public int Data { get; private set; }
    public int Rank { get; private set; }
    public int Type { get; private set; }
    public int Num { get; private set; }
    public int Id { get; private set; }
}
