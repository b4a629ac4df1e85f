using System.Collections;

namespace Meridel;

// The server announces each unit with the frame of its birth, so that all clients let it appear on the same step.
public sealed partial class RoomPlayer
{
    private const int DelayAfterCreatorsDeath = 200; // milliseconds
    private const int MostUnits = 300; // no server gives a player so many, but a forged replay would

    // By birth frame; those of one frame in the order in which they came.
    private readonly SortedList<short, List<UnitCreateData>> mCreateFrameList = [];
    private int _unborn; // records in that list
    private bool _hasToldOfCrowd;

    public void CreateUnit(UnitCreateData record)
    {
        // What a unit leaves behind rises where it fell here, which the server cannot know.
        if (record.CreateType == UnitCreateData.MadeByUnit && FindDyingCreator(record.CreatorId) is { } creator)
        {
            record.DelayTime = DelayAfterCreatorsDeath;
            record.Position = creator.Position;
            record.Rotation = creator.Rotation;
        }

        SaveUnit(record);
    }

    public void SaveUnit(UnitCreateData record)
    {
        // A NaN passes every range test and never finds a place in the quad tree.
        if (!IsFinite(record.Position) || !IsFinite(record.OffsetPosition))
        {
            Repo.LogError($"Unit {record.UnitId} of player {PlayerId} not created: "
                + $"position {record.Position}, offset {record.OffsetPosition}");
            return;
        }

        if (mUnits.Count + _unborn >= MostUnits)
        {
            if (!_hasToldOfCrowd)
                Repo.LogError($"Unit {record.UnitId} of player {PlayerId} not created, and none after it: he has {MostUnits}");

            _hasToldOfCrowd = true;
            return;
        }

        var frame = (short)record.BirthFrameNum;
        if (!mCreateFrameList.TryGetValue(frame, out var records))
            mCreateFrameList.Add(frame, records = []);

        records.Add(record);
        _unborn++;
    }

    /// <summary>Starts the births whose frame has come.</summary>
    public void VisableUnit()
    {
        while (mCreateFrameList.Count > 0 && mCreateFrameList.GetKeyAtIndex(0) <= mRoom.mFrameCount)
        {
            var records = mCreateFrameList.GetValueAtIndex(0);
            mCreateFrameList.RemoveAt(0);
            _unborn -= records.Count;
            foreach (var record in records)
                Game.Instance!.Run(CreateUnitByEffect(record));
        }
    }

    /// <summary>One birth: waits for the record's delay, then builds the unit.</summary>
    public IEnumerator CreateUnitByEffect(UnitCreateData? record)
    {
        if (record is null)
            yield break;

        // Counted in steps: drawn frames differ from game to game.
        for (var left = record.DelayTime / 1000f; left > 0; left -= TsTime.deltaTime)
            yield return Wait.FixedStep;

        if (IsDestroyed)
            yield break;

        if (record.CreateType == UnitCreateData.SkillObject)
        {
            record.PlayerId = PlayerId;
            UnitSkill.Create(record);
        }
        else
        {
            AddUnit(record);
        }
    }

    internal static bool IsFinite(Vector3 point) => float.IsFinite(point.X) && float.IsFinite(point.Z);

    // After a lost connection the server repeats units that live already.
    private void AddUnit(UnitCreateData record)
    {
        var index = IndexOfUnit(record.UnitId);
        if (index >= 0)
            return;

        // It is listed first: a unit from the pool begins to act inside the next call.
        var unit = NewObjectPoolManager.Instance.RoomUnitPool.GetObject();
        mUnits.Insert(~index, new UnitWrapper(record.UnitId, unit));
        unit.SetRoomUnitData(this, record);
    }

    /// <summary>One whose death is only waiting dies at once.</summary>
    private Agent? FindDyingCreator(int unitId)
    {
        if (DeathAgentMng.GetDeathAgent(PlayerId, unitId) is { } body)
            return body;

        return GetUnit(unitId)?.Agent is { } agent && ModifyPreDestroyUnit(unitId) ? agent : null;
    }
}
