/*
 * Fixes the bytes that ByteBuffer writes, what its reads give when the content is short or wrong,
 * and how buffers and arrays are reused. Forms feeds one theory that writes a value, compares the
 * bytes and reads it back. The pools and the list of watched buffers are static, so what a test
 * leaves there outlasts it.
 */
using System.Runtime.CompilerServices;

namespace Game.Tests;

public class ByteBufferTests
{
    /// <summary>
    /// Numbers have their lowest byte first: 513 is 0x0201 and becomes 01 02. A string starts with
    /// its length in UTF-8 bytes, not characters, so "aß" announces 3. That length takes one byte,
    /// or four in a long string.
    /// </summary>
    public static TheoryData<Action<ByteBuffer>, Func<ByteBuffer, object>, object, string> Forms => new()
    {
        { b => b.WriteBoolean(true), b => b.ReadBoolean(), true, "01" },
        { b => b.WriteShort(-2), b => b.ReadShort(), (short)-2, "FEFF" },
        { b => b.WriteUShort(513), b => b.ReadUShort(), (ushort)513, "0102" },
        { b => b.WriteInt(-2), b => b.ReadInt(), -2, "FEFFFFFF" },
        { b => b.WriteUInt(0x01020304), b => b.ReadUInt(), 0x01020304u, "04030201" },
        { b => b.WriteInt64(0x0102030405060708), b => b.ReadInt64(), 0x0102030405060708, "0807060504030201" },
        { b => b.WriteChar('A'), b => b.ReadChar(), 'A', "4100" },
        { b => b.WriteFloat(1.5f), b => b.ReadFloat(), 1.5f, "0000C03F" },
        { b => b.WriteDouble(1.5), b => b.ReadDouble(), 1.5, "000000000000F83F" },
        { b => b.WriteString("aß"), b => b.ReadString(), "aß", "0361C39F" },
        { b => b.WriteString(""), b => b.ReadString(), "", "00" },
        { b => b.WriteLongString("abc"), b => b.ReadLongString(), "abc", "03000000616263" },
    };

    [Theory]
    [MemberData(nameof(Forms))]
    public void A_value_has_its_form_and_reads_back(Action<ByteBuffer> write, Func<ByteBuffer, object> read, object value, string form)
    {
        var buffer = ByteBuffer.CreateSmallByteBuffer();

        write(buffer);

        Assert.Equal(form, Convert.ToHexString(buffer.ToArray));
        Assert.Equal(value, read(buffer));
        // Nothing is left over, so the read took as many bytes as the write made.
        Assert.False(buffer.IsHaveData);
    }

    [Theory]
    [InlineData("01", 0)]          // a short needs two bytes
    [InlineData("0102030405", 4)]  // one left
    public void A_read_past_the_end_gives_nothing_and_leaves_the_cursor(string content, int cursor)
    {
        // In both rows one byte lies behind the cursor, too little for any of these reads. As a
        // failed read does not move the cursor, each one meets the same state.
        var buffer = new ByteBuffer(Convert.FromHexString(content)) { Postion = cursor };

        Assert.Equal(0, buffer.ReadShort());
        Assert.Equal(0, buffer.ReadInt());
        Assert.Equal(' ', buffer.ReadChar());
        Assert.Equal(0, buffer.ReadBuffer(new ByteBuffer(), 2));
        Assert.Equal("[0,0]", buffer.ReadBytes(2).ToString());
        Assert.Equal(cursor, buffer.Postion);
    }

    [Theory]
    [InlineData("054142")]                 // 5 bytes announced, 2 there
    [InlineData("FFFFFF7F4142", true)]     // 2 GB announced
    [InlineData("FFFFFFFF4142", true)]     // less than none
    public void A_text_with_a_wrong_length_is_empty(string content, bool isLong = false)
    {
        var buffer = new ByteBuffer(Convert.FromHexString(content));

        Assert.Equal("", isLong ? buffer.ReadLongString() : buffer.ReadString());
        // The length itself has been consumed, one byte or four, but none of the text behind it.
        Assert.Equal(isLong ? 4 : 1, buffer.Postion);
    }

    /// <summary>
    /// A short request beyond the end gives zeros, as the test above shows, but this one would need
    /// an array of 2 GB, so the result is empty.
    /// </summary>
    [Fact]
    public void A_wrong_length_takes_no_memory() => Assert.Equal(0, new ByteBuffer([1]).ReadBytes(int.MaxValue).Length);

    [Fact]
    public void A_text_that_is_too_long_ends_at_a_whole_character()
    {
        var buffer = new ByteBuffer();

        // These are 254 + 2 = 256 bytes, one more than a length byte can announce. A cut at 255
        // would split the last character, so it goes entirely. The 7 behind it shows that the
        // length still fits what was written.
        buffer.WriteString(new string('a', 254) + "ß");
        buffer.WriteByte(7);

        Assert.Equal(new string('a', 254), buffer.ReadString());
        Assert.Equal(7, buffer.ReadByte());
    }

    [Fact]
    public void A_buffer_is_recycled_within_its_size_class()
    {
        var first = ByteBuffer.CreateByteBuffer(121);
        // Makes the buffer grow far beyond its class; it still goes back to the one it was created
        // for.
        first.WriteBytes(new byte[300]);
        ByteBuffer.DeleteByteBuffer(first);

        var second = ByteBuffer.CreateByteBuffer(128);

        Assert.Same(first, second);
        Assert.Equal((0, 0, false), (second.Length, second.Postion, second.Released));
        Assert.NotSame(first, ByteBuffer.CreateByteBuffer(128));
    }

    [Fact]
    public void A_buffer_that_is_given_back_twice_goes_to_one_user()
    {
        var buffer = ByteBuffer.CreateByteBuffer(97);
        ByteBuffer.DeleteByteBuffer(buffer);
        ByteBuffer.DeleteByteBuffer(buffer);

        // If the pool had taken the buffer twice, both calls would return the same object.
        Assert.NotSame(ByteBuffer.CreateByteBuffer(97), ByteBuffer.CreateByteBuffer(97));
    }

    [Fact]
    public void A_watched_buffer_is_forgotten_when_it_is_gone()
    {
        var kept = new ByteBuffer();
        ByteBuffer.AddWeakReference(kept);
        WatchAndDrop();
        GC.Collect();

        ByteBuffer.UpdateWeakReference();

        Assert.True(Assert.Single(ByteBuffer.m_BbWeakReference).TryGetTarget(out var found));
        // This use also keeps the buffer reachable during the collection above.
        Assert.Same(kept, found);
        ByteBuffer.m_BbWeakReference.Clear();
    }

    [MethodImpl(MethodImplOptions.NoInlining)] // or the test would hold it
    private static void WatchAndDrop() => ByteBuffer.AddWeakReference(new ByteBuffer());

    [Fact]
    public void A_recycled_array_is_clean()
    {
        // The array holds four bytes of 255. If it is handed out again for three, anything left in
        // it would show.
        var array = ByteUtility.ByteConverter.GetBytes(-1);
        ByteUtility.ByteArray.Delete(ref array!);
        Assert.Null(array);

        Assert.Equal("[0,0,0]", ByteUtility.ByteArray.Create(3).ToString());
    }
}
