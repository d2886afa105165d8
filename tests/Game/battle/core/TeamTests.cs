/*
 * Checks the register of units: their numbers, sides, waves and the list of the dead. The tests
 * place units, which enters them into a team, and then compare what the queries of Teams return.
 * Where a unit needs another wave or role, it is first removed and then added again with new
 * values.
 */
namespace Fablemarch.Game.Tests;

public sealed class TeamTests : BattleBed
{
    [Test]
    public void Units_are_numbered_in_the_order_of_their_creation()
    {
        var (hero, foe, friend) = (Place(1, isBlue: true, 5, 7), Place(2, isBlue: false, 9, 7), Place(3, isBlue: true, 5, 9));
        Assert.That(new[] { hero, foe, friend }.Select(unit => unit.Get<CommandName>()!.id), Is.EqualTo(new[] { "0", "1", "2" }));
        // Blue units come first, then red ones, each side in the order of creation.
        Assert.That(Teams.getAll(true, []), Is.EqualTo(new[] { hero, friend, foe }));
        Assert.That((Teams.IsBlueTeam(friend, false), Teams.IsRedTeam(friend), Teams.findUnit(2)), Is.EqualTo((true, false, foe)));
        // An id that nobody has gives null, just as the word "null" does.
        Assert.That((CommandManager.Instance.getTarget("1"), CommandManager.Instance.getTarget("null"), CommandManager.Instance.getTarget("7")),
            Is.EqualTo((foe, (SceneObject?)null, (SceneObject?)null)));
    }

    [Test]
    public void Only_units_of_the_current_wave_count()
    {
        var (now, later) = (Place(2, isBlue: false, 9, 7), Place(2, isBlue: false, 9, 9));
        // Place has already entered the unit for wave 0, so that entry must go before the one for
        // wave 3 is made.
        Teams.RemoveDieUnit(later);
        Teams.AddRedTeam(later, isSummon: false, isLinkUnit: false, 3);
        var mobs = new List<SceneObject>();
        Teams.getNextMobs(mobs);
        Assert.That(mobs, Is.EqualTo(new[] { now }));
        // The list belongs to the caller and is used twice, so the first result must be cleared.
        mobs.Clear();
        Controller.wave = 2;
        Teams.getNextMobs(mobs);
        Assert.That(mobs, Is.EqualTo(new[] { now, later }), "wave 0 belongs to every wave, and wave 3 has the index 2");
    }

    [Test]
    public void Destroyed_units_do_not_count_as_alive()
    {
        var (hero, foe) = (Place(1, isBlue: true, 5, 7), Place(2, isBlue: false, 9, 7));
        Assert.That((Teams.IsBlueTeamAllDeath(), Teams.IsRedTeamAllDeath()), Is.EqualTo((false, false)));
        foe.DestroyNow();
        hero.Get<StageUnitStatus>()!.SetHP(0);
        // The hero without health is dead but still listed, while the destroyed foe is no longer
        // counted at all, which leaves 1.
        Assert.That((Teams.IsBlueTeamAllDeath(), Teams.IsRedTeamAllDeath(), Teams.getAll(true, []).Count), Is.EqualTo((true, true, 1)));
    }

    [Test]
    public void Bystander_can_be_seen_but_nobody_waits_for_its_defeat()
    {
        var (hero, bystander) = (Place(1, isBlue: true, 5, 7), Place(1001, isBlue: false, 9, 7));
        Assert.That((Teams.getMobsExceptObjCount(), Teams.IsRedTeamAllDeath()), Is.EqualTo((1, false)));
        Teams.RemoveDieUnit(bystander);
        // The mark is set while the unit is in no team, so that it is already there when the unit
        // is added again. From then on it is left out of the count of mobs and of the check for
        // defeat, yet getAll still returns it.
        bystander.Get<StageAIHandler>()!.isLineOut = true;
        Teams.AddRedTeam(bystander, isSummon: false, isLinkUnit: false, 0);
        var found = new List<SceneObject>();
        Teams.GetLineOutMobs(found);
        Assert.That((Teams.getMobsExceptObjCount(), Teams.IsRedTeamAllDeath(), found.Count, Teams.getAll(true, []).Count), Is.EqualTo((0, true, 1, 2)));
        // Only the hero is left here: a bystander neither moves nor belongs to the cast.
        Assert.That((Teams.GetMoveUnits([]), Teams.GetCast([])), Is.EqualTo((new[] { hero }, new[] { hero })));
    }

    [Test]
    public void Dead_units_are_listed_until_they_revive()
    {
        var (one, two, foe) = (Place(1, isBlue: true, 5, 7), Place(3, isBlue: true, 5, 9), Place(2, isBlue: false, 9, 7));
        Assert.That(Teams.getBlueLastDie(), Is.Null);
        // The foe is handed in last but is not red's entry in blue's list, so the last dead is
        // still the second hero.
        foreach (var unit in new[] { one, two, foe }) Teams.addBlueDie(unit);
        Assert.That(Teams.getBlueLastDie(), Is.EqualTo(two));
        Teams.removeBlueDie(two);
        Assert.That(Teams.getBlueLastDie(), Is.EqualTo(one));
    }
}
