/*
 * Checks the parts that prepare and furnish a stage: the text form of a lineup, the counts of
 * sections and waves, the supply box, the starting places, the map names and the scenery of each
 * section. The tests first write the state that the code under test reads, such as Builder.save or
 * the SelectedBattle of GameMaster, and then look at the result. The scenery tests build a small
 * tree of objects by hand, add the managing component to its root and let time pass with Seconds,
 * because hiding, falling and swinging happen over frames.
 */
namespace Fablemarch.Game.Tests;

public sealed class StageBuilderTests : BattleBed
{
    static MapSettingManager Builder => BattleContext.MapSettings;

    [Test]
    public void Lineup_is_converted_to_text_and_back()
    {
        HeroInfo[] heroes = [new() { id = 2, skin = 12, spray = 3, r = 40, t = 7, s = 1, i = 20, m0 = 1, m4 = 5 },
            new() { id = 7, r = 1 }];
        string text = Builder.GetHeroInfoToString([.. heroes]);
        // A hero takes twelve values: id, skin, spray, r, t, s, i and five from m0 to m4, where
        // unset ones become 0. The thirteenth value, 7, is already the id of the second hero, so
        // only the count of values separates heroes.
        Assert.That(text, Does.StartWith("2,12,3,40,7,1,20,1,0,0,0,5,7,"));
        Assert.That(Builder.GetStringToHeroInfo([text]), Is.EqualTo(heroes));
        // Here each value is a parameter of its own, so the reader has to group a flat list by
        // twelve instead of splitting one text.
        Assert.That(Builder.GetStringToHeroInfo(CommandParameters.Read(text.Split(','))), Is.EqualTo(heroes),
            "the format of a log");
        // Empty text is a lineup without heroes, but three values can't fill the twelve of a hero
        // and must throw instead of giving half a hero.
        Assert.That(Builder.GetStringToHeroInfo([""]), Is.Empty);
        Assert.Throws<FormatException>(() => Builder.GetStringToHeroInfo(["1,2,3"]));
    }

    [Test]
    public void Number_of_sections_comes_from_the_map_and_of_waves_from_the_last_monster()
    {
        var map =
            new MapJsonManager.SaveFileClass { S = new() { SS = 2, ES = 6, WC = 5 }, P = [new() { S = 1, WN = 7 }] };
        // The map says 5 in WC and its only monster has WN 7. Without waves the 5 must survive;
        // with waves the 7 of the monster must replace it.
        Builder.setStageInfo(map, map.S, isWave: false);
        Assert.That(Builder.stage!.WC, Is.EqualTo(5));
        Builder.setStageInfo(map, map.S, isWave: true);
        Assert.That(Builder.stage.WC, Is.EqualTo(7));
    }

    [Test]
    public void Only_one_supply_box_exists_at_a_time()
    {
        Builder.save = new() { SL = [new() { PX = 8, PZ = 4 }] };
        Builder.CreateSupplyBox();
        Seconds(1);
        // The first box still stands at this moment, so this call must add nothing.
        Builder.CreateSupplyBox();
        Seconds(1);
        var boxes = Teams.getAll(true, []);
        Assert.That(boxes, Has.Count.EqualTo(1));
        Assert.That((boxes[0].Transform.Position.X, boxes[0].Transform.Position.Z), Is.EqualTo((8f, 4f)));
    }

    /// <summary>
    /// The cases fit 5 columns along X and 7 rows along Z, 1.3 apart. Cell 17 is the middle of 35
    /// cells and lies at the origin; cell 0 is 2 * 1.3 = 2.6 and 3 * 1.3 = 3.9 away from it, and
    /// cell 34 is its mirror image.
    /// </summary>
    [TestCase(17, 0, 0)]
    [TestCase(0, 2.6f, 3.9f)]
    [TestCase(34, -2.6f, -3.9f)]
    public void Formation_is_a_grid(int cell, float x, float z)
    {
        var place = new WorldSettingManager().GetHeroPosition(cell, isBlue: true, isCorrection: false);
        // Multiples of 1.3 aren't exact as floats, so the differences in X and Z together may
        // reach almost 0.001.
        Assert.That((place.X, place.Z),
            Is.EqualTo((x, z))
                .Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.001f));
    }

    /// <summary>
    /// Here cells are 2 apart and five of them share an X. Cell 12 has 12 / 5 = 2, so X = -6 + 2 *
    /// 2 = -2, and 12 % 5 = 2, so Z = 4 - 2 * 2 = 0.
    /// </summary>
    [TestCase(12, -2, 0)]
    [TestCase(0, -6, 4)]
    [TestCase(34, 6, -4)]
    public void Defence_in_a_conquest_begins_around_the_middle_of_the_field(int cell, float x, float z)
    {
        var place = new ConquestDefenceSettingManager().GetHeroPosition(cell, isBlue: true, isCorrection: false);
        Assert.That((place.X, place.Z), Is.EqualTo((x, z)));
    }

    [Test]
    public void Each_challenge_has_its_own_map()
    {
        var master = GameMaster.Instance;
        master.SelectedBattle.StageID = 12;
        master.SelectedBattle.StageNow = 3;
        master.SelectedBattle.IsChallenge = false;
        var world = new WorldSettingManager();
        Assert.That(world.GetMapFileName(), Is.EqualTo("12-3"));
        (master.SelectedBattle.StageNow, master.SelectedBattle.IsChallenge) = (2, true);
        // The same object must now give another name, so the selection has to be read at each call
        // and not once at construction.
        Assert.That(world.GetMapFileName(), Is.EqualTo("12-challenge_2"));
    }

    [Test]
    public void Scenery_is_visible_only_near_the_heroes()
    {
        var stage = new SceneObject("stage_1_things");
        var things = Enumerable.Range(0, 8).Select(section => new SceneObject($"hut_{section}_left", stage)).ToList();
        // This object isn't a child of the stage, yet it must be hidden and shown like the others.
        // The hut without a number belongs to no section and must stay visible throughout.
        things.Add(new SceneObject("stage_1_ef3"));
        things.Add(new SceneObject("hut_old", stage));
        var map = stage.Add<WorldMapSettingManager>();
        // The component hides the numbered things in its first frames, so time must pass before
        // the first check.
        Seconds(0.1f);
        Assert.That(Shown(), Is.EqualTo("hut_old"));
        map.SetStartSection(2);
        // Start section 2 shows the sections from 2 - 1 = 1 to 2 + 2 = 4.
        Assert.That(Shown(), Is.EqualTo("hut_1_left hut_2_left hut_3_left hut_4_left stage_1_ef3 hut_old"));
        map.TurnOnAfterSection(2);
        map.TurnOffBeforeSection(3);
        // The two calls together light section 6 and hide section 1, while section 5 stays dark.
        Assert.That(Shown(), Is.EqualTo("hut_2_left hut_3_left hut_4_left hut_6_left stage_1_ef3 hut_old"));

        string Shown() => string.Join(' ', things.Where(thing => thing.Active).Select(thing => thing.Name));
    }

    [Test]
    public void Two_pillars_knock_down_the_units_below_them()
    {
        var stage = new SceneObject("Direction");
        foreach (float x in (float[])[8, 16])
        {
            var pillar = new SceneObject("Pillar", stage);
            (pillar.Transform.Position, pillar.Transform.Euler) = (new(x, 0, 14), new(0, 90, 0));
            var direction = pillar.Add<WorldStageDirectionObject>();
            direction.directionType = WorldStageDirectionManager.DIRECTION_TYPE.PILLAR;
            direction.sectionNo = 2;
            direction.delayTime = 2;
        }
        var scenery = stage.Add<WorldStageDirectionManager>();
        // The first two units stand on the X of a pillar, 7 in front of it. The third stands
        // between both pillars and must not be hit.
        SceneObject[] units = [Place(1003, isBlue: false, 8, 7), Place(1003, isBlue: false, 16, 7),
            Place(1003, isBlue: false, 12, 7)];
        scenery.Start(scenery.SetWorldSectionDirection());
        Seconds(0.2f);
        scenery.StartWorldSectionDirection(1);
        // Four seconds are longer than the pillars need after their own section starts, so a wrong
        // reaction to section 1 would show here.
        Seconds(4);
        Assert.That(Down(), Is.EqualTo((false, false, false)), "this is another section");
        scenery.StartWorldSectionDirection(2);
        // The hit must come between 3.1 and 3.5 s after the start of the section. With a delay of
        // 2 s, the fall itself thus takes 1.1 to 1.5 s.
        Seconds(3.1f);
        Assert.That(Down(), Is.EqualTo((false, false, false)), "the pillars are still falling");
        Seconds(0.4f);
        Assert.That(Down(), Is.EqualTo((true, true, false)));
        var tower = stage.Children[0].GetBelow<Figure>()!;
        // The pillar stands at Z 14 and the unit at Z 7. A point 8 up the pillar has Z 14 while it
        // is upright, so a value from 4 to 8 proves that it fell towards the unit.
        Assert.That(tower.At("hips", new(0, 8, 0)).Z, Is.InRange(4f, 8f), "the pillar lies on the unit that it hit");

        (bool, bool, bool) Down() => (IsDown(units[0]), IsDown(units[1]), IsDown(units[2]));
        static bool IsDown(SceneObject unit) =>
            unit.Get<StageAnimationHandler>()!.GetNowState() == ActorState.KNOCKDOWN;
    }

    [Test]
    public void Monster_on_a_vine_swings_past_once_for_each_start_of_its_section()
    {
        var stage = new SceneObject("Direction");
        var vine = new SceneObject("Vine", stage).Add<WorldStageDirectionObject>();
        (vine.directionType, vine.sectionNo) = (WorldStageDirectionManager.DIRECTION_TYPE.VINE, 2);
        var scenery = stage.Add<WorldStageDirectionManager>();
        scenery.Start(scenery.SetWorldSectionDirection());
        Seconds(0.2f);
        scenery.StartWorldSectionDirection(2);
        var seen = new List<bool>();
        // The pauses add up to checks at 2.9, 3.1, 9.9 and 10.1 s. The vine must therefore appear
        // about 3 s after the start of the section and vanish about 7 s later.
        foreach (float pause in (float[])[2.9f, 0.2f, 6.8f, 0.2f])
        {
            Seconds(pause);
            seen.Add(vine.mainObj!.ActiveInScene);
        }
        Assert.That((seen, vine.mainObj!.Find("Monster")!.Get<Figure>()!.Model?.Name),
            Is.EqualTo((new[] { false, true, true, false }, "Briar Swinger")));
    }
}
