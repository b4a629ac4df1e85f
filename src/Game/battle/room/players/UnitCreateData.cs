using System.Globalization;

namespace Meridel;

/// <summary>A unit that the server has announced. The scripts fill it from a key frame.</summary>
public sealed class UnitCreateData
{
    // Values of CreateType; any other is an ordinary unit.
    internal const int SkillObject = 1, MadeByUnit = 2;

    public int PlayerId { get; set; }
    /// <summary>Unique within its player.</summary>
    public int UnitId { get; set; }
    /// <summary>Its row of "npcdata"; for a skill object the skill that it casts.</summary>
    public int ExcelId { get; set; }
    public int CreateType { get; set; }
    public Vector3 Position { get; set; }
    /// <summary>It stands there with the stage.</summary>
    public bool IsPrepareObj { get; set; }
    public Quaternion Rotation { get; set; }
    /// <summary>From the position, along the unit's own axes.</summary>
    public Vector3 OffsetPosition { get; set; }
    /// <summary>Milliseconds after its birth frame.</summary>
    public int DelayTime { get; set; }
    public int BirthFrameNum { get; set; }
    /// <summary>The unit of the same player that has made it; -1 for none.</summary>
    public int CreatorId { get; set; }

    // The state of one that lives already.
    public short MaxHp { get; set; }
    public short CurHp { get; set; }
    public byte TargetPlayerId { get; set; }
    public short TargetUnitId { get; set; }

    /// <summary>It lives on the server already, and appears without a birth.</summary>
    public bool bIsSyn { get; set; }
    /// <summary>Kept for the scripts.</summary>
    public float YDir { get; set; }
    /// <summary>The server's state is not applied.</summary>
    public bool IsEnableOffset { get; set; }

    internal bool HasCreator => CreatorId != -1;

    /// <summary>A rotation that nobody has set turns nothing.</summary>
    internal Quaternion Turn => Rotation == default ? Quaternion.Identity : Rotation;

    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"{ExcelId}({UnitId}) pos:{Position.X},{Position.Z}");
}
