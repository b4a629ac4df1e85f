/*
 * Checks the bytes that LuaByteBuffer writes and the limits it keeps when it reads. Each test
 * fills a new buffer, by write calls or from an array, then looks at its bytes, its position or
 * the exception. Calls on one buffer share its position, so their order matters.
 */
using Meridel;

namespace Game.Tests;

public class LuaByteBufferTests
{
    [Fact]
    public void Values_have_their_little_endian_form()
    {
        var buffer = new LuaByteBuffer();
        buffer.WriteBoolean(true);
        buffer.WriteShort(-2);
        buffer.WriteChar('A');
        buffer.WriteInt(258);
        buffer.WriteFloat(1);
        buffer.WriteInt64("-2");
        buffer.WriteString("é");
        buffer.WriteStringByUShort("a");
        buffer.WriteStringByByte("b");

        // 258 is 0x0102, so 02 comes first. The count before a text takes four, two or one bytes
        // by method, and counts UTF-8 bytes: 2 for "é".
        Assert.Equal("01" + "FEFF" + "4100" + "02010000" + "0000803F" + "FEFFFFFFFFFFFFFF" + "02000000C3A9" + "010061" + "0162",
            Convert.ToHexString(buffer.Buffer));
    }

    [Fact]
    public void Bits_of_a_number_come_lowest_first()
    {
        // 5 sets bits 0 and 2; 0x80 in the eighth byte sets bit 7 * 8 + 7 = 63.
        var buffer = new LuaByteBuffer([5, 0, 0, 0, 0, 0, 0, 0x80]);

        var bits = buffer.ReadInt64ToList();

        Assert.Equal(64, bits.Count);
        Assert.Equal([0, 2, 63], Enumerable.Range(0, 64).Where(i => bits[i] == 1));
    }

    [Fact]
    public void A_number_past_the_end_is_an_error_that_moves_nothing()
    {
        var buffer = new LuaByteBuffer([1, 2, 3]);
        buffer.ReadByte();

        Assert.Throws<EndOfStreamException>(() => buffer.ReadInt());
        // Position 1 plus this count overflows an int, so a limit check by plain sum would let it
        // through.
        Assert.Throws<EndOfStreamException>(() => buffer.ReadBytes(int.MaxValue));
        Assert.Equal(1, buffer.Postion);
        Assert.Equal([2, 3], buffer.ReadBytes());
        Assert.Empty(buffer.ReadBytes());
    }

    [Fact]
    public void A_text_may_end_past_the_data_but_not_far()
    {
        var buffer = new LuaByteBuffer([3, 0, 0, 0, (byte)'a']);
        Assert.Equal("a\0\0", buffer.ReadString());
        // Four bytes of count and three of text make 7, although the array ends at 5.
        Assert.Equal(7, buffer.Postion);

        buffer = new LuaByteBuffer([0, 0, 0, 0x40, (byte)'a']); // a length of a thousand million
        Assert.Throws<EndOfStreamException>(() => buffer.ReadString());
        Assert.Equal(0, buffer.Postion);
    }

    [Fact]
    public void A_text_too_long_for_its_count_is_refused_whole()
    {
        var buffer = new LuaByteBuffer();

        Assert.Throws<ArgumentException>(() => buffer.WriteStringByByte(new string('x', 256)));
        // Each é takes two bytes, so this is 65,536, one more than a ushort can count.
        Assert.Throws<ArgumentException>(() => buffer.WriteStringByUShort(new string('é', 32_768)));
        Assert.Equal(0, buffer.Length);
    }
}
