namespace Meridel;

/// <summary>The column BigType of the unit table.</summary>
public enum TsObjType { CtInvalid = -1, CtHuman, CtMachine, CtMonster, CtBuilding, CtItem, Count }

/// <summary>Which goals and actions a unit's planner has.</summary>
public enum TsAIType { CAIInvaild = -1, CAIMonster = 1, CAIBuilding, CAIArmory, CAIControlTower }

/// <summary>Something on the battlefield that has a row in a table.</summary>
public abstract class TsObject : LGObject
{
    public int ExcelId;

    protected TsObjType _npcType = TsObjType.CtInvalid;

    public abstract TsAIType GetAIType();

    public abstract TsObjType GetObjectType();

    public bool IsHuman() => GetObjectType() == TsObjType.CtHuman;
    public bool IsMachine() => GetObjectType() == TsObjType.CtMachine;
    public bool IsMonster() => GetObjectType() == TsObjType.CtMonster;
    public bool IsBuild() => GetObjectType() == TsObjType.CtBuilding;
    public bool IsItem() => GetObjectType() == TsObjType.CtItem;
    public bool IsFlag() => IsItem();

    /// <summary>A player's base: the battle is lost when it falls.</summary>
    public bool IsStockade() => GlobalFun.IsStockadeJidi(ExcelId) && !IsItem();
    public bool IsStockadeType() => IsStockade();
}
