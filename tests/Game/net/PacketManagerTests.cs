/*
 * Checks the bytes PacketManager puts on the wire and how a second one turns them back into
 * messages. A sender takes messages through SendPacket and fills a buffer in GetSendPacket, then
 * gives nothing more until SendPacketComplete. A receiver takes single packets through
 * ReceivePacket, which tells whether they were accepted, and hands out whole messages in
 * GetReceivePacket. NextBatch and Messages wrap these two ends. In the hex texts the numbers are
 * little-endian and the spaces only part the fields.
 */
namespace Game.Tests;

public class PacketManagerTests
{
    /// <summary>
    /// The first row reads: size 17 (1100), seed 1, size less 4 (0D00), slice mark, id 10005
    /// (1527), FFFF, version, body. Seed 2 turns the 15 of the id into 17, as 0x15 ^ 2 = 0x17, and
    /// hides the body too. Seed 1 leaves both plain and stays 1. The last two rows end with the
    /// same seed, with three bytes of body or none.
    /// </summary>
    [Theory]
    [InlineData(1, 10005, "010203", "1100 0100 0D00 0000 1527 FFFF 0000 010203", 1)]
    [InlineData(2, 10005, "102030", "1100 0200 0D00 0000 1727 FFFF 0000 ADAC2F", 49510)]
    [InlineData(2, 10002, "", "0E00 0200 0A00 0000 1027 FFFF 0000", 49510)]
    public void A_message_has_its_form_on_the_wire(ushort seed, ushort id, string body, string wire, ushort nextSeed)
    {
        var sender = new PacketManager { EncodeData = seed };

        sender.SendPacket(id, new ByteBuffer(Convert.FromHexString(body)), 0);

        Assert.Equal(wire.Replace(" ", ""), Convert.ToHexString(NextBatch(sender)));
        Assert.Equal(nextSeed, sender.EncodeData);
    }

    [Fact]
    public void A_large_message_goes_in_slices()
    {
        // 499 bytes and a header of 14 make 513, one above the 512 that What_is_sent_arrives
        // allows for a packet.
        var sender = new PacketManager();

        sender.SendPacket(10005, new ByteBuffer(new byte[499]), 3);

        var wire = Convert.ToHexString(NextBatch(sender));
        const string SameInEachSlice = "8000" + "1527" + "FFFF" + "0300" + "F301";
        // This slice has 502 bytes (F601): 14 of header, 12 of slice header and 476 (DC01) of
        // body. Its index and offset are 0, and 01000000 numbers the message.
        Assert.StartsWith("F601" + "0100" + "F201" + SameInEachSlice + "DC01" + "0000" + "0000" + "01000000", wire);
        // 499 - 476 leaves 23 bytes for the second slice, at two digits each. They are still zeros
        // on the wire because the seed is 1.
        var rest = new string('0', 2 * 23);
        Assert.EndsWith("3100" + "0100" + "2D00" + SameInEachSlice + "1700" + "0100" + "DC01" + "01000000" + rest, wire);
    }

    /// <summary>
    /// Seed 1 stays 1 after a message, so a sender that once reached it would send everything later
    /// in plain form.
    /// </summary>
    [Fact]
    public void A_seed_never_becomes_the_one_that_hides_nothing()
    {
        var sender = new PacketManager { EncodeData = 28973 }; // its fourth step gives 1

        sender.SendPacket(10002, null, 0);

        Assert.NotEqual(1, sender.EncodeData);
    }

    [Fact]
    public void A_batch_holds_as_many_packets_as_fit_below_its_limit()
    {
        // Each packet has 14 + 486 = 500 bytes and NextBatch offers room for 2048, so four fit and
        // a fifth would need 2500.
        var sender = new PacketManager();
        for (var i = 0; i < 5; i++)
            sender.SendPacket(10005, new ByteBuffer(new byte[486]), 0);

        Assert.Equal(2000, NextBatch(sender).Length);
        Assert.Empty(NextBatch(sender)); // the first one is still under way
        sender.SendPacketComplete();
        Assert.Equal(500, NextBatch(sender).Length);
    }

    [Fact]
    public void A_new_connection_does_not_wait_for_the_last_ones_write()
    {
        var sender = new PacketManager();
        sender.SendPacket(10002, null, 0);
        NextBatch(sender);

        // No SendPacketComplete comes for the batch taken above, so without Clear it would hold
        // back the next message.
        sender.Clear();
        sender.SendPacket(10002, null, 0);

        Assert.NotEmpty(NextBatch(sender));
    }

    /// <summary>
    /// The second row claims 16 bytes but has 15. In the last three rows the 12 bytes after the
    /// header are the whole length, the slice's length, its index, its offset and the message
    /// number.
    /// </summary>
    [Theory]
    [InlineData("0D00 0100 0900 0000 1527 FFFF 00")]                 // shorter than a header
    [InlineData("1000 0100 0B00 0000 1527 FFFF 0000 01")]            // the first length is wrong
    [InlineData("0F00 0100 0A00 0000 1527 FFFF 0000 01")]            // the second one
    [InlineData("0F00 0100 0B00 8000 1527 FFFF 0000 01")]            // a slice without its header
    [InlineData("1B00 0100 1700 8000 1527 FFFF 0000 0000 0100 0000 0000 01000000 01")] // a slice of nothing
    [InlineData("1C00 0100 1800 8000 1527 FFFF 0000 0100 0200 0000 0000 01000000 0102")] // more than the whole
    [InlineData("1B00 0100 1700 8000 1527 FFFF 0000 0300 0100 0100 0100 01000000 01")] // the second slice first
    public void A_broken_packet_is_refused(string packet) => Assert.False(new PacketManager().ReceivePacket(Packet(packet)));

    /// <summary>
    /// The right continuation would be 0300 0100 0100 0100 01000000: 3 bytes in all, 1 here, index
    /// 1, offset 1, message 1. Each row changes one of these numbers.
    /// </summary>
    [Theory]
    [InlineData("0300 0100 0200 0100 01000000")] // a slice is missing
    [InlineData("0300 0100 0100 0200 01000000")] // wrong place
    [InlineData("0300 0100 0100 0100 02000000")] // of another message
    [InlineData("0400 0100 0100 0100 01000000")] // of another length
    public void Slices_must_follow_each_other(string second)
    {
        var receiver = new PacketManager();
        Assert.True(receiver.ReceivePacket(Packet("1B00 0100 1700 8000 1527 FFFF 0000 0300 0100 0000 0000 01000000 01")));

        Assert.False(receiver.ReceivePacket(Packet($"1B00 0100 1700 8000 1527 FFFF 0000 {second} 02")));
    }

    [Fact]
    public void A_new_large_message_takes_the_place_of_an_unfinished_one()
    {
        var receiver = new PacketManager();
        receiver.ReceivePacket(Packet("1B00 0100 1700 8000 1527 FFFF 0000 0300 0100 0000 0000 01000000 01"));
        // Index 0 with a new message number starts afresh, though message 1 has only 1 of its 3
        // bytes. This slice brings 2 bytes, so the next one has index 1 but offset 2.
        receiver.ReceivePacket(Packet("1C00 0100 1800 8000 1627 FFFF 0500 0300 0200 0000 0000 02000000 0A0B"));
        receiver.ReceivePacket(Packet("1B00 0100 1700 8000 1627 FFFF 0500 0300 0100 0100 0200 02000000 0C"));

        Assert.Equal((10006, 5, "0A0B0C"), Assert.Single(Messages(receiver)));
    }

    /// <summary>
    /// 498 + 14 is exactly 512. 953 is 2 * 476 + 1, which leaves a last slice of one byte. 65535 is
    /// the most that the two bytes of the length field can hold.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(498, 77)]
    [InlineData(953, 1)]
    [InlineData(65535, 77)]
    public void What_is_sent_arrives(int length, ushort seed)
    {
        var body = new byte[length];
        new Random(1).NextBytes(body);
        // The receiver is not told the seed, because each packet carries the one it was hidden
        // with.
        var (sender, receiver) = (new PacketManager { EncodeData = seed }, new PacketManager());
        sender.SendPacket(20014, new ByteBuffer(body), 9);

        for (var batch = NextBatch(sender); batch.Length > 0; batch = NextBatch(sender))
        {
            for (int start = 0, size; start < batch.Length; start += size)
            {
                size = BitConverter.ToUInt16(batch, start);
                Assert.InRange(size, 14, 512);
                Assert.True(receiver.ReceivePacket(new ByteBuffer(batch[start..(start + size)])));
            }

            // Without this the next batch would be empty and the loop would end before the whole
            // message is out.
            sender.SendPacketComplete();
        }

        Assert.Equal((20014, 9, Convert.ToHexString(body)), Assert.Single(Messages(receiver)));
    }

    [Fact]
    public void A_script_packs_a_message_and_reads_it()
    {
        using var scripts = new TestScripts();

        // The script reports the batch length (14 + 3 = 17), acceptance, message count, id and
        // version, then the body in hex. Seed 2 makes sure that the body really is hidden and
        // uncovered on the way.
        var read = scripts.Run("""
            local sender, receiver = PacketManager('Sender'), PacketManager('Receiver')
            sender.EncodeData = 2
            sender:SendPacket(10005, ByteBuffer.CreateByteBuffer({0x10, 0x20, 0x30}), 3, 100)

            local batch = ByteUtility.ByteArray(2048).Data
            local length = sender:GetSendPacket(batch)
            sender:SendPacketComplete(length)
            local isWhole = receiver:ReceivePacket(ByteBuffer.CreateByteBuffer(batch, 0, length))

            local packets = {}
            receiver:GetReceivePacket(packets)
            local _, id, version = PacketManager.SkipPacketHeader(packets[1])
            result = string.format('%d %s %d %d %d', length, tostring(isWhole), #packets, id, version)
            for _, byte in pairs(packets[1].Data) do
              result = result .. string.format(' %X', byte)
            end
            """);

        Assert.Equal("17 true 1 10005 3 10 20 30", read);
    }

    private static ByteBuffer Packet(string hex) => new(Convert.FromHexString(hex.Replace(" ", "")));

    private static byte[] NextBatch(PacketManager sender)
    {
        var batch = new byte[2048];
        // GetSendPacket fills the buffer while the range is worked out, so the copy holds the
        // finished batch; a length of 0 gives an empty array.
        return batch[..sender.GetSendPacket(batch)];
    }

    private static List<(int Id, int Version, string Body)> Messages(PacketManager receiver)
    {
        var packets = new List<ByteBuffer>();
        receiver.GetReceivePacket(packets);
        return packets.ConvertAll(packet =>
        {
            // This must come before ToArray, which then gives the body without the header.
            PacketManager.SkipPacketHeader(packet, out var id, out var version);
            return ((int)id, (int)version, Convert.ToHexString(packet.ToArray));
        });
    }
}
