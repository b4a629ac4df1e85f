/*
 * Tests how Lua scripts reach C# classes and how values, calls, listeners and errors cross between
 * the two. Pet and Puppy offer members of many shapes: overloads, out and ref parameters,
 * delegates, events, collections and structs. A test hands a script to TestScripts.Run and
 * compares what the script left in its global result. Numbers come back as double and nil as null.
 * Errors that are logged rather than thrown are claimed through the World of the scripts.
 */
using System.Collections;
using Meridel;

namespace Game.Tests;

/// <summary>What scripts use in these tests.</summary>
public class Pet(string name)
{
    /// <summary>
    /// Wild has a value of its own, so Legs + Wild gives 4 + 7 = 11 and a mix-up of value and
    /// position would show.
    /// </summary>
    public enum Mood { Calm, Wild = 7 }

    public const int Legs = 4;

    /// <summary>
    /// Being static, it outlives a test and would keep the pet and its listeners alive, so
    /// BridgeTests.Dispose sets it to null.
    /// </summary>
    public static Pet? Favourite;

    public readonly string Name = name;
    /// <summary>
    /// A struct in a field: reading it hands out a copy, and a change counts only once the whole
    /// value is assigned back.
    /// </summary>
    public Vector3 Place;
    public Mood Feeling { get; set; }
    public double Weight = 1;
    public List<int> Scores { get; } = [3, 5];
    public Dictionary<string, Pet> Friends { get; } = [];
    /// <summary>
    /// Starts with a listener that does nothing, so Feed can call it without a null check. Stroked
    /// covers the case that starts with null.
    /// </summary>
    public Action<int> Fed = _ => { };
    public event Action<int>? Called;
    public int Meals;
    /// <summary>
    /// It can only be written, and a write adds to Meals instead of replacing it.
    /// </summary>
    public int Extra { set => Meals += value; }

    public static string Kind(int x) => "int";
    public static string Kind(float x) => "float";
    public static string Kind(string x) => "text";
    public static string Kind(Pet x) => "pet";
    public static string Kind(Puppy x) => "puppy";
    public static string Kind(int x, int y) => "two";

    /// <summary>
    /// The two overloads differ only in the type of the out parameter, so Find(1) cannot be decided
    /// and must be reported.
    /// </summary>
    public static bool Find(int id, out int found) { found = id; return true; }
    public static bool Find(int id, out string found) { found = "x"; return true; }

    /// <summary>
    /// Nothing is renamed: it returns whether the new name has any letters, raises count by one and
    /// hands back the present name.
    /// </summary>
    public bool TryRename(string name, ref int count, out string old)
    {
        count++;
        old = Name;
        return name.Length > 0;
    }

    /// <summary>
    /// string.Join writes null as an empty text, so 1, nil, 'x', nil gives 1--x-. The last nil has
    /// to arrive as a part, too, or the final dash would be missing.
    /// </summary>
    public static string Join(string separator, params object?[] parts) => string.Join(separator, parts);
    public static int Sum(int first, int second = 10) => first + second;
    public static int Total(int[] numbers) { var t = 0; foreach (var n in numbers) t += n; return t; }
    public void Feed(int amount) { Meals += amount; Fed(amount); }
    public void Call(int times) => Called?.Invoke(times);
    public void Fail() => throw new InvalidOperationException("no food");
    /// <summary>
    /// The cast unboxes a double, the type in which a script's numbers arrive; a boxed int would
    /// throw here.
    /// </summary>
    public static int Count(IEnumerator steps) { var n = 0; while (steps.MoveNext()) n += (int)(double)steps.Current!; return n; }
    public static string Moods(List<Mood> moods) => string.Join(' ', moods);
    public Action<int>? Stroked;
    public void Stroke(int times) => Stroked?.Invoke(times);
    /// <summary>
    /// The size of the number decides: 5 fits int, 5e9 only fits long, and 1e30 is beyond long and
    /// goes to float.
    /// </summary>
    public static string Size(int x) => "int";
    public static string Size(long x) => "long";
    public static string Size(float x) => "float";
    /// <summary>
    /// 300 is too large for a byte, but 3 fits both, and the expected answer is still ushort.
    /// </summary>
    public static string Width(byte x) => "byte";
    public static string Width(ushort x) => "ushort";
    /// <summary>
    /// Look(1) fits both overloads, as out parameters are not passed in; the one without them has
    /// to win.
    /// </summary>
    public static string Look(int id) => "plain";
    public static string Look(int id, out int found) { found = id; return "out"; }
    /// <summary>
    /// The list is emptied and refilled, so a script's table of three must shrink to two once the
    /// call returns.
    /// </summary>
    public static void Litter(List<Pet> into) { into.Clear(); into.Add(new Pet("one")); into.Add(new Pet("two")); }
    public HashSet<int> Tricks { get; } = [1, 2, 3];
    /// <summary>
    /// A read-only view of Scores, so its Count is 2; with the 3 Tricks that makes the 5 expected
    /// of the script.
    /// </summary>
    public IReadOnlyList<int> Best => Scores.AsReadOnly();
    public IEnumerable<int> Walks() { yield return 4; yield return 5; }
    public byte Small(byte value) => value;
}

public class Puppy() : Pet("puppy");

public class BridgeTests : IDisposable
{
    private readonly TestScripts _scripts = new();

    public void Dispose()
    {
        Pet.Favourite = null;
        _scripts.Dispose();
    }

    /// <summary>
    /// Indexes start at 0 as in C#: Scores[1] is 5, and with a Count of 2 the sum is 7. Reading
    /// past the end, as with Scores[2], gives nil and no error.
    /// </summary>
    [Theory]
    [InlineData("Pet.Legs + Pet.Mood.Wild", 11.0)]
    [InlineData("Pet('rex').Name", "rex")]
    [InlineData("Puppy().Name .. Puppy.Legs", "puppy4")]                  // members of the base class
    [InlineData("Meridel.FunctionToLua.GetHighBitData(-1)", 65535.0)]      // by the full name, too
    [InlineData("LuaTool.HasMember(Pet, 'Legs') and LuaTool.HasMember(Pet('a'), 'Feed')", true)]
    [InlineData("LuaTool.HasMember(Pet('a'), 'Nothing')", false)]
    [InlineData("Node('a'):IsNull()", false)]
    [InlineData("Pet('a').Scores[1] + Pet('a').Scores.Count", 7.0)]        // lists count from 0
    [InlineData("#Pet('a').Scores", 2.0)]
    [InlineData("#Pet('a').Tricks + Pet('a').Best.Count", 5.0)]
    [InlineData("Pet.Size(5) .. Pet.Size(5e9) .. Pet.Size(1e30)", "intlongfloat")]
    [InlineData("Pet.Width(300) .. Pet.Width(3) .. Pet.Look(1)", "ushortushortplain")]
    [InlineData("Pet('a').Scores[2]", null)]
    [InlineData("tostring(Vector3(1, 2, 3) + Vector3(1, 1, 1) * 2)", "<3, 4, 5>")]
    [InlineData("Vector3(1, 2, 3) == Vector3(1, 2, 3)", true)]
    [InlineData("ClientVersion('1.2.3') == ClientVersion('1.2.3-beta')", true)]
    [InlineData("Pet.Sum(1) .. ' ' .. Pet.Sum(1, 2)", "11 3")]
    [InlineData("Pet.Join('-', 1, nil, 'x', nil)", "1--x-")]
    [InlineData("Pet.Total({ 1, 2, 3 })", 6.0)]
    [InlineData("ByteBuffer.CreateByteBuffer({ 1, 2, 3 }).Length", 3.0)]   // a table is an array rather than a list
    [InlineData("LuaParamsBind.GetTableEnv(LuaBehaviour, nil, '')", null)] // a generic method takes the class first
    [InlineData("Pet('a'):Small(2.9)", 2.0)]
    [InlineData("Pet.Moods({ 7, 0 })", "Wild Calm")]
    public void Scripts_use_classes_as_if_written_for_them(string expression, object? expected) =>
        Assert.Equal(expected, _scripts.Run($"result = {expression}"));

    /// <summary>
    /// A whole number prefers int to float, a text is not turned into a number, and a Puppy goes to
    /// the overload of its own class although it is also a Pet.
    /// </summary>
    [Theory]
    [InlineData("1", "int")]
    [InlineData("1.5", "float")]
    [InlineData("'1'", "text")]
    [InlineData("Pet('a')", "pet")]
    [InlineData("Puppy()", "puppy")]
    [InlineData("1, 1", "two")]
    public void The_best_fitting_overload_answers(string arguments, string expected) =>
        Assert.Equal(expected, _scripts.Run($"result = Pet.Kind({arguments})"));

    /// <summary>
    /// Rows that only read a member begin with return, because a bare expression is no statement in
    /// Lua. The message is compared in part, so further text around it does no harm.
    /// </summary>
    [Theory]
    [InlineData("Pet.Find(1)",
        "more than one 'Find' fits these arguments:\n" +
        "\tBoolean Find(Int32, Int32 ByRef)\n" +
        "\tBoolean Find(Int32, System.String ByRef)")]
    [InlineData("Pet.Kind({})", "no 'Kind' fits")]
    [InlineData("Pet('a'):Small(256)", "'Small' takes Byte, not number")]
    [InlineData("Pet('a'):Small()", "'Small' takes Byte, not nil")]
    [InlineData("Pet('a').Small(1)", "call it with a colon")]
    [InlineData("Pet('a'):Fail()", "no food")]
    [InlineData("return Pet('a').Nothing", "Pet has no 'Nothing' that can be read")]
    [InlineData("return Pet.Nothing", "Pet has no 'Nothing' that can be read")]
    [InlineData("return Pet('a').Extra", "Pet has no 'Extra' that can be read")]
    [InlineData("return Pet('a').GetType", "has no 'GetType'")]
    [InlineData("return Pet('a').Fed.Method", "has no 'Method'")]
    [InlineData("NewObjectPool[Pet](7)", "violates the constraint")]
    public void A_wrong_call_is_an_error_that_scripts_can_catch(string call, string expected) =>
        Assert.Contains(expected, (string)_scripts.Run($"local ok, message = pcall(function() {call} end) result = tostring(message)")!);

    [Fact]
    public void Out_and_ref_parameters_come_back_after_the_result()
    {
        // TryRename raises 5 to 6. The out parameter old needs no argument in the call, yet comes
        // back as the third value.
        Assert.Equal("true 6 rex", _scripts.Run("""
            local ok, count, old = Pet('rex'):TryRename('max', 5)
            result = tostring(ok) .. ' ' .. count .. ' ' .. old
            """));
    }

    [Fact]
    public void A_script_gets_a_cell_in_its_columns_own_type()
    {
        // A missing row still gives 0, the default of the column's type byte, while a column that
        // does not exist has no type and gives nil.
        DataTableManager.Instance.LoadTable("pets", TestTables.Text("!Id\tLegs\tName", "int\tbyte\tstring", "notes", "1\t4\tRex"));

        Assert.Equal("true 4 true Rex false 0 false nil", _scripts.Run("""
            local cells = {}
            for _, place in ipairs { { '1', 'Legs' }, { '1', 'Name' }, { '2', 'Legs' }, { '1', 'Wings' } } do
                local found, cell = DataTableManager.Instance:GetData('pets', table.unpack(place))
                table.insert(cells, tostring(found) .. ' ' .. tostring(cell))
            end
            result = table.concat(cells, ' ')
            """));
    }

    [Fact]
    public void An_object_stays_the_same_value()
    {
        // Each mention of Pet.Favourite reads the field anew. Lua looks up table keys by identity,
        // so names finds its entry only if every read yields the same value.
        Assert.Equal("known true", _scripts.Run("""
            Pet.Favourite = Pet('rex')
            local names = { [Pet.Favourite] = 'known' }
            result = names[Pet.Favourite] .. ' ' .. tostring(Pet.Favourite == Pet.Favourite)
            """));
    }

    [Fact]
    public void A_struct_is_a_copy()
    {
        Assert.Equal("0 5", _scripts.Run("""
            local pet = Pet('rex')
            local place = pet.Place
            place.X = 5
            local before = pet.Place.X
            pet.Place = place
            result = before .. ' ' .. pet.Place.X
            """));
    }

    [Fact]
    public void Lists_and_maps_are_live()
    {
        // Scores go from 3, 5 to 9, 5 and then 9, 5, 8. Assigning nil to a key of Friends removes
        // the entry, as it does in a Lua table, so only rex is left.
        Assert.Equal("0=9 1=5 2=8 rex=Rex", _scripts.Run("""
            local pet = Pet('Rex')
            pet.Scores[0] = 9
            pet.Scores:Add(8)
            pet.Friends.rex = pet
            pet.Friends.max = pet
            pet.Friends.max = nil
            local parts = {}
            for index, score in pairs(pet.Scores) do table.insert(parts, index .. '=' .. score) end
            for name, friend in pairs(pet.Friends) do table.insert(parts, name .. '=' .. friend.Name) end
            result = table.concat(parts, ' ')
            """));
    }

    [Fact]
    public void A_listener_that_is_put_on_can_be_taken_off()
    {
        // Taking a listener off works only if the same Lua function becomes an equal delegate each
        // time. Feed(2) and Call(5) come after the removal and must go unheard.
        Assert.Equal("1 3 4", _scripts.Run("""
            local heard = {}
            local function hear(amount) table.insert(heard, amount) end
            local pet = Pet('rex')
            pet.Fed = pet.Fed + hear
            pet:Feed(1)
            pet.Fed = pet.Fed - hear
            pet:Feed(2)
            pet.Fed = hear
            pet.Fed(3)
            pet:add_Called(hear)
            pet:Call(4)
            pet:remove_Called(hear)
            pet:Call(5)
            result = table.concat(heard, ' ')
            """));
    }

    [Fact]
    public void A_failing_listener_is_logged_and_stops_nobody()
    {
        // Feed adds 2 to Meals before it calls the listeners and Extra adds 1, so the 3 shows that
        // the script went on after the error.
        Assert.Equal(3.0, _scripts.Run("""
            local pet = Pet('rex')
            pet.Fed = pet.Fed + function() error('burp') end
            pet:Feed(2)
            pet.Extra = 1
            result = pet.Meals
            """));
        _scripts.World.ExpectError("test:2: burp");
    }

    [Fact]
    public void A_coroutine_serves_as_a_routine()
    {
        // Each yield becomes one step of the enumerator, so Count adds up 1 + 2 + 3 = 6. The
        // listener, called inside the coroutine, has to reach the same sum.
        Assert.Equal(6.0, _scripts.Run("""
            local pet, sum = Pet('rex'), 0
            pet.Fed = function(amount) sum = sum + amount end
            result = Pet.Count(function()
                for i = 1, 3 do
                    pet:Feed(i) -- calls back from inside the coroutine
                    coroutine.yield(i)
                end
            end)
            assert(sum == 6)
            """));
    }

    /// <summary>
    /// An unknown global is nil. The tables os, string and debug must exist all the same, since
    /// indexing nil would be an error. In a chain with or, a single known name would make the
    /// result other than null.
    /// </summary>
    [Theory]
    [InlineData("io")]
    [InlineData("os.execute")]
    [InlineData("os.exit")]
    [InlineData("package")]
    [InlineData("require")]
    [InlineData("dofile")]
    [InlineData("loadfile")]
    [InlineData("string.dump")]
    [InlineData("debug.getregistry")]
    [InlineData("System")]
    [InlineData("File")]
    [InlineData("AtomicFile or WebRequest or Movie or World or WorldOptions")]
    [InlineData("Bundle or BundleReader or BundleWriter")]
    [InlineData("ScriptValue")] // not public
    public void Nothing_leads_out_of_the_game(string expression) => Assert.Null(_scripts.Run($"result = {expression}"));

    [Fact]
    public void Scripts_can_use_the_shared_text_builder() => Assert.Equal("wave 3", _scripts.Run("""
        StringCache.Cache:Append('left over')
        StringCache.Cache.Length = 0
        result = StringCache.Cache:Append('wave '):Append(3):ToString()
        """));

    /// <summary>
    /// Tables handed to a method get its changes back: CopyBuffer with 2 fills two of three places
    /// and leaves 7 8 0. In the row with ReadBytes the int is stored lowest byte first, so bytes[2]
    /// is 3; the first byte is then set to 7 and read back through the second buffer, which gives
    /// 3337.
    /// </summary>
    [Theory]
    [InlineData("local found = { Pet('x'), Pet('y'), Pet('z') } Pet.Litter(found) result = #found .. found[2].Name", "2two")]
    [InlineData("""
        local pool = NewObjectPool[HandleParam](7) -- of a generic class the script names the type
        pool:Startup()
        result = tostring(pool:GetObject())
        """, "Meridel.HandleParam")]
    [InlineData("""
        local buffer, bytes = ByteBuffer.CreateByteBuffer(8), { 0, 0, 0 }
        buffer:WriteBytes({ 7, 8, 9 })
        buffer:CopyBuffer(bytes, 2)
        result = table.concat(bytes, ' ')
        """, "7 8 0")]
    [InlineData("result = '' for _, metres in pairs(Pet('a'):Walks()) do result = result .. metres end", "45")]
    [InlineData("""
        local pet = Pet('a')
        local function note(times) result = (result or '') .. times end
        pet.Stroked = pet.Stroked - note
        pet.Stroked = pet.Stroked + note
        pet:Stroke(1)
        pet.Stroked = pet.Stroked - note
        pet:Stroke(2)
        pet.Stroked = pet.Stroked + note
        pet:Stroke(3)
        """, "13")]
    [InlineData("""
        local from, to = ByteBuffer.CreateByteBuffer(8), ByteBuffer.CreateByteBuffer(8)
        from:WriteInt(0x030201)
        from.Postion = 0
        local bytes = from:ReadBytes(3)
        bytes[0] = 7
        to:WriteBytes(bytes)
        to.Postion = 0
        result = #bytes .. bytes[2] .. to.Length .. to:ReadByte()
        """, "3337")]
    [InlineData("""
        result = ''
        local inner = coroutine.create(function() result = result .. 'inner ' end)
        Node('Host'):Add('Body'):Run(function() coroutine.yield(inner) result = result .. 'outer' end)
        """, "inner outer")]
    public void Lists_listeners_bytes_and_routines_work_as_a_script_expects(string script, string expected) =>
        Assert.Equal(expected, _scripts.Run(script));

    [Fact]
    public void An_error_in_tail_position_names_its_script()
    {
        // A tail call gives up the frame of its caller, so Lua itself no longer knows the line;
        // the log must name it nonetheless.
        _scripts.Run("function feed() return Pet('a'):Fail() end");

        LuaScript.Create("test")!.Action("feed");

        _scripts.World.ExpectError("test:1: no food");
    }

    [Fact]
    public void What_was_passed_to_and_fro_can_be_forgotten()
    {
        // Every pet holds a listener that holds the pet, and it is its own friend. Such a ring
        // runs through both Lua and C#, so neither side can free it by looking at its own
        // references alone.
        _scripts.Run("""
            function pass()
                for i = 1, 1000 do
                    local pet = Pet('rex')
                    pet.Fed = pet.Fed + function(amount) return pet end
                    pet:Feed(1)
                    pet.Friends.self = pet
                end
            end
            """);
        var pass = LuaScript.Create("test")!;
        void Pass(int count)
        {
            for (var i = 1; i <= count; i++)
            {
                pass.Action("pass");
                if (i % 10 == 0)
                    GC.Collect(); // the tables of known objects grow until there is one
            }
        }

        // The first 20,000 pets let caches and tables grow to their usual size, so that this
        // growth is not measured as a leak.
        Pass(20);
        var before = GC.GetTotalMemory(forceFullCollection: true);
        // If each of these 100,000 pets left even one object of 24 bytes, 2,400,000 bytes would
        // remain. The limit is half of that, and there is no lower one because memory may also
        // shrink.
        Pass(100);

        // The smallest object takes 24 bytes.
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true) - before, long.MinValue, 24 * 100_000 / 2);
    }
}
