/*
 * Drives the showroom scene through its buttons and its SceneShowRoom object, and checks
 * animations, hits, buffs, lighting and the saving of item positions. Open runs before each test
 * and gives the editor a temporary folder, which Sweep deletes afterwards. The two saving tests
 * pass that folder to the content builder and compare the built table with the loaded one, so they
 * show that an edit reaches the game's data and changes a single line.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The showroom scene: every unit plays its clips and uses its skills on a dummy.</summary>
public sealed class ShowroomTests : GameBed
{
    /// <summary>
    /// The folder the editor saves to. The builder gets the same path as its "made" argument.
    /// </summary>
    string made = "";

    /// <summary>
    /// Looked up at each use, so it follows the scene that is open now, even after a test has
    /// opened the showroom again.
    /// </summary>
    SceneShowRoom Room => Loop.Scenes.Get<SceneShowRoom>()!;

    [SetUp]
    public void Open()
    {
        EditorFiles.Of(Loop).Folder = made = Directory.CreateTempSubdirectory("made").FullName;
        Gallery.Open("showroom");
        Seconds(0.5f);
    }

    [TearDown]
    public void Sweep() => Directory.Delete(made, recursive: true);

    [Test]
    public void Every_unit_plays_each_clip_and_its_skills_hit_the_dummy()
    {
        var missing = new List<string>();
        // The number of figures before any clip is the baseline for the check at the end that
        // nothing is left behind.
        int skills = 0, seen = Loop.View.Figures.Length;
        for (int n = 0; n < Room.Models.Count; n++)
        {
            var (unit, skin) = (Room.Models.Script, Room.Models.Skin);
            foreach (string clip in Room.ClipNames)
            {
                // Up to nine tries end early once the clip has played and, if it is a skill on
                // enemies, a dummy has felt it. Both flags keep their value from try to try, while
                // isSkill is set anew each time.
                bool isPlayed = false, isFelt = false, isSkill = false;
                // Some attacks miss, and some effects can't be applied to the straw dummy.
                for (int tries = 0; tries < 9 && !(isPlayed && (isFelt || !isSkill)); tries++)
                {
                    // Tries 2, 5 and 8 switch the dummy to model 0, 1 and 0. The target is fetched
                    // after that, so the handlers are added to the current one.
                    if (tries % 3 == 2) Room.Targets.ChangeModel(tries / 3 % 2);
                    var dummy = Room.Targets.GetTarget(!Room.Models.IsBlue);
                    dummy.Get<StageUnitStatus>()!.DamageHPEvent += _ => isFelt = true;
                    dummy.Get<StageBuffHandler>()!.onAddBuffEvent += _ => isFelt = true;
                    Room.Play(clip);
                    var hand = Room.Models.Model.Get<StageAnimationHandler>()!;
                    // The last character of the clip's name is the skill number, so "skill4" asks
                    // for skill 4. It is read only while a skill is playing, since other clips
                    // need not end in a digit.
                    isSkill = hand.CheckPlayingSkill() && unit.GetSkill(clip[^1] - '0').IsEnemyTarget();
                    Loop.Advance(FrameTime);
                    isPlayed |= hand.anim!.IsPlaying(clip);
                    // Lets the skill run out so that late hits still count, but gives up after 600
                    // frames.
                    for (int i = 0; i < 600 && hand.CheckPlayingSkill(); i++) Loop.Advance(FrameTime);
                }
                // A clip that isn't a skill on enemies only has to play.
                if (!isPlayed || isSkill && !isFelt)
                    missing.Add(
                        $"{unit.template} {skin?.ID} {clip}: {(isPlayed ? "reaches nobody" : "is not played")}");
                skills += isSkill ? 1 : 0;
            }
            Assert.That(Faults.Select(fault => $"{fault.Text} {fault.Owner}"), Is.Empty, unit.template);
            Ui.Click("Who/Next");
            Loop.Advance(FrameTime);
        }
        Assert.That(missing, Is.Empty);
        // Puts the first dummy model back and lets effects fade, so that the count can be compared
        // with the one from the start.
        Room.Targets.ChangeModel(0);
        Seconds(6);
        Assert.That(Loop.View.Figures.Length, Is.EqualTo(seen),
            $"left behind: {string.Join(' ', Loop.View.Figures.ToArray().Select(figure => figure.Object))}");
        // Guards against a run in which hardly any clip counts as a skill and the checks above
        // would pass without testing hits.
        Assert.That(skills, Is.GreaterThan(3 * Room.Models.Count));
    }

    [Test]
    public void Every_buff_can_be_added_and_removed_and_leaves_nothing_behind()
    {
        Ui.Click("Who/Next");
        Seconds(1);
        // Counted after the change of unit, because the comparison at the end is made with that
        // same unit.
        int seen = Loop.View.Effects.Length + Loop.View.Figures.Length;
        foreach (var buff in SceneShowRoom.Buffs)
        {
            // Declared inside the loop, so handlers left from earlier buffs set their own
            // variables and can't make this buff pass.
            bool hasCome = false;
            Room.Models.Buffs.onAddBuffEvent += _ => hasCome = true;
            Room.buffEffect(buff.ID);
            Seconds(0.1f);
            Room.removeAllBuff();
            Assert.That((hasCome, Room.Models.Buffs.buffList.Count), Is.EqualTo((true, 0)), $"{buff.ID} {buff.Kind}");
            Assert.That(Faults.Select(fault => $"{fault.Text} {fault.Owner}"), Is.Empty, $"{buff.ID} {buff.Kind}");
        }
        Seconds(4);
        Assert.That(Loop.View.Effects.Length + Loop.View.Figures.Length, Is.EqualTo(seen));
    }

    [Test]
    public void Skill_can_be_shown_without_effects_and_with_the_light_of_a_stage()
    {
        // Counts buffs added to the unit or the dummy. Each Strike adds its handlers again, so
        // after the second one an event may count twice; only zero or more than zero matters.
        int blessed = 0;
        var dummy = Room.Targets.GetTarget(isBlue: false);
        Ui.Click("Effects");
        Strike();
        Assert.That(blessed, Is.Zero);
        Ui.Click("Effects");
        Strike();
        Assert.That(blessed, Is.Positive);

        Room.Hour.Chosen = 9;
        Assert.That(Loop.View.Stages.ToArray().Select(ground => ground.Stage!.Name),
            Is.EqualTo(new[] { "showroom@stage_9" }));
        Room.Hour.Chosen = 0;
        Assert.That(Loop.View.Stages[0].Stage!.Name, Is.EqualTo("showroom"));

        void Strike()
        {
            foreach (var unit in (SceneObject[])[Room.Models.Model, dummy])
                unit.Get<StageBuffHandler>()!.onAddBuffEvent += _ => blessed++;
            Ui.Click("Clips/Content/skill4");
            Seconds(3);
        }
    }

    [Test]
    public void Moved_item_has_its_new_position_in_the_next_battle()
    {
        string before = Loop.Assets.Text("tables/item_transfrom.json")!;
        Gallery.Settings.Add("unit=58");
        Gallery.Open();
        Seconds(0.1f);
        Gallery.Open("showroom");
        Seconds(0.3f);
        Ui.Click("Tabs/Weapons");
        Seconds(0.3f);
        // Tab moves on from the X field, and the value typed there arrives as postionY. The comma
        // is read as a decimal sign, so "0,2" is saved as 0.2.
        Ui.Click("MAKING_X/Input");
        Ui.Press(Key.Tab);
        Ui.Press(Key.All);
        Ui.Type("0,2");
        Ui.Press(Key.Enter);
        Ui.Click("SaveItem");
        Seconds(0.3f);
        PopupManager.Instance.ClosePopup();
        // The first click takes the weapon away, the second one gives it back.
        foreach (bool isArmed in (bool[])[false, true])
        {
            Ui.Click($"ItemSelect/Content/Item{Room.Models.Script.default_item}");
            Seconds(0.1f);
            Assert.That(Room.Models.Model.FindBelow("w001") != null, Is.EqualTo(isArmed));
        }

        string content = FolderFiles.Find("content");
        var built = new Fablemarch.Content.Builder(content, Fablemarch.Content.Checks.Assets.Of(content), made: made);
        Assert.That(built.Faults.All.Concat(built.Made.LeftOut), Is.Empty);
        string[] was = before.Split('\n'), now = built.Output.Files["tables/item_transfrom.json"].Split('\n');
        // Single throws unless exactly one pair of lines differs, which shows that the other items
        // kept their positions.
        string changed = was.Zip(now).Single(lines => lines.First != lines.Second).Second;
        Assert.That(changed, Does.Contain("\"hero_id\":58,").And.Contain("\"postionY\":0.2,"));

        Gallery.Settings.Add("lineup=2,7,53,58,42");
        Gallery.Open("battle");
        Seconds(5);
        // Empty places in the lineup are skipped. A hero without "w001" gives null, which never
        // equals 0.2, so only the hero with the moved weapon may remain.
        var grips = BattleContext.Heroes.heros.Where(hero => hero != null)
            .Select(hero => (hero!.Name, hero.FindBelow("w001")?.Transform.LocalPosition.Y)).ToList();
        Assert.That(grips.Where(grip => grip.Item2 == 0.2f).Select(grip => grip.Name),
            Is.EqualTo(new[] { "annebonny" }));
    }

    [Test]
    public void Moved_glow_is_saved_for_its_item_only()
    {
        Ui.Click("Tabs/Weapons"); // Only Siegfried can use the selected sword.
        Seconds(0.3f);
        for (int i = 0; i < 2; i++) Ui.Click("MAKING_X/More");
        Ui.Click("SaveItem");
        string content = FolderFiles.Find("content");
        string[] was = Loop.Assets.Text("tables/item_effect_transfrom.json")!.Split('\n');
        string[] now = new Fablemarch.Content.Builder(content, Fablemarch.Content.Checks.Assets.Of(content),
            made: made).Output.Files["tables/item_effect_transfrom.json"].Split('\n');
        // As above, exactly one line may differ. After the two clicks it must hold 0.1 for
        // right_postion_x, beside the name of the effect and its bone.
        string changed = was.Zip(now).Single(lines => lines.First != lines.Second).Second;
        Assert.That(changed,
            Does.Contain("\"right_postion_x\":0.1,").And.Contain(
                "\"right_effect_name\":\"fx_weapon_glow\"").And.Contain("\"right_bone_name\":\"Bip001 R Hand\""));
    }
}
