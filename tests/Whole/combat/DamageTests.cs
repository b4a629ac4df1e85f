/*
 * Measures what a hit takes from a unit's hit points, and what else follows from it: floating
 * numbers, stolen life, the report of a death, allocated memory. Most tests stand units up in the
 * battle of the base class, give them states made from effect strings, shoot, and compare hit
 * points before and after. Strike plays one whole blow in one frame; Shoot hands back the flying
 * bullet where a test has to act before it lands. Stand waits for the birth to end, so a unit can
 * be struck as soon as it is returned.
 */
namespace Whole.Tests;

public sealed class DamageTests : ShootingRange
{
    private const int Human = 0, Machine = 1, Monster = 2, Building = 3;

    /// <summary>
    /// Shares add up before they multiply: 10:50% and 23:50% make the factor 2, not 2.25. Kinds 23,
    /// 25, 27 and 15 of the attacker go by the kind of the target, so against a building 15:300%
    /// alone counts, 100 × 4. Kinds 24, 26, 28 and 16 of the target go by the kind of the attacker
    /// in the same way. Defence may push a blow down to 1 but not to nothing; 505 and 503 work
    /// apart from that bound.
    /// </summary>
    [Theory]
    [InlineData("", Human, "", Human, 100)]
    [InlineData("2:20% 10:30 10:50%", Human, "", Human, 225)] // (120 + 30) × 1.5
    [InlineData("10:50% 23:10 23:50%", Human, "", Human, 220)] // 110 × 2
    [InlineData("23:50% 25:100% 27:200% 15:300%", Human, "", Monster, 200)]
    [InlineData("23:50% 25:100% 27:200% 15:300%", Human, "", Machine, 300)]
    [InlineData("23:50% 25:100% 27:200% 15:300%", Human, "", Building, 400)]
    [InlineData("", Human, "11:-10 11:-20% 24:-30%", Human, 40)] // 100 × 0.5 - 10
    [InlineData("", Monster, "24:-10% 26:-20% 28:-30% 16:-40%", Human, 80)]
    [InlineData("", Machine, "24:-10% 26:-20% 28:-30% 16:-40%", Human, 70)]
    [InlineData("", Building, "24:-10% 26:-20% 28:-30% 16:-40%", Human, 60)]
    [InlineData("29:20 10:100%", Human, "11:-50%", Human, 10)] // fixed damage knows no bonus
    [InlineData("30:5% 10:100%", Human, "", Human, 300)] // (100 + 50) × 2
    [InlineData("2:-200%", Human, "", Human, 1)]
    [InlineData("", Human, "11:-500", Human, 1)]
    [InlineData("", Human, "505:1", Human, 0)]
    [InlineData("", Human, "503:30", Human, 70)]
    public void A_blow_takes_what_attack_bonuses_and_defences_leave(
        string attackerEffects, int attackerKind, string targetEffects, int targetKind, float expected)
    {
        var attacker = Stand(0, 0, 0, Npc(("BigType", attackerKind), Look(attackerKind)));
        var target = Stand(1, 0, 3, Npc(("BigType", targetKind), Look(targetKind)));
        // An empty string still adds a state, one without effects, so all rows take the same path.
        attacker.AddState(State(attackerEffects));
        target.AddState(State(targetEffects));

        Assert.Equal(expected, Strike(attacker, target));

        // A building needs another prefab; the other three kinds share the pikeman.
        static (string, object) Look(int kind) => ("PrefabName", kind == Building ? "palisade" : "pikeman");
    }

    /// <summary>
    /// Here the attacker strikes by its own skill, as the moment within its clip is what counts. A
    /// shield of 500 swallows the blow of 100 whole, and the text is then a word, not 0.
    /// </summary>
    [Theory]
    [InlineData("11:-10 11:-20%", "70")] // 100 × 0.8 - 10
    [InlineData("503:500", "Miss")]
    public void The_number_of_a_blow_shows_within_a_step_of_the_shoot_frame(string targetEffects, string expected)
    {
        const float shootFrame = 12 / 30f; // seconds into the pikeman's clip
        // The target and its state come first, because the attacker begins to strike by itself
        // once it is born.
        var target = Stand(1, 0, 1.5f);
        target.AddState(State(targetEffects));
        var attacker = Stand(0, 0, 0, Npc(("IDNormalSkill1", 101)));
        var clip = attacker.AnimManager.GetAnimationState("Attack")!;

        // Stops while the clip is still before the shoot frame but the next step will reach it.
        // The text must be absent now and present two frames later.
        Until(() => clip.Time + Clock.StepLength >= shootFrame, "the last step before the shoot frame", 3);
        Assert.Empty(FloatingTexts());

        Frame();
        Assert.True(clip.Time >= shootFrame);
        Frame();
        Assert.Equal([expected], FloatingTexts());

        static IEnumerable<string> FloatingTexts()
        {
            // Other labels hang below the same root; those of a blow are known by the UIHUDFloat
            // on their parent node.
            var labels = new List<Label>();
            RootUIHUD.go!.GetAllBelow(labels);
            return labels.Where(label => label.Node.Parent!.Get<UIHUDFloat>() is not null).Select(label => label.Text);
        }
    }

    /// <summary>
    /// Plain hits stand between the hits with a state, so a bonus or malus that stayed on either
    /// unit would show in the next number.
    /// </summary>
    [Fact]
    public void The_state_of_a_hit_counts_for_that_hit_alone()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 2);
        int[] states = [13, PlainHit, 15, PlainHit];

        Assert.Equal([200, 100, 20, 100], [.. states.Select(state => Strike(attacker, target, state))]);
    }

    /// <summary>
    /// The hit with state 15 gets its 20 through and uses up none of the eight. The effect 402:5
    /// then takes five, 8 - 5 = 3, so three blows are turned and the fourth takes 100.
    /// </summary>
    [Fact]
    public void Plating_turns_eight_blows_but_no_embers_and_an_effect_can_strip_it()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 2);
        target.AddState(16);

        Assert.Equal(20, Strike(attacker, target, 15));
        target.AddState(State("402:5"));

        Assert.Equal([0, 0, 0, 100], [.. Enumerable.Range(0, 4).Select(_ => Strike(attacker, target))]);
        // Advances the attributes by hand, so that the used-up state is gone before the check.
        Tick(target);
        Assert.False(target.IsHaveState(16));
    }

    /// <summary>
    /// The first blow leaves 150 - 100 = 50 of the varnish, the second gets 100 - 50 = 50 through,
    /// hence 950.
    /// </summary>
    [Fact]
    public void Varnish_takes_150_and_goes_with_all_that_it_gave()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 2);
        target.AddState(22);

        Assert.Equal(0, Strike(attacker, target));
        Strike(attacker, target);
        Tick(target);

        Assert.Equal((950, 1000), (target.HP, target.MaxHP));
        Assert.False(target.IsHaveStatus(StatusType.GoodStatusBaTi));
    }

    /// <summary>
    /// The shield of 150 stops the first blow whole, so nothing is stolen. Of the second 50 get
    /// through, and 40% of that lifts the attacker from 500 to 520.
    /// </summary>
    [Fact]
    public void Life_is_stolen_from_what_gets_through_and_only_by_the_living()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 6);
        attacker.AddState(State("20:40%"));
        attacker.HP = 500;
        target.AddState(State("503:150"));

        Strike(attacker, target);
        Strike(attacker, target);
        Assert.Equal(520, attacker.HP, 2);

        // The arrow must be in the air before its shooter is killed. It still takes 100 from the
        // 950 that are left, but the dead attacker stays at 0.
        var arrow = Shoot(attacker, target, "arrow");
        Kill(attacker);
        StepsOf(arrow);
        Assert.Equal((0, 850), (attacker.HP, target.HP));
    }

    /// <summary>
    /// With an attack of 22 the hits are 22 × 1.15, 1.3, 1.45 and 1.6. The fifth equals the fourth,
    /// so the growth ends at 60%.
    /// </summary>
    [Fact]
    public void The_beam_of_a_lighthouse_hurts_more_with_every_hit()
    {
        var target = Stand(1, 0, 4);
        // Spawn does not wait for the birth as Stand does, so the counting starts before the first
        // hit.
        Battle.Spawn(0, Card(134, attack: 22), 0, 0);

        var hits = new List<float>();
        while (hits.Count < 5)
        {
            var before = target.HP;
            Until(() => target.HP < before, "the next hit", 5);
            hits.Add(MathF.Round(before - target.HP, 1));
        }

        Assert.Equal([25.3f, 28.6f, 31.9f, 35.2f, 35.2f], hits);
    }

    [Fact]
    public void A_skill_hurts_a_base_less_than_a_soldier_and_spares_friends()
    {
        // Sets the attack to 260 before the first Stand starts the battle; the foe then loses
        // exactly that, 1000 - 260 = 740.
        Own.Row("npcdata", 1, like: 1, ("AtkValue", 260));
        var foe = Stand(1, 0, 0);
        var friend = Stand(0, -1.5f, 0);
        var stockade = Stand(1, 0, 3, 801);

        Battle.Cast(0, 141, 0, 0);
        Run(3);

        Assert.Equal((740, 1000, 3896), (foe.HP, friend.HP, MathF.Round(stockade.HP)));
    }

    /// <summary>
    /// The report carries the full 100 of the blow, not the 30 hit points that were left.
    /// Assert.Single also fails if the death is told twice.
    /// </summary>
    [Fact]
    public void A_killing_hit_is_reported_with_its_maker_and_its_kind_of_death()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 2);
        var targetId = target.UnitId;
        target.HP = 30;

        Shoot(attacker, target, "glare");
        Frame();

        var report = KillUnit.Read(ByteBuffer.CreateByteBuffer(Assert.Single(Battle.Sent, message => message.Id == 10003).Body));
        Assert.Equal(new KillUnit(1, DeathType.Burn, false, targetId, 0, attacker.UnitId, PlainHit, 100, 0, 2, Hits: 1), report);
        Assert.False(target.IsAlive);
    }

    /// <summary>
    /// A hit of 100 that would kill leaves a remainder instead, 6 for the dummy and 78 for 801,
    /// even if the unit had less before: 3 becomes 6. A hit that does not kill is left as it is, so
    /// 150 - 100 = 50 stays below 78.
    /// </summary>
    [Theory]
    [InlineData(Dummy, 50, 6)]
    [InlineData(Dummy, 3, 6)]
    [InlineData(801, 80, 78)]
    [InlineData(801, 150, 50)]
    public void In_a_replay_nobody_dies_of_a_hit(int npcId, float hp, float expected)
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 4, npcId);
        var blow = Shoot(attacker, target, "melee");
        // Shoot runs no step after firing, so the hit points can still be set before the blow
        // lands.
        target.HP = hp;

        // The pretence covers the hit alone; birth and loading run as in a live battle.
        TestReplay.Pretend(true);
        blow.HitUnit(target);
        TestReplay.Pretend(false);

        Assert.Equal(expected, target.HP);
    }

    /// <summary>
    /// Fires the same seven bullets again and again and counts the bytes that this thread
    /// allocates. The first nine rounds may allocate while pools and buffers grow; the last three
    /// must not allocate a single byte.
    /// </summary>
    [Fact]
    public void Shooting_and_all_that_it_brings_makes_no_garbage()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 5, Npc(("HPmax", 30000)));

        // States of its own, without icons.
        (string Bullet, int State)[] volley =
        [
            ("melee", 13), ("stone", PlainHit), ("slam", PlainHit), ("tune", 11),
            ("arrow", State("11:15%", time: 3, ("OverLayer", 4), ("CalcType", 0))),
            ("ball", State("11:15% 9:-50%", time: 2)),
            ("note", State("503:20 502:1 1:100", time: 2)),
        ];
        foreach (var (bullet, state) in volley)
        {
            Shoot(attacker, target, bullet, state);
            Run(2); // its effects are loaded
        }

        // Made once and cleared before each use, so the test's own objects do not count as
        // garbage.
        var slots = volley.Select(_ => new AttackBullet()).ToArray();
        Battle.NotesSent = false;

        for (var round = 0; round < 12; round++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Volley();
            var garbage = GC.GetAllocatedBytesForCurrentThread() - before;
            Assert.True(round < 9 || garbage == 0, $"{garbage} bytes in round {round}");
            // Outside the measured stretch, and longer than the states of 2 and 3 seconds last, so
            // each round starts alike.
            Run(10); // states, numbers and effects end
        }

        // Guards the test itself: at least 5000 lost shows that the volleys did hit, and at least
        // 1 left that the target lived through all rounds.
        Assert.InRange(target.HP, 1, 25000);

        // Units and projectiles alone: the panels' scripts are not held to this.
        void Volley()
        {
            for (var i = 0; i < slots.Length; i++)
            {
                slots[i].Clear();
                AirBulletPool.CreateBullet(attacker, target, target.UnitId, volley[i].Bullet, volley[i].State, 101, false, slots[i]);
                slots[i].Fire();
            }

            // 150 steps of a thirtieth make 5 seconds, time for the bullets to arrive. The slow
            // update runs on each fifteenth step, ten times in all.
            for (var step = 0; step < 150; step++)
            {
                TsTime.Update();
                LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30);
                if (step % 15 == 0)
                    LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_495);

                Contacts.Pass();
            }
        }
    }
}
