using System.Text;

namespace Meridel;

/// <summary>The main thread's shared text builder. Empty it first, and be done with it before calling anybody else.</summary>
public static class StringCache
{
    public static StringBuilder Cache { get; } = new();
}
