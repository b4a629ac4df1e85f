/*
 * Checks how DataTableManager parses tab-separated tables, hands out cells and rows, and reports
 * faults. A table has a line of column names, one of types and one of notes, and then its rows; a
 * "!" before a name marks the column with the int keys. The tests load text built by TestTables
 * and read it back through the manager, TableTool or CTableDataMng. The manager is a shared
 * instance, so a test loads the tables that it reads, and it claims expected error lines on its
 * TestWorld.
 */
namespace Game.Tests;

public sealed class DataTableTests : IDisposable
{
    /// <summary>
    /// One type for each of the eleven columns, in their order. Float and String are accepted with
    /// a capital, while INT is refused as a type.
    /// </summary>
    private const string Types = "int\tbool\tuint\tshort\tushort\tbyte\tsbyte\tlong\tulong\tFloat\tString";

    private readonly TestWorld _world = new();
    private readonly DataTableManager _tables = DataTableManager.Instance;

    public void Dispose() => _world.Dispose();

    [Fact]
    public void Scripts_read_single_cells_of_exactly_their_type()
    {
        // The cells sit at the edges of what is accepted: a bool of 2 is true, "+8" becomes the
        // key 8, blanks around a number do not spoil its row, and blanks around a text are cut
        // off.
        _tables.LoadTable("plain", TestTables.Text(
            "!Id\tBool\tUInt\tShort\tUShort\tByte\tSByte\tLong\tULong\tFloat\tString", Types, "for the authors",
            "7\t2\t4000000000\t-300\t60000\t255\t-128\t-9000000000\t18000000000000000000\t-1.25e2\t  two words ",
            "+8\t0\t 1 \t1\t1\t1\t1\t1\t1\t0.1\t"));

        Assert.True(_tables.GetDataBool("plain", "7", "Bool"));
        Assert.Equal(4000000000, _tables.GetDataUInt("plain", "7", "UInt"));
        Assert.Equal(-300, _tables.GetDataShort("plain", "7", "Short"));
        Assert.Equal(60000, _tables.GetDataUShort("plain", "7", "UShort"));
        Assert.Equal(255, _tables.GetDataByte("plain", "7", "Byte"));
        Assert.Equal(-128, _tables.GetDataSByte("plain", "7", "SByte"));
        Assert.Equal(-9000000000, _tables.GetDataLong("plain", "7", "Long"));
        Assert.Equal(18000000000000000000, _tables.GetDataULong("plain", "7", "ULong"));
        Assert.Equal(-125, _tables.GetDataFloat("plain", "7", "Float"));
        Assert.Equal("two words", _tables.GetDataString("plain", "7", "String"));
        Assert.Equal(0.1f, _tables.GetDataFloat("plain", "8", "Float"));
        Assert.Equal("", _tables.GetDataString("plain", "8", "String"));

        // A long cell is not converted to int even though other getters could read it. A miss of
        // any kind gives -1 for int and long, 0 for uint and an empty string for text.
        Assert.Equal(-1, _tables.GetDataInt("plain", "7", "Long"));
        Assert.False(_tables.GetData("plain", "7", "Long", out int number));
        Assert.Equal(-1, number);
        Assert.Equal(0u, _tables.GetDataUInt("plain", "9", "UInt"));
        Assert.Equal("", _tables.GetDataString("plain", "7", "Nothing"));
        Assert.Equal(-1, _tables.GetDataLong("no table", "7", "Long"));
        Assert.Null(_tables.GetRowData(null, 7));
    }

    [Fact]
    public void A_later_row_takes_the_place_of_one_with_the_same_key()
    {
        // The key may stand in any column. The blank line does not count, or "notes" would be read
        // as a row and logged.
        _tables.LoadTable("plain", TestTables.Text("Name\t!Id", "string\tint", "", "notes", "a\t7", "b\t3", "c\t7"));

        var rows = _tables.GetData("plain")!;

        // The second row with key 7 replaces the first but keeps its place, so 7 still comes
        // before 3.
        Assert.Equal([7, 3], rows.Keys);
        Assert.Equal("c", rows[7].GetColData(0));
    }

    [Fact]
    public void A_bad_row_costs_itself_alone()
    {
        // "two" is no key, 3 has an empty cell, and the number of 6 is beyond a long. Row 4 is
        // filled up with 0 by the helper, and the number of 5 is too large for an int but fits the
        // long column.
        TestTables.Load(ENUM_TABLE_TYPE.ENUM_TABLE_EXP, "1\t100", "two\t200", "3\t", "4", "5\t9000000000", "6\t99999999999999999999");

        _world.ExpectError("::::Parse row failed, 数据表:experience, 行:two\t200");
        _world.ExpectError("Parse row failed, 表:experience, 索引:3, columnNum:1, columnType:Long, columnData:\n");
        _world.ExpectError("Parse row failed, 表:experience, 索引:6, columnNum:1, columnType:Long, columnData:99999999999999999999");
        Assert.Equal([1, 4, 5], _tables.GetData("experience")!.Keys);
        Assert.Equal(9000000000, TableTool.GetExpData(5)!.Exp);
    }

    /// <summary>
    /// Each case fails in its header: the first is a single line in all, the second has two names
    /// for one type, and the third marks no key column.
    /// </summary>
    [Theory]
    [InlineData("Table Format Error: broken", "!Id\nint\nnotes\n1")] // LF alone ends no line
    [InlineData("Load table failed, broken, column name count(2) and type count(1) not equal.", "!Id\tName", "int", "notes")]
    [InlineData("数据表没有索引列 broken。(第一行带感叹号 ! 的视为索引列)", "Id", "int", "notes")]
    public void A_table_that_cannot_be_read_leaves_the_earlier_one_in_place(string error, params string[] lines)
    {
        // Row 5 is there to be lost: it survives only if a failing load leaves the stored table
        // alone.
        _tables.LoadTable("broken", TestTables.Text("!Id", "int", "notes", "5"));

        _tables.LoadTable("broken", TestTables.Text(lines));

        _world.ExpectError(error);
        Assert.NotNull(_tables.GetTable("broken")!.GetRow(5));
    }

    [Fact]
    public void A_column_of_an_unknown_type_is_left_out_and_shifts_no_other()
    {
        // The byte order mark must not hide the "!" of the first name. Of two marked columns the
        // first holds the keys, and the second keeps the "!" as part of its name.
        _tables.LoadTable("plain", TestTables.Text("\uFEFF!Id\tA\t!B", "int\tINT\tint", "notes", "1\t2\t3"));

        _world.ExpectError("Invalid column type, tableName:plain, columnName:A, columnType:INT.");
        Assert.Equal(3, _tables.GetDataInt("plain", "1", "!B"));
        // Leaving out A moves !B from index 2 to index 1, but its value must still come from the
        // third cell, which is 3.
        Assert.Equal(1, _tables.GetTable("plain")!.GetDefine().GetColumnIndex("!B"));
    }

    [Fact]
    public void A_record_takes_the_first_columns_and_the_row_keeps_all()
    {
        // Each cell holds its own position from 1 to 36, so a value read back tells which column
        // it came from.
        var award = string.Join('\t', Enumerable.Range(1, 36)); // 35 columns of the record, then the key
        var names = CTableDataMng.ShapeOf("duelaward")!.Columns.Select(column => column.Name);
        _tables.LoadTable("duelaward", TestTables.Text(
            string.Join('\t', names) + "\t!Id", string.Join('\t', Enumerable.Repeat("int", 36)), "notes", award));

        // The row is found by the numbers 1 and 2 and not by its key, which is 36.
        var chest = TableTool.GetCDuleData(1, 2)!;
        Assert.Equal((3, 4, 5, 6, 35), (chest.Type, chest.ExcelId, chest.Count, chest.Type1, chest.Count10));
        // Index 35 is the key column, which lies behind the last column of the record and can be
        // reached only through the row.
        Assert.Equal(36, _tables.GetTable("duelaward")!.GetRow(36)!.GetColData(35));
    }

    [Fact]
    public void A_table_with_fewer_columns_than_its_record_loads_nothing()
    {
        // The record needs two columns and the table defines one, so even a row that matches its
        // own header is refused.
        _tables.LoadTable("experience", TestTables.Text("!Level", "int", "notes", "1"));

        _world.ExpectError("Parse row failed, 列数不匹配, 表:experience, defineColumnNum:1, realColumnNum:2.");
        Assert.Null(TableTool.GetExpData(1));
    }

    [Fact]
    public void Enums_are_filled_from_numbers_and_read_as_numbers()
    {
        // Cells go to the record by position: 4.5 becomes FrontLineMax, 2 becomes Allied and 1
        // becomes Many. The row itself still holds the plain int 2.
        TestTables.Load(ENUM_TABLE_TYPE.ENUM_TABLE_USE_CARD, "101\t0\t4.5\t2\t1");

        var card = TableTool.GetUseCardData(101)!;
        Assert.Equal(
            (4.5f, SUseCardData.TargetType.Allied, SUseCardData.TargetDensityType.Many),
            (card.FrontLineMax, card.Target, card.TargetDensity));
        Assert.Equal(2, _tables.GetDataInt("usecard", "101", "Target"));
    }

    [Fact]
    public void The_built_in_texts_are_read_without_being_kept()
    {
        var columns = string.Join('\t', typeof(SLanguageInternalData).GetProperties().Select(column => column.Name));
        var types = "int" + string.Concat(Enumerable.Repeat("\tstring", 13));
        // Each text ends in the position of its language, so the first, third and last property
        // show that none has shifted.
        var row = "10008\t" + string.Join('\t', Enumerable.Range(0, 13).Select(language => $"quit {language}"));

        var file = TestTables.Text("!" + columns, types, "notes", row);
        var table = _tables.CreateTableByData("TextInternal", typeof(SLanguageInternalData), file)!;

        var text = (SLanguageInternalData)table.GetRowData(10008)!;
        Assert.Equal(("quit 0", "quit 2", "quit 12"), (text.ZhTxt, text.EnTxt, text.ViTxt));
        // CreateTableByData hands the table to its caller only, so the manager does not know it by
        // name.
        Assert.Null(_tables.GetTable("TextInternal"));
        Assert.Null(_tables.CreateTableByData("TextInternal", typeof(SLanguageInternalData), TestTables.Text("!Id")));
    }

    [Fact]
    public void Only_known_tables_have_records()
    {
        Assert.Equal("skill", CTableDataMng.TableName(ENUM_TABLE_TYPE.ENUM_TABLE_SKILL));
        Assert.Equal("usecard", CTableDataMng.TableName(ENUM_TABLE_TYPE.ENUM_TABLE_USE_CARD));
        Assert.Equal("chapter", CTableDataMng.TableName(ENUM_TABLE_TYPE.ENUM_TABLE_CAPTER_AWARD));
        // Numbers outside the known tables, above or below, give null and do not throw.
        Assert.Null(CTableDataMng.TableName((ENUM_TABLE_TYPE)32));
        Assert.Null(CTableDataMng.GetDataByRow((ENUM_TABLE_TYPE)(-1), 1));

        Assert.IsType<SNPCData>(CTableDataMng.BuildRow("npcdata").GetStructData());
        // BuildRow gives a row for an unknown name and even for null; only the record inside it is
        // missing.
        Assert.Null(CTableDataMng.BuildRow("TextInternal").GetStructData());
        Assert.Null(CTableDataMng.BuildRow(null).GetStructData());
    }
}
