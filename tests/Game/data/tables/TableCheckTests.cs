/*
 * Checks the messages that TableCheck.FaultsOf gives for the experience table, whose columns are
 * an int Level and a long Exp. Each case is a whole file as text, followed by the faults expected
 * for it in their order; without any, the result must be empty.
 */
using System.Text;

namespace Game.Tests;

public class TableCheckTests
{
    private const string Header = "!Level\tExp\r\nint\tlong\r\nnotes\r\n";

    [Theory]
    [InlineData(Header + "1\t100\r\n2\t200\r\n")]
    [InlineData("\uFEFF" + Header, "experience: begins with a byte-order mark")]
    [InlineData(Header + "1\t100\n", "experience: has lines that do not end with CR LF")]
    [InlineData("!Level\tExp\r\n", "experience: has no lines with the names and types of its columns")]
    [InlineData("!Level\tExp\r\nint\r\n", "experience: has 2 column names and 1 types")]
    [InlineData("Level\tExp\r\nint\tlong\r\n", "experience: has no column with a \"!\" before its name, which would hold the keys")]
    [InlineData("!Level\r\nint\r\n", "experience: has 1 columns, but needs 2")]
    [InlineData("!Level\tExp\tExp\r\nint\tint\tinteger\r\n",
        "experience, column 2: is Exp (int), but must be Exp (Long)",
        "experience, column Exp: there is no type \"integer\"",
        "experience, column Exp: comes twice")]
    [InlineData(Header + "\r\n1\t1.5\r\n1\t5\r\n2\t5\t\r\n3\r\nx\t5\r\n",
        "experience, line 5, column Exp: \"1.5\" is no Long",
        "experience, line 6: the key 1 is no int or comes twice",
        "experience, line 7: does not have 2 cells",
        "experience, line 8: does not have 2 cells",
        "experience, line 9, column Level: \"x\" is no Int")]
    public void Each_fault_is_told_with_its_place(string table, params string[] faults) =>
        Assert.Equal(faults, TableCheck.FaultsOf("experience", Encoding.UTF8.GetBytes(table)));
}
