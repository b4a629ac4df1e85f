/*
 * Loads the game's assemblies once more for each instance, into a load context of their own, and
 * offers the static methods of Side as delegates. Two games can so run in one process without
 * sharing static fields. Making a new LoadedGame gives fresh static state, which is how Arena
 * restarts a game.
 */
using System.Reflection;
using System.Runtime.Loader;
using Whole.Tests;

namespace Duel;

/// <summary>A game with static state of its own. Only types of the runtime cross the border.</summary>
internal sealed class LoadedGame
{
    private readonly Type _side;

    public LoadedGame()
    {
        var folder = AppContext.BaseDirectory;
        // typeof(Side) lends only its name. The type kept here comes from the new context and
        // shares no static fields with it.
        _side = new Context(folder).LoadFromAssemblyPath(Path.Combine(folder, "Duel.dll")).GetType(typeof(Side).FullName!)!;
        Start = Get<Action<string, string, int, bool, Action>>(nameof(Side.Start));
        End = Get<Action>(nameof(Side.End));
        Frame = Get<Action<float>>(nameof(Side.Frame));
        Run = Get<Func<string, string>>(nameof(Side.Run));
        Place = Get<Func<(bool IsFighting, bool IsConnected, int Step)>>(nameof(Side.Place));
        HasEnded = Get<Func<bool>>(nameof(Side.HasEnded));
        Play = Get<Action<Random>>(nameof(Side.Play));
        GoToCity = Get<Action>(nameof(Side.GoToCity));
        Cut = Get<Action>(nameof(Side.Cut));
        SetLag = Get<Action<float, float, int>>(nameof(Side.SetLag));
        MakeOdd = Get<Action>(nameof(Side.MakeOdd));
        Nudge = Get<Action>(nameof(Side.Nudge));
        Watch = Get<Action<bool>>(nameof(Side.Watch));
        // Both sides must mean the same types here. A type of Duel.dll in the signature would be
        // another type in each context, and the delegate could not be made.
        TakeSeen = Get<Func<SortedList<int, (int[] Units, string Trace)>>>(nameof(Side.TakeSeen));
        TakeErrors = Get<Func<string[]>>(nameof(Side.TakeErrors));
    }

    public Action<string, string, int, bool, Action> Start { get; }
    public Action End { get; }
    public Action<float> Frame { get; }
    public Func<string, string> Run { get; }
    public Func<(bool IsFighting, bool IsConnected, int Step)> Place { get; }
    public Func<bool> HasEnded { get; }
    public Action<Random> Play { get; }
    public Action GoToCity { get; }
    public Action Cut { get; }
    public Action<float, float, int> SetLag { get; }
    public Action MakeOdd { get; }
    public Action Nudge { get; }
    public Action<bool> Watch { get; }
    public Func<SortedList<int, (int[] Units, string Trace)>> TakeSeen { get; }
    public Func<string[]> TakeErrors { get; }

    /// <summary>
    /// A method that is missing, not public or of another signature fails here, in the constructor,
    /// and not at its first call.
    /// </summary>
    private T Get<T>(string name) where T : Delegate => _side.GetMethod(name)!.CreateDelegate<T>();

    private sealed class Context(string folder) : AssemblyLoadContext("game")
    {
        /// <summary>
        /// Null leaves the rest, such as the runtime, to the default context, where it is shared.
        /// An assembly that keeps state of the game must be named here, or both games would share
        /// that state.
        /// </summary>
        protected override Assembly? Load(AssemblyName name) => name.Name is "Engine" or "Game" or "Duel" or "Lua" or "LuaCSharp"
            ? LoadFromAssemblyPath(Path.Combine(folder, name.Name + ".dll"))
            : null;
    }
}
