/*
 * Compares DataTableManager with the Sep package at turning the same UTF-8 text into Unit records.
 * WriteTable makes the text once: a line of names, one of types, one of notes, then 100,000 rows.
 */
using System.Globalization;
using System.Text;
using nietras.SeparatedValues;

namespace Benchmarks;

/// <summary>A table of 100,000 rows and ten columns becomes records by key. Goal: at most 1.25 times the package Sep.</summary>
[MemoryDiagnoser]
public class TableBenchmark
{
    private byte[] _text = null!;

    [GlobalSetup]
    public void WriteTable()
    {
        // The fixed seed gives the same table in each run.
        var random = new Random(1);
        var text = new StringBuilder(
            "!Id\tName\tCost\tHp\tSkill\tSpeed\tRange\tOrder\tEffect\tKind\r\n" +
            "int\tstring\tint\tint\tint\tfloat\tfloat\tint\tstring\tbyte\r\n" +
            "notes\r\n");
        for (var i = 0; i < 100_000; i++)
        {
            var (cost, hp) = (random.Next(10), random.Next(30_000));
            var (speed, range, order) = (random.NextSingle() * 4, random.Next(20), random.Next(1000));
            // The invariant culture keeps the decimal point on every machine. A range of 7 is
            // written as 7.5.
            text.Append(CultureInfo.InvariantCulture,
                $"{i}\tunit_{i}\t{cost}\t{hp}\t-1\t{speed:0.00}\t{range}.5\t{order}\tHit_Spark\t{i % 4}\r\n");
        }

        _text = Encoding.UTF8.GetBytes(text.ToString());
    }

    [Benchmark(Baseline = true)]
    public object Sep()
    {
        var units = new Dictionary<int, Unit>();
        // The full name is needed because this method, also called Sep, hides the type. The column
        // check is off since the notes line has one column and the others ten. Pooling lets
        // repeated texts such as Hit_Spark share one string.
        using var rows = nietras.SeparatedValues.Sep.New('\t')
            .Reader(options => options with { HasHeader = false, DisableColCountCheck = true, CreateToString = SepToString.PoolPerCol() })
            .From(_text);
        foreach (var row in rows)
        {
            // Rows count from 0, so this passes over names, types and notes.
            if (row.RowIndex < 3)
                continue;

            var unit = new Unit
            {
                Id = row[0].Parse<int>(),
                Name = row[1].ToString(),
                Cost = row[2].Parse<int>(),
                Hp = row[3].Parse<int>(),
                Skill = row[4].Parse<int>(),
                Speed = row[5].Parse<float>(),
                Range = row[6].Parse<float>(),
                Order = row[7].Parse<int>(),
                Effect = row[8].ToString(),
                Kind = row[9].Parse<byte>(),
            };
            // A repeated id would replace the earlier record; here ids are distinct, so 100,000
            // remain.
            units[unit.Id] = unit;
        }

        return units;
    }

    [Benchmark]
    public object? DataTable() => DataTableManager.Instance.CreateTableByData("units", typeof(Unit), _text);

    /// <summary>
    /// Names and types of the properties follow the header lines. The Sep loop fills them by
    /// position, so a change of columns must be made in the header, the rows, this class and that
    /// loop.
    /// </summary>
    public sealed class Unit
    {
        public int Id { get; set; }
        public string Name { get; set; } = "";
        public int Cost { get; set; }
        public int Hp { get; set; }
        public int Skill { get; set; }
        public float Speed { get; set; }
        public float Range { get; set; }
        public int Order { get; set; }
        public string Effect { get; set; } = "";
        public byte Kind { get; set; }
    }
}
