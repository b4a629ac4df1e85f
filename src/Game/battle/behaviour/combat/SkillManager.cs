/*
 * Keeps a unit's skills in lists of numbered slots, one list active at a time, and tells the
 * attack code which of them may be tried next. Initialize fills the first list from the unit's
 * table row; SetSkill, RemoveSkill and SwitchSkillList change slots or lists later.
 * GetUsableSkillList then orders the ready skills of the active list, guided by the wish in
 * DesiredSkillIndex. Until a list is active, lookups give null and changes by slot number give
 * false. Release releases the skills of all lists.
 */
using static Meridel.SkillIndexMonster;

namespace Meridel;

/// <summary>The slots for a unit's skills.</summary>
public enum SkillIndexMonster
{
    /// <summary>
    /// The order is part of the logic: GetUsableSkillList walks the normal and the automatic slots
    /// as ranges, AttackManager compares against SkillManual, and Count sizes a new list.
    /// </summary>
    NormalSkill1, NormalSkill2, NormalSkill3,
    SkillAuto1, SkillAuto2, SkillAuto3, SkillAuto4, SkillAuto5,
    SkillManual,
    SkillBorn,
    SkillDeath,
    Count,
}

/// <summary>The skills of one unit, and the order in which it tries them.</summary>
public class SkillManager(Agent agent)
{
    /// <summary>
    /// Marks both an absent wish and, in FindSubSkill, a level without a sub-skill.
    /// </summary>
    private const int None = -1;

    /// <summary>
    /// Only a template: each new list copies its nulls, so it must not be written to.
    /// </summary>
    private static readonly Skill?[] EmptySlots = new Skill?[(int)Count];

    private readonly List<List<Skill?>> _validSkillList = [];
    private List<Skill?>? _activatedSkillList;
    private int _desiredSkillIndex = None;

    /// <summary>The slot that the player has asked for, or -1.</summary>
    public int DesiredSkillIndex
    {
        get => _desiredSkillIndex;
        set => _desiredSkillIndex = value;
    }

    public Skill? DesiredSkill => GetSkill(_desiredSkillIndex);
    public Skill? ManualSkill => GetSkill((int)SkillManual);
    public Skill? BornSkill => GetSkill((int)SkillBorn);
    public Skill? DeathSkill => GetSkill((int)SkillDeath);

    public void Initialize()
    {
        _validSkillList.Clear();
        _activatedSkillList = null;
        _desiredSkillIndex = None;
        if (TableTool.GetNpcData(agent.ExcelId) is { } row)
            CreateSkillList(row);

        if (Room.HasCombat())
            OnCombatStart();
    }

    public void CreateSkillList(SNPCData npcData)
    {
        var slots = new List<Skill?>(EmptySlots);
        // SkillManual has no line here; that slot stays empty until SetSkill fills it.
        Fill(SkillBorn, npcData.IDBornSkill, npcData.BornSkillLevel);
        Fill(NormalSkill1, npcData.IDNormalSkill1, npcData.NormalSkillLv1);
        Fill(NormalSkill2, npcData.IDNormalSkill2, npcData.NormalSkillLv2);
        Fill(NormalSkill3, npcData.IDNormalSkill3, npcData.NormalSkillLv3);
        Fill(SkillAuto1, npcData.IDSkill1, npcData.SkillLv1);
        Fill(SkillAuto2, npcData.IDSkill2, npcData.SkillLv2);
        Fill(SkillAuto3, npcData.IDSkill3, npcData.SkillLv3);
        Fill(SkillAuto4, npcData.IDSkill4, npcData.SkillLv4);
        Fill(SkillAuto5, npcData.IDSkill5, npcData.SkillLv5);
        Fill(SkillDeath, npcData.IDDeathSkill, npcData.DeathSkillLevel);
        AddSkillList(slots);
        // Index 0 is the new list only because Initialize has emptied _validSkillList first; after
        // an earlier list, that one would be activated.
        SwitchSkillList(0);

        void Fill(SkillIndexMonster slot, int skillId, int level)
        {
            if (skillId > 0)
                SetSkill(slots, (int)slot, skillId, level);
        }
    }

    public void AddSkillList(List<Skill?> list) => _validSkillList.Add(list);

    public void SwitchSkillList(int index)
    {
        if ((uint)index >= _validSkillList.Count)
            return;

        _activatedSkillList = _validSkillList[index];
        // The wish is a slot number and would point at another skill in the new list.
        _desiredSkillIndex = None;
    }

    /// <summary>Fills a slot; when that fails, it says why and the slot stays as it was.</summary>
    public void SetSkill(List<Skill?> list, int index, int skillId, int skillLv)
    {
        if ((uint)index >= list.Count)
        {
            Repo.LogError($"[SetSkill]{agent.Name}, invalid skill index[{index}]");
            return;
        }

        if (FindSubSkill(skillId, skillLv) is not { } subSkill)
            return;

        list[index] = new Skill(agent, skillId, skillLv, subSkill, index);
        agent.StartPreLoadBulletEffect(subSkill, index == (int)SkillBorn);
    }

    /// <summary>True says that there is such a slot, not that it could be filled.</summary>
    public bool SetSkill(int skillIndex, int skillId, int skillLv)
    {
        if (!HasSlot(skillIndex))
            return false;

        SetSkill(_activatedSkillList!, skillIndex, skillId, skillLv);
        return true;
    }

    public bool AddSkillByIndex(int nIndex, int skillId, int skillLv) => nIndex < (int)Count && SetSkill(nIndex, skillId, skillLv);

    public bool RemoveSkill(int skillIndex)
    {
        if (!HasSlot(skillIndex))
            return false;

        // Empties the slot instead of removing it, because a skill's slot number is its position
        // in the list.
        _activatedSkillList![skillIndex] = null;
        return true;
    }

    /// <summary>
    /// The cast to uint makes -1 larger than every count, so that an absent wish gives null without
    /// a test of its own.
    /// </summary>
    public Skill? GetSkill(int index) => _activatedSkillList is { } slots && (uint)index < slots.Count ? slots[index] : null;

    /// <summary>The manual skill, then the automatic ones, then the normal ones; by chance within each group.</summary>
    public virtual void GetUsableSkillList(List<Skill> list)
    {
        list.Clear();
        if (_activatedSkillList is not { } slots)
            return;

        for (var slot = (int)SkillAuto5; slot >= (int)SkillAuto1; slot--)
        {
            if (slot >= slots.Count || slots[slot] is not { } skill)
                continue;

            // A desired skill goes in without the IsReady test, unlike the manual skill below,
            // which must be ready even when asked for.
            if (slot == _desiredSkillIndex)
                list.Insert(0, skill);
            else if (skill.IsReady())
                list.Insert(Chance.Index(list.Count), skill);
        }

        // The player's own units wait to be told.
        if (GetSkill((int)SkillManual) is { } manual && manual.IsReady())
        {
            // Passes for a unit without a player, a unit of another player, and one for which the
            // manual slot was chosen.
            if (_desiredSkillIndex == (int)SkillManual || agent.Player is not { IsLocalPlayer: true })
                list.Insert(0, manual);
        }

        // Ready normal skills are placed from here on, behind the others. With 2 skills listed,
        // the first draws Chance.Index(1) and the second Chance.Index(2), both counted from index
        // 2.
        var firstNormal = list.Count;
        var normals = 0;
        for (var slot = (int)NormalSkill1; slot <= (int)NormalSkill3; slot++)
        {
            if (slot >= slots.Count || slots[slot] is not { } skill)
                continue;

            if (slot == _desiredSkillIndex)
                list.Insert(0, skill);
            else if (skill.IsReady())
                list.Insert(firstNormal + Chance.Index(++normals), skill);
        }
    }

    /// <summary>The skill that follows an attack at once. There is none, unless a script replaces the answer.</summary>
    public virtual Skill? GetSerialSkill() => null;

    /// <summary>For scripts to replace.</summary>
    public void OnCombatStart() { }

    public void OnCombatEnd() => _desiredSkillIndex = None;

    public void Update()
    {
        if (agent.HUD is not null && Room.HasCombat())
            CheckManualSkill();
    }

    /// <summary>A place for scripts that show the manual skill above the unit.</summary>
    public void CheckManualSkill() { }

    public void Release()
    {
        // Inactive lists hold skills as well, so all lists are walked.
        foreach (var slots in _validSkillList)
        {
            foreach (var skill in slots)
                skill?.Release();
        }

        _validSkillList.Clear();
        _activatedSkillList = null;
    }

    private bool HasSlot(int index) => _activatedSkillList is { } slots && (uint)index < slots.Count;

    /// <summary>
    /// Each way to fail logs its own error and gives null, on which SetSkill leaves the slot alone.
    /// </summary>
    private SSkillDataSub? FindSubSkill(int skillId, int level)
    {
        if (TableTool.GetSkillData(skillId) is not { } row)
        {
            Repo.LogError($"[SetSkill]{agent.Name}, invalid skill id[{skillId}]");
            return null;
        }

        var subSkillId = row.SubSkill(level);
        if (subSkillId == None)
        {
            Repo.LogError($"[SetSkill]{agent.Name}, subskill is invalid[{level}][{subSkillId}]");
            return null;
        }

        var subSkill = TableTool.GetSkillDataSub(subSkillId);
        if (subSkill is null)
            Repo.LogError($"[SetSkill]{agent.Name}, subskill doesn't exist[{subSkillId}]");

        return subSkill;
    }
}
