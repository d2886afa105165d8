namespace Fablemarch.Game.Tests;

public sealed class TeamTests : BattleBed
{
    [Test]
    public void Units_keep_the_order_in_which_they_came_and_are_numbered_by_it()
    {
        var (hero, foe, friend) = (Place(1, isBlue: true, 5, 7), Place(2, isBlue: false, 9, 7), Place(3, isBlue: true, 5, 9));
        Assert.That(new[] { hero, foe, friend }.Select(unit => unit.Get<CommandName>()!.id), Is.EqualTo(new[] { "0", "1", "2" }));
        Assert.That(Teams.getAll(true, []), Is.EqualTo(new[] { hero, friend, foe }));
        Assert.That((Teams.IsBlueTeam(friend, false), Teams.IsRedTeam(friend), Teams.findUnit(2)), Is.EqualTo((true, false, foe)));
        Assert.That((CommandManager.Instance.getTarget("1"), CommandManager.Instance.getTarget("null"), CommandManager.Instance.getTarget("7")),
            Is.EqualTo((foe, (SceneObject?)null, (SceneObject?)null)));
    }

    [Test]
    public void Only_the_current_wave_counts()
    {
        var (now, later) = (Place(2, isBlue: false, 9, 7), Place(2, isBlue: false, 9, 9));
        Teams.RemoveDieUnit(later);
        Teams.AddRedTeam(later, isSummon: false, isLinkUnit: false, 3);
        var mobs = new List<SceneObject>();
        Teams.getNextMobs(mobs);
        Assert.That(mobs, Is.EqualTo(new[] { now }));
        mobs.Clear();
        Controller.wave = 2;
        Teams.getNextMobs(mobs);
        Assert.That(mobs, Is.EqualTo(new[] { now, later }), "0 is every wave, and 3 the one with index 2");
    }

    [Test]
    public void The_destroyed_count_for_nobody()
    {
        var (hero, foe) = (Place(1, isBlue: true, 5, 7), Place(2, isBlue: false, 9, 7));
        Assert.That((Teams.IsBlueTeamAllDeath(), Teams.IsRedTeamAllDeath()), Is.EqualTo((false, false)));
        foe.DestroyNow();
        hero.Get<StageUnitStatus>()!.SetHP(0);
        Assert.That((Teams.IsBlueTeamAllDeath(), Teams.IsRedTeamAllDeath(), Teams.getAll(true, []).Count), Is.EqualTo((true, true, 1)));
    }

    [Test]
    public void The_fallen_are_remembered_until_they_rise()
    {
        var (one, two, foe) = (Place(1, isBlue: true, 5, 7), Place(3, isBlue: true, 5, 9), Place(2, isBlue: false, 9, 7));
        Assert.That(Teams.getBlueLastDie(), Is.Null);
        foreach (var unit in new[] { one, two, foe }) Teams.addBlueDie(unit);
        Assert.That(Teams.getBlueLastDie(), Is.EqualTo(two));
        Teams.removeBlueDie(two);
        Assert.That(Teams.getBlueLastDie(), Is.EqualTo(one));
    }
}
