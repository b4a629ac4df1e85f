/*
 * Lays out a snapshot of the armies as nested lists: a head, then for each army a player byte, a
 * count byte and its units. Write goes through WriteHead, so a head written alone has the same
 * layout as one in a full report. Read takes the parts back in that order and leaves the varying
 * length of a unit to UnitState.
 */
namespace Meridel;

/// <summary>All units of all players as one client sees them, every two seconds.</summary>
internal readonly record struct UnitReport(ushort CheckCode, float FrontLine, int Frame, UnitReport.Army[] Armies)
{
    public const ushort Id = MsgClientToRoom.IdUpdateUnitInfo;

    public readonly record struct Army(byte Player, UnitState[] Units)
    {
        /// <summary>
        /// The player byte and the count byte, all that an army without units takes.
        /// </summary>
        public const int LeastSize = 2; // bytes
    }

    /// <summary>In the game the players and their units add the rest themselves.</summary>
    public static void WriteHead(ByteBuffer body, ushort checkCode, float frontLine, int frame, int players)
    {
        body.WriteUShort(checkCode);
        body.WriteFloat(frontLine);
        body.WriteInt(frame);
        body.WriteByte((byte)players);
    }

    public void Write(ByteBuffer body)
    {
        WriteHead(body, CheckCode, FrontLine, Frame, Armies.Length);
        foreach (var army in Armies)
        {
            body.WriteByte(army.Player);
            body.WriteByte((byte)army.Units.Length);
            foreach (var unit in army.Units)
                unit.Write(body);
        }
    }

    public static UnitReport Read(ByteBuffer body)
    {
        var checkCode = body.ReadUShort();
        var frontLine = body.ReadFloat();
        var frame = body.ReadInt();
        var armies = new Army[body.CheckCount(body.ReadByte(), Army.LeastSize)];
        foreach (ref var army in armies.AsSpan())
        {
            // Arguments are evaluated left to right, so the player byte is read before the count.
            army = new Army(body.ReadByte(), new UnitState[body.CheckCount(body.ReadByte(), UnitState.LeastSize)]);
            foreach (ref var unit in army.Units.AsSpan())
                unit = UnitState.Read(body);
        }

        return new UnitReport(checkCode, frontLine, frame, armies);
    }
}
