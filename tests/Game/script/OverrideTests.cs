/*
 * Checks that scripts can replace compiled methods through ScriptOverrides, and that the build has
 * given the game's methods the slots this needs. A script calls Set with a key made of type and
 * method name, and from then on a call of that method from C# is answered by the script function.
 * Set with nil, a new run of the module or LuaScript.RemoveAll takes the replacement away. The
 * last tests use reflection instead of scripts: they compare the methods of the assembly with the
 * fields of OverrideSlots and check that source lines are kept.
 */
using System.Diagnostics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Tests;
using Lua;
using Meridel;
using Xunit.Abstractions;

namespace Game.Tests;

public class OverrideTests(ITestOutputHelper output) : IDisposable
{
    /// <summary>
    /// Members of a base class are left out, so a method is looked at only under the type that
    /// declares it. The same flags find the slot fields whatever their access.
    /// </summary>
    private const BindingFlags Declared =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    private readonly TestScripts _scripts = new();

    public void Dispose() => _scripts.Dispose();

    [Fact]
    public void A_hotfix_replaces_methods_until_it_is_cleared()
    {
        // Keys come in three forms here: a plain name, a property's getter with its get_ prefix,
        // and a name with parameter types where overloads exist. The replacement of Raycast
        // returns the result first and the value of the ref parameter second.
        _scripts.Add("hotfix.sample", """
            ScriptOverrides.Set('FunctionToLua.GetHighBitData', function(number) return number + 1 end)
            ScriptOverrides.Set('FunctionToLua.get_UINT_MAX', function() return 7 end)
            ScriptOverrides.Set('Mathfx.Raycast(Ray,ref RayHit)', function(ray)
                return true, RayHit(nil, ray.Direction, ray.Origin, 5)
            end)
            """);
        LuaScript.Acquire("hotfix.sample");

        // The script gives 2 + 1 = 3, while the compiled method gives 0 for the same number, as
        // the check after the removal shows.
        Assert.Equal(3, FunctionToLua.GetHighBitData(2));
        Assert.Equal(7u, FunctionToLua.UINT_MAX);
        Assert.True(Mathfx.Raycast(new Ray(Vector3.One, Vector3.UnitY), out var hit));
        Assert.Equal(new RayHit(null!, Vector3.UnitY, Vector3.One, 5), hit);
        Assert.False(Mathfx.Raycast(Vector3.One, Vector3.UnitY, out _)); // another overload

        _scripts.Run("ScriptOverrides.Set('FunctionToLua.GetHighBitData', nil)");
        Assert.Equal(0, FunctionToLua.GetHighBitData(2));
        // Taking one replacement away leaves the others of the same module in place.
        Assert.Equal(7u, FunctionToLua.UINT_MAX);

        LuaScript.RemoveAll();
        Assert.Equal(uint.MaxValue, FunctionToLua.UINT_MAX);
        Assert.False(Mathfx.Raycast(default, out hit));
    }

    [Fact]
    public void A_coroutine_answers_for_a_method_that_returns_a_routine()
    {
        _scripts.Run("""
            G.steps = {}
            ScriptOverrides.Set('ResourceBundleManager.PrepareAssetBundle', function(self)
                return coroutine.create(function()
                    for i = 1, 3 do
                        table.insert(G.steps, i)
                        coroutine.yield()
                    end
                end)
            end)
            """);

        // The script alone answers, so the object needs no start of its own.
        var bundles = (ResourceBundleManager)RuntimeHelpers.GetUninitializedObject(typeof(ResourceBundleManager));
        // Run takes the coroutine to its first yield and the frame to its second, so steps 1 and 2
        // are noted and 3 is not.
        new Node("host").Add<Host>().Run(bundles.PrepareAssetBundle());
        _scripts.World.Frame();

        Assert.Equal("1 2", _scripts.Run("result = table.concat(G.steps, ' ')"));
    }

    private sealed class Host : Component;

    [Fact]
    public void A_replacement_can_use_the_compiled_method()
    {
        _scripts.Run("""
            ScriptOverrides.Set('FunctionToLua.UInt10To32', function(number)
                return 'Nr. ' .. ScriptOverrides.Original('FunctionToLua.UInt10To32', number)
            end)
            """);

        Assert.Equal("Nr. #Y", FunctionToLua.UInt10To32(1));
        // Called again to show that Original steps past the replacement for its own call only and
        // does not switch it off.
        Assert.Equal("Nr. #Y", FunctionToLua.UInt10To32(1));
    }

    [Fact]
    public void The_types_of_a_generic_class_share_its_slots()
    {
        var swords = new NewObjectPool<Sword>(1);
        var shields = new NewObjectPool<Shield>(1);
        // The key names the generic class and not one of its closed types, so a single Set answers
        // for both pools.
        _scripts.Run("ScriptOverrides.Set('NewObjectPool`1.GetObject', function(self) return nil end)");

        Assert.Null(swords.GetObject());
        Assert.Null(shields.GetObject());
    }

    private class Sword : NewObject
    {
        public override void Init() { }
        public override void Clear() { }
    }

    private sealed class Shield : Sword;

    [Fact]
    public void A_class_can_have_an_answer_of_its_own_for_a_method_that_it_inherits()
    {
        _scripts.Run("""
            ScriptOverrides.Set('GoapGoalFrz.GetMaxRelevancy', function() return 1 end)
            ScriptOverrides.Set('TableGoal.GetMaxRelevancy', function() return 2 end)
            ScriptOverrides.Set('SkillGoal.GetMaxRelevancy', function() return 3 end)
            ScriptOverrides.Set('GoapGoalGoTo.GetMaxRelevancy', function() return 4 end)
            ScriptOverrides.Set('GoapGoalGoTo.GetMaxRelevancy', nil)
            ScriptOverrides.Set('GoapGoalBorn.ReplanRequired', function(goal)
                return not ScriptOverrides.Original('GoapGoalBorn.ReplanRequired', goal)
            end)
            """);

        var (frozen, going, born) = (Goal<GoapGoalFrz>(), Goal<GoapGoalGoTo>(), Goal<GoapGoalBorn>());
        Assert.Equal((1, 2, 3), (frozen.GetMaxRelevancy(), going.GetMaxRelevancy(), born.GetMaxRelevancy()));
        // Only GoapGoalBorn has its answer turned round. Its compiled method gives false, so the
        // script gives true, and the other goal keeps false.
        Assert.Equal((false, true), (going.ReplanRequired(), born.ReplanRequired()));
    }

    // Scripts alone answer, so the goal needs no unit.
    private static T Goal<T>() where T : GoapGoal => (T)RuntimeHelpers.GetUninitializedObject(typeof(T));

    [Fact]
    public void A_module_that_runs_again_drops_what_it_no_longer_replaces()
    {
        _scripts.Add("hotfix.a", """
            ScriptOverrides.Set('FunctionToLua.GetLowBitData', function() return 1 end)
            if not G.again then ScriptOverrides.Set('FunctionToLua.GetHighBitData', function() return 1 end) end
            G.again = true
            """);
        // The flag is shared and so outlives a single run: the first run sees false and sets both
        // replacements, the second sees true and sets only the low one.
        LuaManager.SharedEnv["again"] = false;
        LuaScript.Create("hotfix.a");
        Assert.Equal(1, FunctionToLua.GetHighBitData(0));

        LuaScript.Create("hotfix.a");
        Assert.Equal(0, FunctionToLua.GetHighBitData(0));
        Assert.Equal(1, FunctionToLua.GetLowBitData(0));
    }

    [Theory]
    [InlineData("error('no bits')", "test:1: no bits")]
    [InlineData("return FunctionToLua.GetHighBitData(1)", "test:1: scripts and game call each other without end")]
    [InlineData("ScriptOverrides.Original('NewObjectPool`1.GetObject')", "is generic")]
    public void An_error_in_a_replacement_reaches_the_caller(string body, string told)
    {
        _scripts.Run($"ScriptOverrides.Set('FunctionToLua.GetHighBitData', function() {body} end)");

        var error = Assert.Throws<LuaRuntimeException>(() => FunctionToLua.GetHighBitData(1));
        Assert.Contains(told, ScriptErrors.Describe(error));
    }

    [Fact]
    public void On_other_threads_the_compiled_method_answers()
    {
        _scripts.Run("ScriptOverrides.Set('FunctionToLua.GetHighBitData', function() return 9 end)");
        var answer = 0;
        // The compiled method gives the upper 16 bits: 0x30000 is 3 * 65,536, so 3. The script
        // would give 9.
        var thread = new Thread(() => answer = FunctionToLua.GetHighBitData(0x30000));
        thread.Start();
        // The answer may be read only after the thread has ended.
        thread.Join();

        Assert.Equal(3, answer);
        Assert.Equal(9, FunctionToLua.GetHighBitData(0x30000));
    }

    [Theory]
    [InlineData("FunctionToLua.Nothing", "there is no such method")]
    [InlineData("LuaTimer.Add", "say which: LuaTimer.Add(int,int,LuaFunction), LuaTimer.Add(int,LuaFunction)")]
    public void A_key_that_names_no_single_method_is_refused(string key, string reason)
    {
        // Set does not throw for a bad key. It answers false and logs the reason, and for an
        // overloaded name the reason lists the full keys to choose from.
        Assert.Equal(false, _scripts.Run($"result = ScriptOverrides.Set('{key}', function() end)"));
        _scripts.World.ExpectError($"'{key}' not replaced: {reason}");
    }

    [Fact]
    public void Woven_methods_keep_their_source_lines()
    {
        StackFrame? caller = null;
        // The handler runs inside Repo.Log, so the first frame of type Repo on the stack is the
        // line that writes to the log. File and line are known only if debug symbols are present.
        void Note(LogKind kind, string text, string stack) =>
            caller = new StackTrace(fNeedFileInfo: true).GetFrames().First(f => f.GetMethod()!.DeclaringType == typeof(Repo));

        EngineLog.Written += Note;
        Repo.Log("line");
        EngineLog.Written -= Note;

        Assert.EndsWith("Repo.Calls.cs", caller!.GetFileName());
        // Line numbers start at one and ElementAt at zero.
        Assert.Contains("EngineLog.Note", File.ReadLines(caller.GetFileName()!).ElementAt(caller.GetFileLineNumber() - 1));
    }

    [Fact]
    public void Every_method_has_a_slot_or_a_reason_to_have_none()
    {
        var wrong = new List<string>();
        foreach (var type in typeof(OverrideSlots).Assembly.GetTypes())
        {
            foreach (var method in type.GetMethods(Declared))
            {
                if (method.Name.StartsWith("<by script>"))
                {
                    // Compiled now, so that a fault in what the build has added shows here.
                    if (!type.ContainsGenericParameters)
                        RuntimeHelpers.PrepareMethod(method.MethodHandle);

                    continue;
                }

                var key = ScriptOverrides.KeyOf(method);
                var reason = ReasonForNone(type, method);
                if (reason is not null)
                    output.WriteLine($"{key}: {reason}");

                // A slot and a reason exclude each other, and one of them must be there. The two
                // tests are equal exactly then, so both a missing slot without a reason and a slot
                // in spite of a reason are noted.
                if ((typeof(OverrideSlots).GetField(key, Declared) is null) != (reason is not null))
                    wrong.Add($"{key}: {reason ?? "no slot, no reason"}");
            }
        }

        Assert.Empty(wrong);
    }

    private static string? ReasonForNone(Type type, MethodInfo method)
    {
        if (IsMade(type) || method.Name.StartsWith('<'))
            return "made by the compiler";

        // Goes outward through the enclosing types, so the attribute on an outer class covers the
        // types nested in it.
        for (var t = type; t is not null; t = t.DeclaringType)
        {
            if (t.IsDefined(typeof(NoOverridesAttribute)))
                return "the script host itself";
        }

        // The first reason that fits is given, and null means that the method must have a slot. A
        // new kind of method that cannot be replaced needs its case here, or the test above
        // reports it.
        return type.IsValueType ? "of a struct"
            : type.IsInterface || method.IsAbstract || type.IsSubclassOf(typeof(Delegate)) ? "without a body"
            : method.IsGenericMethodDefinition ? "with type parameters"
            : method.ReturnType.IsByRef ? "gives a place, not a value"
            : method.Name == "Finalize" ? "a finaliser"
            : method.GetParameters().Select(p => p.ParameterType).Append(method.ReturnType).Any(IsClosed) ? "with a pointer or span"
            : null;
    }

    /// <summary>
    /// A nested type counts as made by the compiler if a type around it is, even when its own name
    /// looks ordinary.
    /// </summary>
    private static bool IsMade(Type type) => type.Name.StartsWith('<') || type.DeclaringType is { } outer && IsMade(outer);

    /// <summary>
    /// A ref parameter is judged by what it refers to: ref int is allowed, but a ref to a span is
    /// not.
    /// </summary>
    private static bool IsClosed(Type type) =>
        type.IsPointer || type.IsByRefLike || type.IsByRef && IsClosed(type.GetElementType()!);
}
