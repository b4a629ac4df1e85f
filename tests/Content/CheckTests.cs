/*
 * Builds small content folders made up for each case and compares the lines that the build returns
 * with the faults expected. A test writes tables, JSON files and copied assets through `_sources`,
 * then calls `Build`, whose result has one string per fault and is empty for sound content. xUnit
 * constructs the class anew for each case, so a case has its own `_sources`, and `Dispose` ends
 * it. Many tests want exactly one line or none, so the rest of their fixture has to stay free of
 * faults; a new check in the build can therefore fail tests about other things.
 */
namespace Content.Tests;

/// <summary>What the game would stumble over is told before it is packed.</summary>
public sealed class CheckTests : IDisposable
{
    private readonly TestSources _sources = new();

    public void Dispose() => _sources.Dispose();

    // A card of two units that bite. Each case spoils some cells of one row.
    [Theory]
    [InlineData("usecard", "IDCard=6", "basecard.txt: row 5: IDCard: has no row in usecard")]
    [InlineData("basecard", "IDCard=10000", "basecard.txt: row 10000: IDCard: cards have ids below 10000")]
    [InlineData("basecard", "BornRange=0", "basecard.txt: row 5: BornRange: a card with units needs one above 0")]
    [InlineData("basecard", "NpcId=-1", "basecard.txt: row 5: NpcId: a skill card has -1, any other its unit")]
    [InlineData("basecard", "GroupId=-1", "basecard.txt: row 5: GroupId: a skill card has -1, any other its call group")]
    [InlineData("basecard", "SkillId=5", "basecard.txt: row 5: SkillId: a skill card has its skill, any other -1")]
    [InlineData("basecard", "CardType=4 SkillId=5 NpcId=-1", "basecard.txt: row 5: GroupId: a skill card has -1, any other its call group")]
    [InlineData("callgroup", "NPCID3=0", "callgroup.txt: row 5: NPCID3: an empty place has the unit -1")]
    [InlineData("callgroup", "NPCID2=6", "callgroup.txt: row 5: NPCID2: is not the unit of the card that calls this group")]
    [InlineData("callgroup", "NPCID3=5", "npcdata.txt: row 5: UnitNumber: is not the number of units in the card's call group")]
    [InlineData("npcdata", "IDNPC=4020", "npcdata.txt: row 4020: IDNPC: is the unit in disguise")]
    [InlineData("npcdata", "IDNPC=800", "npcdata.txt: row 800: BigType: 800 to 999 are the players' bases")]
    [InlineData("npcdata", "HPmax=32768", "npcdata.txt: row 5: HPmax: is more than 32767")]
    [InlineData("npcdata", "NormalSkillLv1=2", "npcdata.txt: row 5: NormalSkillLv1: the skill has no such level")]
    [InlineData("npcdata", "IDSkill5=5 SkillLv5=2", "npcdata.txt: row 5: SkillLv5: the skill has no such level")]
    [InlineData("npcdata", "IDDeathSkill=5", "npcdata.txt: row 5: DeathSkillLevel: the skill has no such level")]
    [InlineData("subskill", "AttackDistance=3", "npcdata.txt: row 5: AtkDistance: is not the AttackDistance of the first normal skill")]
    [InlineData("subskill", "CoolDownTime=1", "npcdata.txt: row 5: IDNormalSkill1: cools down")]
    [InlineData("subskill", "IDDamage1=-1", "subskill.txt: row 5: IDDamage1: a skill needs a first state effect")]
    [InlineData("subskill", "BulletName1=", "subskill.txt: row 5: BulletName1: a bullet needs a state effect, and that a bullet")]
    [InlineData("subskill", "BulletName2=bite", "subskill.txt: row 5: BulletName2: a bullet needs a state effect, and that a bullet")]
    public void Rows_that_the_game_cannot_use_are_refused(string table, string change, string fault)
    {
        // The rows lean on each other: card 5 calls group 5, whose two places hold unit 5, whose
        // normal skill 5 at level 1 leads to subskill 5, which has state effect 5 and the bullet
        // "bite". UnitNumber is 2 because the group has two units, and AtkDistance equals
        // AttackDistance because the build compares the two. Whoever changes one cell has to
        // follow it through the other tables.
        var rows = new Dictionary<string, string>
        {
            ["basecard"] = "IDCard=5 BornRange=1 NpcId=5 GroupId=5",
            ["usecard"] = "IDCard=5",
            ["callgroup"] = "IDGroup=5 NPCID1=5 NPCID2=5",
            ["npcdata"] = "IDNPC=5 UnitNumber=2 AtkDistance=2 IDNormalSkill1=5 NormalSkillLv1=1",
            ["skill"] = "IDSkill=5 IDSkillSub0=5",
            ["subskill"] = "IDSkillSub=5 AttackDistance=2 IDDamage1=5 BulletName1=bite",
            ["stateeffect"] = "IDDamage=5",
        };
        foreach (var (name, row) in rows)
            _sources.WriteTable(name, row);

        // The bullet gives no HitType, so the build asks for the oblong template, which has to
        // exist too.
        _sources.Write("others/bullet/bite.json", """{ "type": "BulletLib" }""");
        _sources.Write("allprefabs/other/bullet/bullet_oblong.json", "{}");
        // Shows that the rows are sound before one is spoiled, so that a fault found below comes
        // from the change alone.
        Assert.Empty(_sources.Build());

        // Replaces the table by the same row with the change at its end, where a later cell wins
        // over an earlier one of the same column: "NPCID2=5 NPCID2=6" gives 6. A cell without a
        // value, as in "BulletName1=", clears the column. A change of the id moves the row, which
        // is why some faults name row 10000, 4020 or 800 and not row 5.
        _sources.WriteTable(table, $"{rows[table]} {change}");

        // One spoiled cell may upset several checks, for instance IDCard=10000 also parts the card
        // from its row in usecard, so the line is looked for among any others. Only its start is
        // compared, and the message may go on after it.
        Assert.Contains(_sources.Build(), line => line.StartsWith($"content/exceldata/{fault}"));
    }

    /// <summary>
    /// The second case fails in list 2 because of card 11, which is not open. The third fails in
    /// list 0, where the double 7 leaves seven different cards. The last has numbers where lists
    /// should be, so the fault is about the whole field and gives no index.
    /// </summary>
    [Theory]
    [InlineData("[[1,2,3,4,5,6,7,8],[2,3,4,5,6,7,8,9],[3,4,5,6,7,8,9,10]]", null)]
    [InlineData("[[1,2,3,4,5,6,7,8],[2,3,4,5,6,7,8,9],[3,4,5,6,7,8,9,11]]", "FirstDecks/2: needs 8 different cards that are open")]
    [InlineData("[[1,2,3,4,5,6,7,7],[2,3,4,5,6,7,8,9],[3,4,5,6,7,8,9,10]]", "FirstDecks/0: needs 8 different cards that are open")]
    [InlineData("[1,2,3]", "needs \"FirstDecks\": 3 lists of 8 cards")]
    public void The_first_decks_have_cards_that_a_player_owns(string decks, string? fault)
    {
        // Cards of type 4 are skill cards, which have neither unit nor call group, so the fixture
        // gets by without npcdata and callgroup. Ids 1 to 10 are open and 11 is closed; 11 is the
        // lowest count that gives three lists of eight and one card to refuse.
        var cards = Enumerable.Range(1, 11).ToArray();
        _sources.WriteTable(
            "basecard", Array.ConvertAll(cards, id => $"IDCard={id} CardType=4 SkillId=1 IsOpen={(id == 11 ? 0 : 1)}"));
        _sources.WriteTable("usecard", Array.ConvertAll(cards, id => $"IDCard={id}"));
        // A subskill must have a first state effect, so IDDamage1 and the row in the next table
        // belong together.
        _sources.WriteTable("subskill", "IDSkillSub=1 IDDamage1=1 ActionName=Birth");
        _sources.WriteTable("stateeffect", "IDDamage=1");
        // Two dollar signs make single braces plain JSON, and only double ones put in a value.
        _sources.Write(
            "settings.json", $$"""{ "Version": "1.0.0", "PatchList": {}, "PatchListKey": "key", "FirstDecks": {{decks}} }""");

        var faults = _sources.Build();

        // Needed beside the next check, because `Assert.All` passes on an empty list and would not
        // notice that an expected fault is missing.
        Assert.Equal(fault is null, faults.Count == 0);
        // Each line has to be about the decks, so a fault in the cards or their tables fails the
        // test as well.
        Assert.All(faults, line => Assert.StartsWith($"content/settings.json: {fault}", line));
    }

    [Fact]
    public void Only_a_normal_skill_must_not_cool_down()
    {
        // Both units use skill 7 at level 2, unit 5 as a normal skill and unit 6 in another slot.
        // The same subskill is thus a fault for the first and none for the second.
        _sources.WriteTable("npcdata", "IDNPC=5 IDNormalSkill2=7 NormalSkillLv2=2", "IDNPC=6 IDSkill1=7 SkillLv1=2");
        // Level n of a skill stands in the column IDSkillSub(n-1), so level 2 is read from
        // IDSkillSub1. The first column is left out, as no unit here uses level 1.
        _sources.WriteTable("skill", "IDSkill=7 IDSkillSub1=8");
        _sources.WriteTable("subskill", "IDSkillSub=8 CoolDownTime=1 IDDamage1=1 ActionName=Birth");
        _sources.WriteTable("stateeffect", "IDDamage=1");

        Assert.StartsWith("content/exceldata/npcdata.txt: row 5: IDNormalSkill2: cools down", Assert.Single(_sources.Build()));
    }

    /// <summary>
    /// `thing` picks the one name that is wrong, and the other four then point to something that
    /// exists. As just one fault may come out, each case also shows that the other kinds of name
    /// are found.
    /// </summary>
    [Theory]
    [InlineData("unit", "content/exceldata/callgroup.txt: row 1: NPCID2: there is no unit \"6\"")]
    [InlineData("icon", "content/exceldata/npcdata.txt: row 5: NpcIcon: there is no icon \"archer\"")]
    [InlineData("bullet", "content/others/bullet/slam.json: AttackCreateBulletName: there is no bullet \"ring\"")]
    [InlineData("sound",
        "content/others/animation/bear.json: ExtensionDataList/0/EventList/0/AudioClipNameArr/0: " +
        "there is no audio clip \"roar.wav\"")]
    [InlineData("text", "content/allprefabs/ui/panel.json: children/0/components/0/textID: there is no text \"20002\"")]
    public void Names_of_what_does_not_exist_are_refused(string thing, string fault)
    {
        _sources.WriteTable("npcdata", $"IDNPC=5 NpcIcon={(thing == "icon" ? "archer" : "pikeman")}");
        _sources.WriteTable("callgroup", $"IDGroup=1 NPCID1=5 NPCID2={(thing == "unit" ? 6 : 5)}");
        _sources.Copy("textures/selectbattle/pikeman.png");
        _sources.Copy("audio/growl.wav");
        _sources.Write("allprefabs/other/bullet/bullet_oblong.json", "{}");
        // "Slam" differs from the file name slam.json in its capital, and must be found all the
        // same. The sound bullet creates itself, which saves a second bullet file.
        var bullet = thing == "bullet" ? "ring" : "Slam";
        _sources.Write("others/bullet/slam.json", $$"""{ "type": "BulletLib", "AttackCreateBulletName": "{{bullet}}" }""");
        var sound = thing == "sound" ? "roar" : "growl";
        _sources.Write("others/animation/bear.json", $$"""
            { "type": "AnimExtension", "ExtensionDataList": [{ "EventList": [{ "AudioClipNameArr": ["{{sound}}.wav"] }] }] }
            """);
        // Three lines stand before the rows of a text table: the column names, their types and a
        // line of notes. The only text has the id 20001, so 20002 is the missing one.
        _sources.Write("language/game/text_en.txt", "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n20001\tOK\r\n");
        _sources.Write("allprefabs/ui/panel.json", $$"""
            { "children": [{ "components": [{ "type": "UILabel", "textID": {{(thing == "text" ? 20002 : 20001)}} }] }] }
            """);

        Assert.Equal(fault, Assert.Single(_sources.Build()));
    }

    /// <summary>
    /// Each case writes a single table, so the kind of thing that it names is not there at all. A
    /// check that passed over a name because nothing of its kind was loaded would fail here. What
    /// is looked for depends on the row: unit 5 needs a unit template, but 809 with BigType 4 a
    /// building template. A state effect with CalcType 3 needs a call group with the effect's own
    /// id, and its fault names no column.
    /// </summary>
    [Theory]
    [InlineData("npcdata", "IDNPC=5 PrefabName=pikeman", "row 5: PrefabName: there is no unit template \"pikeman\"")]
    [InlineData("npcdata", "IDNPC=809 BigType=4 PrefabName=flag", "row 809: PrefabName: there is no building template \"flag\"")]
    [InlineData("npcdata", "IDNPC=5 ScriptFile=captain", "row 5: ScriptFile: there is no unit script \"captain\"")]
    [InlineData("npcdata", "IDNPC=5 IDDeathSkill=3", "row 5: IDDeathSkill: there is no skill \"3\"")]
    [InlineData("stateeffect", "IDDamage=5 StatusEffectName=Stars", "row 5: StatusEffectName: there is no effect \"Stars\"")]
    [InlineData("stateeffect", "IDDamage=5 CalcType=3", "row 5: there is no call group \"5\"")]
    [InlineData("armorydata", "ArmoryExID=5", "row 5: ArmoryExID: there is no unit \"5\"")]
    [InlineData("buffmutex", "BuffId=5", "row 5: BuffId: there is no state effect \"5\"")]
    [InlineData("itemdata", "IDItem=5 PrefabName=Marble", "row 5: PrefabName: there is no item template \"Marble\"")]
    [InlineData("skin", "SkinId=5 PrefabName=keep", "row 5: PrefabName: there is no building template \"keep\"")]
    public void A_thing_is_missed_also_where_there_is_none_of_its_kind(string table, string row, string fault)
    {
        _sources.WriteTable(table, row);

        Assert.Equal($"content/exceldata/{table}.txt: {fault}", Assert.Single(_sources.Build()));
    }

    /// <summary>
    /// The template and the row with the id 809 exist in both cases, and only BigType differs. That
    /// the skin finds a row with its id is therefore not enough.
    /// </summary>
    [Theory]
    [InlineData(3, "content/exceldata/skin.txt: row 809: SkinType: a flag needs a row of npcdata with its id and the BigType 4")]
    [InlineData(4, null)]
    public void A_flag_is_no_base(int type, string? fault)
    {
        _sources.Write("allprefabs/building/flag.json", "{}");
        _sources.WriteTable("skin", "SkinId=809 SkinType=1 PrefabName=flag");
        _sources.WriteTable("npcdata", $"IDNPC=809 BigType={type} PrefabName=flag");

        // `SingleOrDefault` gives null for an empty list, which equals a null `fault`, and throws
        // if there are two or more lines. So this one check covers the sound case, the expected
        // fault and any fault too many.
        Assert.Equal(fault, _sources.Build().SingleOrDefault());
    }

    /// <summary>
    /// The name of the template comes from the bullet's fields: without a HitType it is
    /// Bullet_Oblong, a sphere makes it Bullet_Sphere, and BIsRenderMesh adds "_Mesh". The fault
    /// about the mesh still names HitType as its field. Only the plain oblong template exists here,
    /// so the third case passes that check and fails on its script alone.
    /// </summary>
    [Theory]
    [InlineData("\"BIsRenderMesh\": true", "HitType: there is no bullet template \"Bullet_Oblong_Mesh\"")]
    [InlineData("\"HitType\": \"BULLET_HIT_TYPE_SPHERE\"", "HitType: there is no bullet template \"Bullet_Sphere\"")]
    [InlineData("\"ScriptFile\": \"top\"", "ScriptFile: there is no bullet script \"top\"")]
    public void A_bullet_needs_its_template_and_script(string field, string fault)
    {
        _sources.Write("allprefabs/other/bullet/bullet_oblong.json", "{}");
        _sources.Write("others/bullet/arrow.json", $$"""{ "type": "BulletLib", {{field}} }""");

        Assert.Equal($"content/others/bullet/arrow.json: {fault}", Assert.Single(_sources.Build()));
    }

    /// <summary>
    /// The two component types look in different folders, UIScript in lua/game/ui and ScriptTrigger
    /// in lua/game/trigger. A dot in the name stands for a folder, so Battle.Menu is
    /// battle/menu.lua. Both scripts exist in each case, but each in one folder only, so a name
    /// that is right for one type is a fault for the other.
    /// </summary>
    [Theory]
    [InlineData("UIScript", "Battle.Menu", null)]
    [InlineData("UIScript", "Halfway", "there is no panel script \"Halfway\"")]
    [InlineData("ScriptTrigger", "Halfway", null)]
    [InlineData("ScriptTrigger", "Battle.Menu", "there is no trigger script \"Battle.Menu\"")]
    public void Panels_and_triggers_need_their_scripts(string type, string script, string? fault)
    {
        _sources.Write("lua/game/ui/battle/menu.lua", "-- empty");
        _sources.Write("lua/game/trigger/halfway.lua", "-- empty");
        // Lies at the root of the content and not among the templates, so it is the component's
        // type that calls for the script, not the folder.
        _sources.Write("a.json", $$"""{ "components": [{ "type": "{{type}}", "_scriptFile": "{{script}}" }] }""");

        Assert.Equal(fault is null ? [] : [$"content/a.json: components/0/_scriptFile: {fault}"], _sources.Build());
    }

    [Fact]
    public void The_rows_of_a_faulty_table_are_not_missed_one_by_one()
    {
        // "many" is no number, which makes the whole table faulty. The call group needs unit 5
        // from it and the skin needs row 809, yet neither may add a line: otherwise one bad cell
        // would hide among reports from all the tables that refer to this one.
        _sources.WriteTable("npcdata", "IDNPC=5 HPmax=many");
        _sources.WriteTable("callgroup", "IDGroup=1 NPCID1=5");
        _sources.Write("allprefabs/building/flag.json", "{}");
        _sources.WriteTable("skin", "SkinId=809 SkinType=1 PrefabName=flag");

        Assert.StartsWith("content/exceldata/npcdata.txt", Assert.Single(_sources.Build()));
    }

    [Fact]
    public void A_panel_must_not_hold_a_card_icon()
    {
        // The picture exists and the same file serves as an NpcIcon in other tests, so the fault
        // lies in where it is used. The Sprite leaves out the file's extension, and the fault
        // names it.
        _sources.Copy("textures/selectbattle/pikeman.png");
        _sources.Write("allprefabs/ui/panel.json", """
            { "components": [{ "type": "Picture", "Sprite": "/textures/selectbattle/pikeman" }] }
            """);

        var fault = Assert.Single(_sources.Build());
        Assert.StartsWith("content/allprefabs/ui/panel.json: refers to content/textures/selectbattle/pikeman.png", fault);
    }

    [Theory]
    [InlineData("pikeman", null)]
    [InlineData("archer", "content/allprefabs/ui/city/cardstage.json: Table: there is no toy \"pikeman\" for card 5")]
    public void The_cards_screen_has_a_toy_for_each_unit(string toy, string? fault)
    {
        _sources.WriteTable("basecard", "IDCard=5 BornRange=1 NpcId=5 GroupId=5");
        _sources.WriteTable("usecard", "IDCard=5");
        _sources.WriteTable("callgroup", "IDGroup=5 NPCID1=5");
        // The toy's name is the unit's NpcIcon: card 5 leads to unit 5, and its icon "pikeman" has
        // to be the name of a child of "Table". UnitNumber is 1 because the group has a single
        // unit.
        _sources.WriteTable("npcdata", "IDNPC=5 UnitNumber=1 NpcIcon=pikeman");
        _sources.Copy("textures/selectbattle/pikeman.png");
        _sources.Write("allprefabs/ui/city/cardstage.json", $$"""
            { "children": [{ "name": "Table", "children": [{ "name": "{{toy}}" }] }] }
            """);

        Assert.Equal(fault, _sources.Build().SingleOrDefault());
    }

    /// <summary>
    /// The clip has 30 frames, so 0.9 of it is frame 27. A shot at 26 comes before that and one at
    /// 27 does not. With ShootTime1=6 the event at frame 5 no longer counts. Without a bullet the
    /// late shot does not matter, and only the subskill's own fault is left. In the last case the
    /// attack is sound, but the records name a clip "bite" that the template does not have.
    /// </summary>
    [Theory]
    [InlineData("attack:26", "", null)]
    [InlineData("attack:27", "", "content/others/animation/soldier.json: attack: no BulletShootPoint before 0.9 of the clip")]
    [InlineData("attack:5", " ShootTime1=6", "content/others/animation/soldier.json: attack: no BulletShootPoint before 0.9 of the clip")]
    [InlineData("attack:27", " BulletName1=",
        "content/exceldata/subskill.txt: row 8: BulletName1: a bullet needs a state effect, and that a bullet")]
    [InlineData("attack:5 bite:5", "",
        "content/others/animation/soldier.json: there is no clip \"bite\" in content/allprefabs/army/pikeman.json")]
    public void An_attack_fires_before_it_ends(string shots, string skill, string? fault)
    {
        WritePikeman(shots, "IDNormalSkill1=7 NormalSkillLv1=1", "ActionName=attack" + skill);

        Assert.Equal(fault, _sources.Build().SingleOrDefault());
    }

    [Theory]
    [InlineData("IDBornSkill=7 BornSkillLevel=1")]
    [InlineData("IDDeathSkill=7 DeathSkillLevel=1")]
    public void Skills_of_birth_and_death_need_their_clips(string slot)
    {
        // The template has the clip "attack" alone, so "Suicide" is missing whichever slot leads
        // to it. The fault names 8, the id of the subskill that holds the ActionName, and not the
        // 7 that the unit's row gives.
        WritePikeman("attack:5", slot, "ActionName=Suicide");

        Assert.Equal("content/allprefabs/army/pikeman.json: there is no clip \"Suicide\" for skill 8", Assert.Single(_sources.Build()));
    }

    [Fact]
    public void A_producer_needs_its_clip()
    {
        // HPmax=1 only fills the place where the other tests give the unit a skill. Unit 5 then
        // uses none, and the one fault has to come from armorydata.
        WritePikeman("attack:5", "HPmax=1", "ActionName=attack");
        _sources.WriteTable("armorydata", "ArmoryExID=5 ProduceID=5 BuildAnim=Open");

        Assert.StartsWith("content/exceldata/armorydata.txt: row 5: there is no clip \"Open\"", Assert.Single(_sources.Build()));
    }

    /// <summary>
    /// The same mesh hangs at the root in the first case and at a child in the second. Only whether
    /// there is a fault is compared, not its text.
    /// </summary>
    [Theory]
    [InlineData("""{ "model": "/models/disc" }""", true)]
    [InlineData("""{ "children": [{ "model": "/models/disc" }] }""", false)]
    public void The_meshes_of_a_unit_hang_at_its_root(string template, bool isSound)
    {
        _sources.Copy("models/disc.glb");
        _sources.WriteTable("npcdata", "IDNPC=5 PrefabName=pikeman");
        _sources.Write("allprefabs/army/pikeman.json", template);

        Assert.Equal(isSound, _sources.Build().Count == 0);
    }

    [Fact]
    public void All_languages_need_the_letters_of_their_texts_but_English_ones_are_told_once()
    {
        // It has digits and "x" alone.
        _sources.Copy("font/game/font_latin_digits.ttf");
        _sources.Write("project.json", """{ "Fonts": ["/font/game/font_latin_digits"] }""");
        // The font has the digits but neither "y" nor "z". The "y" occurs twice and is reported
        // once, so the expected letters are "yz". The French table has no row 1, and the English
        // letters must not come up again under its name.
        _sources.Write("language/game/text_en.txt", "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n1\t12 yz y\r\n");
        _sources.Write("language/game/text_fr.txt", "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n2\t12 w\r\n");

        // The lists are compared item by item, so the English file has to come first. `Split` cuts
        // off what follows the first " (" in a line.
        Assert.Equal(
            ["content/language/game/text_en.txt: row 1: no font has \"yz\"", "content/language/game/text_fr.txt: row 2: no font has \"w\""],
            _sources.Build().Select(line => line.Split(" (")[0]));
    }

    /// <summary>Unit 5 has one clip of 30 frames, "attack"; skill 7 shoots a bullet.</summary>
    /// <param name="shots">The shoot events of its record, as "clip:frame".</param>
    private void WritePikeman(string shots, string unit, string skill)
    {
        // "attack:5 bite:5" gives two records with one event each. The colon is required: without
        // it there is no `shot[1]`, and the test stops with an index out of range.
        var entries = string.Join(',', shots.Split(' ').Select(shot => shot.Split(':')).Select(shot =>
            $$"""{ "AnimName": "{{shot[0]}}", "EventList": [{ "EventType": "BulletShootPoint", "FireTime": {{shot[1]}} }] }"""));
        _sources.Write("others/animation/soldier.json", $$"""{ "type": "AnimExtension", "ExtensionDataList": [{{entries}}] }""");
        // Brings the two sides of the check together: ClipPlayer says which clips there are, and
        // AgentMonster names the file of records whose AnimName must be among them.
        _sources.Write("allprefabs/army/pikeman.json", """
            { "components": [{ "type": "ClipPlayer", "Clips": ["/attack"] }, { "type": "AgentMonster", "_animExtensionFile": "soldier" }] }
            """);
        _sources.Write("attack.json", """{ "type": "Clip", "length": 1, "frameRate": 30 }""");
        _sources.Write("others/bullet/melee.json", """{ "type": "BulletLib" }""");
        _sources.Write("allprefabs/other/bullet/bullet_oblong.json", "{}");
        _sources.WriteTable("npcdata", $"IDNPC=5 PrefabName=pikeman {unit}");
        _sources.WriteTable("skill", "IDSkill=7 IDSkillSub0=8");
        // The caller's cells stand last so that they can overrule those before them, as "
        // BulletName1=" does with "melee". The same goes for `unit` in npcdata.
        _sources.WriteTable("subskill", $"IDSkillSub=8 IDDamage1=1 BulletName1=melee {skill}");
        _sources.WriteTable("stateeffect", "IDDamage=1");
    }
}
