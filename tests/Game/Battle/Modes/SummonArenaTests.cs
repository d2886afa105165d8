/*
 * Checks the arena of a summon battle: the slow motion at a death, the round border, the random
 * places of units and the panel about a part of the colossal. The two overrides make the bed use
 * the summon scene and a WarIslandPlayController, which then answers the questions about ranges
 * and places.
 */
namespace Fablemarch.Game.Tests;

public sealed class SummonArenaTests : BattleBed
{
    protected override GameMaster.SceneType Scene => GameMaster.SceneType.WARISLAND_SUMMON;

    protected override StagePlayController AddController(SceneObject to) => to.Add<WarIslandPlayController>();

    [TestCase(3, 1)]
    [TestCase(9400, 0.05f)]
    public void Only_the_death_of_the_colossal_is_shown_slowly(int id, float speed)
    {
        new Factory(Field).PlaySlowDeath(Place(id, isBlue: id == 3, 5, 5).Get<StageAnimationHandler>()!, null);
        Assert.That(Loop.Clock.Scale, Is.EqualTo(speed));
    }

    [TestCase(19.5f, true)]
    [TestCase(19.6f, false)]
    public void Summon_arena_is_round_and_ends_before_its_wall(float from, bool isIn)
    {
        Controller.init();
        for (int turn = 0; turn < 360; turn += 45)
        {
            var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
            // The diagonal directions would expose a square border. The factor keeps a point at
            // 19.5 inside despite the rounding of sine and cosine, and 19.6 * 0.99999 is still
            // beyond 19.5.
            Assert.That(Controller.IsInSectionRange(new(from * 0.99999f * cos, 0, from * 0.99999f * sin)),
                Is.EqualTo(isIn), $"{turn}");
        }
        Vector3[] places = [.. Enumerable.Range(0, 50)
            .Select(_ => Controller.GetRandomPosition(Controller.Object, isIn: true, isCenter: false))];
        Assert.That(places.All(Controller.IsInSectionRange));
        // The maxima are negated so that one condition covers four sides: some place must lie
        // beyond 10 in each direction.
        Assert.That(
            new[] { places.Min(place => place.X), -places.Max(place => place.X), places.Min(place => place.Z),
                -places.Max(place => place.Z) }, Is.All.LessThan(-10), "units appear on all sides");
    }

    [TestCase(0, "SUMMON_CORE_DESC", false)]
    [TestCase(1, "SUMMON_DESTROY", false)]
    [TestCase(2, "SUMMON_PART_HP", true)]
    [TestCase(4, "SUMMON_PART_HP", true)]
    [TestCase(5, "SUMMON_PART_HP", false)]
    public void Panel_about_a_part_shows_its_health_and_whether_its_destruction_pays(int part, string text, bool pays)
    {
        const int Colossal = 9400, Rank = 2;
        // The first number is the health of the core and the other five belong to parts 1 to 5.
        // Part 1 is thus destroyed, while parts 2, 4 and 5 have 50 left.
        UserRecord.Instance.UpdateSummon(Colossal, 0, Rank, "5000,0,50,0,50,50");
        var panel = Resources.Load<SceneObject>("templates/battle/hud/part_info")!.Copy();
        panel.Get<SuperMonsterPartPanel>()!.PartIndex = part;
        // The panel fills its labels when it becomes active, so it is switched off and on after
        // PartIndex is set.
        panel.Active = false;
        panel.Active = true;
        var row = StageUnitScript.GET(Colossal + part)!;
        Assert.That(
            (panel.Get<Label>("InfoTitle")!.Text, panel.Get<Label>("InfoDesc1")!.Text,
                panel.Get<Label>("InfoDesc2")!.Object.Active),
                Is.EqualTo((row.name, $"- {Lang.Format(text, 50, (int)row.GetSuperMonsterHP(Rank))}", pays)));
    }

    /// <summary>
    /// Sets ResourceManager from a subclass, so that a slow death can be played without a complete
    /// summon battle.
    /// </summary>
    sealed class Factory : SummonFactoryManager
    {
        public Factory(StageResourceManager field) => ResourceManager = field;
    }
}
