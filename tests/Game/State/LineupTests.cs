/*
 * Checks LineupManager against login data that SignIn builds by hand, without a server. SignIn
 * registers hero 7 and then hands the manager its lineups, so each test that asks about own
 * lineups calls it first. Opponent lineups take another way: SetEnemyLineup stores them under an
 * ENEMY kind, and they stay readable until ClearEnemy is called for that kind.
 */
namespace Fablemarch.Game.Tests;

public sealed class LineupTests : StateBed
{
    static LineupManager Lineups => LineupManager.Instance;

    /// <summary>
    /// Gives each hero string its own chain attack and formation text, so that the three arrays
    /// have equal length and one index means the same slot in all of them.
    /// </summary>
    static LoginLineupInfo Slots(int used, params string[] heroes) =>
        new() { pos = used, line_up = heroes, chain_attack = [.. heroes.Select(_ => "0,0,0")],
            formation = [.. heroes.Select(_ => "1,2,3,4,5")] };

    static void SignIn(int rank = 1)
    {
        // The rank of hero 7 matters only to the default chain attack, so tests without one keep
        // rank 1.
        HeroData.INIT([new() { id = 7, r = rank }], new());
        var plain = Slots(1, "6,7,8,9,10");
        Lineups.Init(plain, Slots(2, "6,7,8,9,10", "10,9,8,7,0"), plain, plain, plain, plain, plain, plain);
    }

    [Test]
    public void Locked_lineup_slots_are_ignored()
    {
        SignIn();
        Assert.That(Enumerable.Range(0, 5).Select(slot => Lineups.isOpenFormationSlot(LineupManager.KIND.WORLD, slot)),
            Is.EqualTo(new[] { true, true, false, false, false }));
        // The login data counts the used slot from 1, the manager from 0: position 2 becomes 1.
        // Hero 7 is at index 3 of that slot's "10,9,8,7,0".
        Assert.That(
            (Lineups.GetUseFormationSlot(LineupManager.KIND.WORLD),
                Lineups.GetLineupIndex(LineupManager.KIND.WORLD, 7)), Is.EqualTo((1, 3)));
        Assert.That((Lineups.GetLineup(LineupManager.KIND.WORLD, 4), Lineups.GetLineup(LineupManager.KIND.WORLD, true),
            Lineups.GetLineup(LineupManager.KIND.WORLD, 0, true)?.Length),
            Is.EqualTo(((HeroData?)null, (HeroData?[]?)null, 5)));
        Assert.That((Lineups.IsLineup(1, false), Lineups.IsLineup(6, false), Lineups.IsLineup(99, true)),
            Is.EqualTo((false, true, false)));
    }

    /// <summary>
    /// Rank 30 is the lowest at which hero 7 enters the default chain; 29 is the last without it.
    /// </summary>
    [TestCase(29, "0,0,0")]
    [TestCase(30, "7,0,0")]
    public void Default_chain_attack_depends_on_the_heroes(int rank, string chain)
    {
        SignIn(rank);
        Assert.That(string.Join(',', Lineups.GetChainAttack(LineupManager.KIND.WORLD)), Is.EqualTo(chain));
        // Hero 8 has rank 99 but must not enter the chain, so rank alone is not enough. The
        // expected result is the same as for the player's own lineup.
        Lineups.SetEnemyLineup(LineupManager.ENEMY.LEAGUE, "Eve",
            [new() { id = 8, r = 99 }, new() { id = 7, r = rank }], [7, 8, 9, 10, 11], "0,0,0");
        Assert.That(string.Join(',', Lineups.GetEnemyChainAttack()), Is.EqualTo(chain));
    }

    [Test]
    public void Opponent_lineup_is_kept_until_the_battle_is_over()
    {
        // Three heroes and two chain numbers are given. The results are filled up to five places
        // with null and to three numbers with 0.
        Lineups.SetEnemyLineup(LineupManager.ENEMY.LEAGUE, "Eve",
            [new() { id = 1 }, new() { id = 2 }, new() { id = 12345 }], [7, 8, 9, 10, 11], "1,2");
        var heroes = Lineups.GetCompletedEnemyLineup(LineupManager.ENEMY.LEAGUE)!;
        Assert.That(heroes.Select(hero => hero?.ID), Is.EqualTo(new int?[] { 1, 2, null, null, null }),
            "an unknown hero is left out");
        Assert.That((Lineups.GetEnemyChainAttack(), Lineups.GetCompletedEnemyLineup(LineupManager.ENEMY.FRIENDLY)),
            Is.EqualTo((new[] { 1, 2, 0 }, (HeroData?[]?)null)));
        Lineups.ClearEnemy(LineupManager.ENEMY.LEAGUE);
        Assert.That(Lineups.GetCompletedEnemyLineup(LineupManager.ENEMY.LEAGUE), Is.Null);
        // The list of resting heroes is also filled up with zeros to five places.
        Assert.That(Lineups.SetLeagueRest("11,12"), Is.EqualTo(new[] { 11, 12, 0, 0, 0 }));
        Assert.That((Lineups.IsLeagueRest(12), Lineups.IsLeagueRest(7)), Is.EqualTo((true, false)));
    }
}
