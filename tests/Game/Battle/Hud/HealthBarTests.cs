/*
 * Checks what marks a unit on the battlefield: the bar above its head, the warning face, the boss
 * bar at the top, the ring and the shadow. Some tests drive a bare HPBar or BossBar copied from
 * its template. The others place a unit, let Gauge create its gauge and then report health or time
 * through HeroStateManager. TurnOnHP comes before the health updates, and a wait follows wherever
 * the display lags behind the state.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Health bars, ground rings and shadows of units.</summary>
public sealed class HealthBarTests : BattleBed
{
    const int Joan = 3, Yeti = 7, Oven = 1004;

    /// <summary>
    /// The full bar is 65 wide, so half the health gives 32.5. The end piece is shown only between
    /// empty and full.
    /// </summary>
    [TestCase(1000, 1000, 65, false)]
    [TestCase(500, 1000, 32.5f, true)]
    [TestCase(0, 1000, 0, false)]
    public void Health_bar_shows_the_remaining_share(int current, int most, float width, bool hasEnd)
    {
        var bar = Resources.Load<SceneObject>("HPBar")!.Copy().Get<HPBar>()!;
        bar.UpdateHP(current, most);
        Assert.That((bar.lifeImage!.Rect.Size.X, bar.lifeEndImage!.Enabled), Is.EqualTo((width, hasEnd)));
    }

    [Test]
    public void Lost_health_stays_pale_for_a_moment()
    {
        var bar = Resources.Load<SceneObject>("HPBar")!.Copy().Get<HPBar>()!;
        bar.UpdateHP(100, 100);
        bar.UpdateHP(60, 100);
        Seconds(0.2f);
        // Of 65 units, the lost 40 percent are 26. This pale part keeps its whole width at first
        // and is gone 0.8 seconds after the hit.
        Assert.That(bar.lifeEndImage!.Rect.Size.X, Is.EqualTo(26).Within(0.01f));
        Seconds(0.6f);
        Assert.That(bar.lifeEndImage.Rect.Size.X, Is.Zero);
    }

    [Test]
    public void Health_bar_shows_the_rank_of_an_opponent_and_the_race_of_a_boss()
    {
        var own = Gauge(Place(Joan, true, 4, 7, rank: 12), HeroStateManager.HP_GAUGE_TYPE.LEAGUE);
        var foe = Gauge(Place(Joan, false, 20, 7, rank: 12), HeroStateManager.HP_GAUGE_TYPE.LEAGUE);
        // Both heroes have rank 12, but only the opponent's is displayed. The fill also depends on
        // the side: sprite 1 for the own hero, 2 for the foe.
        Assert.That((own.levelImg!.Object.Active, foe.levelImg!.Object.Active, foe.levelText!.Text),
            Is.EqualTo((false, true, "12")));
        Assert.That((own.hpBar!.lifeImage!.Sprite, foe.hpBar!.lifeImage!.Sprite),
            Is.EqualTo((own.hpBar.lifeSprites[1], foe.hpBar.lifeSprites[2])));
        var boss = Gauge(Place(Oven, false, 20, 9), HeroStateManager.HP_GAUGE_TYPE.BOSS);
        Assert.That((boss.bossImg!.Object.Active, boss.bossImg.Color), Is.EqualTo((true, boss.greenBoss)));
    }

    [Test]
    public void Only_hostile_bosses_that_nobody_has_summoned_have_a_bar_at_the_top()
    {
        var foe = Place(Joan, false, 20, 7);
        // In order: a hostile boss, a boss on the own side, an ordinary hostile hero and a boss
        // summoned by that hero. Each of the last three misses one condition for the bar.
        SceneObject[] units = [Place(Oven, false, 20, 9), Place(Oven, true, 4, 9), foe,
            Field.placementmanager.InitSummonObject(Oven, new(18, 0, 5), Quaternion.Identity, foe, foe)!];
        Seconds(FrameTime);
        // A unit without a HeroStateManager counts as having no bar.
        Assert.That(units.Select(unit => unit.Get<HeroStateManager>()?.HasBossBar == true),
            Is.EqualTo(new[] { true, false, false, false }));
    }

    [Test]
    public void Bar_at_the_top_follows_damage_and_healing()
    {
        var boss = Place(Oven, false, 20, 9).Get<StageUnitStatus>()!;
        // The template's bar may be inactive, so hidden children are searched too.
        var bar =
            Loop.Assets.Load<SceneObject>("templates/battle/hud/boss")!.Copy().GetBelow<BossBar>(hiddenToo: true)!;
        bar.Show(boss);
        string full = bar.Share.Text;
        boss.updateCurrentHP(boss.GetBaseHP() / 2);
        Seconds(FrameTime);
        Assert.That(bar.Share.Text, Is.Not.EqualTo(full));
        // Healing by the whole base health is more than what is missing, and the text must come
        // back to the full share, not go beyond it.
        boss.SendHealing(boss.GetBaseHP());
        Seconds(FrameTime);
        Assert.That(bar.Share.Text, Is.EqualTo(full));
    }

    /// <summary>
    /// Whole seconds are cut, not rounded: 3.7 reads "3". Below one second tenths appear, cut as
    /// well, so 0.96 reads "0.9".
    /// </summary>
    [TestCase(3.7f, "3")]
    [TestCase(1, "1")]
    [TestCase(0.96f, "0.9")]
    [TestCase(0.45f, "0.4")]
    public void Summoned_unit_shows_its_remaining_seconds(float seconds, string shown)
    {
        var unit = Place(Joan, true, 4, 7);
        var gauge = Gauge(unit, HeroStateManager.HP_GAUGE_TYPE.SUMMON);
        unit.Get<HeroStateManager>()!.UpdateTimer(seconds);
        // A summoned unit has a timer instead of a health bar, so hpBar stays null.
        Assert.That((gauge.summonTimer!.GetBelow<Label>(hiddenToo: true)!.Text, gauge.hpBar),
            Is.EqualTo((shown, (HPBar?)null)));
    }

    /// <summary>
    /// The limit lies between 29 and 31 percent. Zero health is no danger but death, and foes get
    /// no face however weak they are.
    /// </summary>
    [TestCase(true, 0.29f, true)]
    [TestCase(true, 0.31f, false)]
    [TestCase(true, 0, false)]
    [TestCase(false, 0.1f, false)]
    public void Only_a_hero_in_danger_shows_a_face_above_everything(bool isBlue, float left, bool isShown)
    {
        var unit = Place(Joan, isBlue, 12, 7);
        var gauge = Gauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
        var state = unit.Get<HeroStateManager>()!;
        state.TurnOnHP();
        // The hero first drops to 10 percent, then the tested value replaces it before any time
        // passes, so only the last value may count.
        state.UpdateHP(100, 1000);
        state.UpdateHP((int)(left * 1000), 1000);
        Seconds(0.5f);
        var danger = gauge.Object.Part("Danger");
        // In danger the health bar itself is moved below the Danger object, so that it is drawn
        // with the face; otherwise it stays elsewhere.
        Assert.That((danger.Active, gauge.hpBar!.Object.Parent == danger), Is.EqualTo((isShown, isShown)));
        BattleContext.Controller!.isOver = true;
        Seconds(0.1f);
        Assert.That(danger.Active, Is.False, "after the battle no hero is in danger");
    }

    [TestCase(0.29f, 0.31f, true)]
    [TestCase(0.31f, 0.29f, false)]
    public void Warning_about_low_health_stays_as_it_is_while_the_health_changes_around_the_limit(float first,
        float then, bool isShown)
    {
        var unit = Place(Joan, true, 12, 7);
        var danger = Gauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT).Object.Part("Danger");
        var state = unit.Get<HeroStateManager>()!;
        state.TurnOnHP();
        state.UpdateHP((int)(first * 1000), 1000);
        Seconds(0.5f);
        for (int i = 0; i < 10; i++)
        {
            // Even steps take the other value and odd ones return to the first, 0.2 seconds each.
            // No value lasts long enough to switch the warning, in either direction.
            state.UpdateHP((int)((i % 2 == 0 ? then : first) * 1000), 1000);
            Seconds(0.2f);
            Assert.That(danger.Active, Is.EqualTo(isShown));
        }
        // The loop ended on the first value. Now the other one holds for half a second, and the
        // warning does switch.
        state.UpdateHP((int)(then * 1000), 1000);
        Seconds(0.5f);
        Assert.That(danger.Active, Is.Not.EqualTo(isShown));
    }

    [Test]
    public void Face_of_a_hero_in_danger_is_smaller_in_the_distance()
    {
        // The units stand at growing depth z, and each is measured after its face has appeared.
        float[] sizes = [.. new[] { 0f, 7, 14 }.Select(z =>
        {
            var unit = Place(Joan, true, 12, z);
            var gauge = Gauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
            unit.Get<HeroStateManager>()!.TurnOnHP();
            unit.Get<HeroStateManager>()!.UpdateHP(100, 1000);
            Seconds(0.5f);
            return gauge.Object.Part("Danger/Alarm").Transform.LocalScale.X;
        })];
        Assert.That(sizes, Is.Ordered.Descending.And.All.InRange(0.65f, 1));
        // The order alone would accept tiny differences; nearest and farthest must differ by more
        // than 0.1.
        Assert.That(sizes[0], Is.GreaterThan(sizes[2] + 0.1f));
    }

    [Test]
    public void Health_bar_follows_its_unit_and_disappears_with_it()
    {
        var unit = Place(Joan, true, 12, 7);
        var gauge = Gauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
        unit.Get<HeroStateManager>()!.TurnOnHP();
        Seconds(0.1f);
        var before = gauge.Transform.Position;
        // An x of 12 is the middle of the screen here, which gives the later shift a known start.
        Assert.That(before.X, Is.EqualTo(Ui.Size.X / 2).Within(1));
        unit.Transform.Position += new Vector3(3, 0, 0);
        Seconds(0.1f);
        Assert.That(gauge.Transform.Position.X, Is.GreaterThan(before.X + 50));
        // Hiding and showing the unit acts on the gauge at once, without a frame in between.
        unit.Active = false;
        Assert.That(gauge.Object.Active, Is.False);
        unit.Active = true;
        Assert.That(gauge.Object.Active, Is.True);
        unit.Destroy();
        Seconds(0.1f);
        // The variable still refers to the gauge, so this holds only because == treats a destroyed
        // object as null; Is.Null would look at the reference alone.
        Assert.That(gauge == null);
    }

    [TestCase(Joan)]
    [TestCase(Yeti)]
    [TestCase(Oven)]
    public void Health_bar_is_just_above_the_head_of_any_unit(int id)
    {
        Loop.View.HasWindow = true;
        var unit = Place(id, true, 12, 7);
        var gauge = Gauge(unit, HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
        unit.Get<HeroStateManager>()!.TurnOnHP();
        Seconds(1);
        var figure = unit.Get<Figure>()!;
        float Seen(Vector3 point) => BattleContext.Camera.getUICameraPos(point).Y;
        // Two heights on the screen bound the bar: a point 0.55 above the head joint and the
        // scaled top of the whole model. It must be at least 5 above the first and at most 20
        // above the second, for small and large units alike.
        float skull = Seen(figure.At("head", new(0, 0.55f, 0))),
            tip = Seen(unit.Transform.Position + new Vector3(0, figure.Model!.Height * figure.Model.Size, 0));
        Assert.That(gauge.Transform.Position.Y, Is.InRange(skull + 5, tip + 20));
    }

    [Test]
    public void Heroes_have_rings_in_their_teams_colour_and_shadows_fade_in()
    {
        var (own, foe) = (Place(Joan, true, 4, 7), Place(Joan, false, 20, 7));
        foreach (var unit in (SceneObject[])[own, foe])
        {
            unit.Get<ShadowScript>()!.SetFloor(isNPC: false, isBlue: unit == own, isInitShadow: true);
            // SetFloor prepares the shadow but leaves it off; TurnOnShadow then fades it in to a
            // depth of 0.5.
            Assert.That(unit.Get<Figure>()!.Shadow, Is.False);
            unit.Get<ShadowScript>()!.TurnOnShadow();
        }
        Seconds(0.5f);
        Assert.That(own.Get<Figure>()!.ShadowDepth, Is.EqualTo(0.5f).Within(0.05f));
        Assert.That(Ring(own), Is.Not.EqualTo(Ring(foe)));
        // The unit is moved while inactive. On its return no visible ring may be left where it
        // stood before.
        own.Active = false;
        (own.Transform.Position, own.Active) = (new(8, 0, 7), true);
        Assert.That(own.GetBelow<GroundRingEffect>(), Is.Null, "its old place");
        own.Get<ShadowScript>()!.TurnOffShadow();
        Assert.That((own.Get<Figure>()!.Shadow, own.GetBelow<GroundRingEffect>()),
            Is.EqualTo((false, (GroundRingEffect?)null)));

        // The ring may be hidden at this moment, so hidden children are included.
        static Color Ring(SceneObject unit) => unit.GetBelow<GroundRingEffect>(hiddenToo: true)!.Color;
    }

    /// <summary>Creates the health bar of a unit and returns it.</summary>
    HPGaugeHandler Gauge(SceneObject unit, HeroStateManager.HP_GAUGE_TYPE type)
    {
        // A new gauge is appended to the canvas of the unit's team, so the last child is the one
        // just created. It has to be fetched before another unit of that team gets its own.
        unit.Get<HeroStateManager>()!.InitHpGauge(type);
        var side = Field.getHeroHPCanvasParent(unit.Get<StageAIHandler>()!.IsBlueTeam())!;
        return side.Children[^1].Get<HPGaugeHandler>()!;
    }
}
