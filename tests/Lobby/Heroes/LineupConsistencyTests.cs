/*
 * Plays through an evening in which heroes are upgraded and formations changed, then moves on to
 * the next morning. After each stage, Check compares what the game holds with the account that the
 * server has stored. The account is prepared before the sign-in, so that the game starts from the
 * same data.
 */
using Fablemarch.Server;
using static Fablemarch.Game.LineupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Game and server agree during an evening on which the player does the same things several times, and on the next day.
/// </summary>
public sealed class LineupConsistencyTests : InventoryBed
{
    static readonly KIND[] kinds = [KIND.FRIENDLY, KIND.WORLD, KIND.LEAGUE, KIND.DEFENCE, KIND.SUMMON, KIND.CONQUEST];

    [Test]
    public async Task Lineups_with_different_heroes_keep_their_own_formation_and_chain_attack()
    {
        await Begin();
        Change(account =>
        {
            // Put back after FillInventory, so that filling the inventory doesn't alter the day's
            // missions.
            var (missions, paid) = (account.Today.Missions, account.Today.MissionsPaid);
            FillInventory(account);
            (account.Today.Missions, account.Today.MissionsPaid) = (missions, paid);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (29, 29);
            // Shifting the start by two gives overlapping line-ups: values 1 and 2 take the heroes
            // at indexes 2 to 6 and 4 to 8, and share three of them.
            foreach (var kind in kinds)
                account.Lineups[(int)kind].line_up[0] =
                    string.Join(',', account.Heroes.Skip(2 * (int)kind).Take(5).Select(hero => hero.id));
        });
        DiscardDataAndSignIn();
        EnterMainView();
        Check("the sign-in");
        foreach (var kind in kinds)
            foreach (int hero in Lineup(kind).line_up)
            {
                // He was already raised as a member of an earlier line-up.
                if (HeroData.GET(hero)!.Rank == 30) continue;
                EnterView(View.hero, HeroBookView.BuildInitData(hero, kind, main_to_hero: false));
                // The upgrade panel may already be open, in which case there is no menu entry to
                // tap.
                if (Ui.Reaches("MenusPanel/Upgrade")) Tap("MenusPanel/Upgrade");
                Tap("UpgradeUI/RankUp");
                Tap("UpgradePanel/Buttons/Apply");
                Until(() => HeroData.GET(hero)!.Rank == 30, "the upgrade", step: 0.1f);
            }
        // More than three means that at least four of the six line-ups have a chain attack of
        // their own.
        Assert.That(kinds.Select(kind => string.Join(',', Lineup(kind).chain_attack)).Distinct().Count(),
            Is.GreaterThan(3), "rank 30 opens chain attacks");
        Check("the upgrades");
        // The second round repeats the same actions on the same day, starting from the formations
        // that the first one left.
        for (int time = 0; time < 2; time++)
            foreach (var kind in (KIND[])[KIND.FRIENDLY, KIND.LEAGUE, KIND.SUMMON])
            {
                EnterView(View.lineup, LineupView.BuildInitData(kind));
                Tap("Signs/Formation");
                SecondsOnline(1);
                int from = Lineup(kind).formation.Max(); // The one in front. Its face covers the cells behind.
                // Cell 17 is left out because a summon formation reserves it, and a drop there
                // would change nothing.
                DragHero(from,
                    Enumerable.Range(0, 35).First(cell => cell != 17 && !Lineup(kind).formation.Contains(cell)));
                Until(() => !Lineup(kind).formation.Contains(from), "the new formation", step: 0.1f);
                Check($"the formation for {kind}");
            }
        // The loop's clock and Time must reach the same moment, 08:00 UTC on the following day.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddHours(8);
        Time.Reach(Loop.Clock.Utc);
        EnterMainView();
        Check("the next morning");
    }

    static LineupInfo Lineup(KIND kind) => LineupManager.Instance.GetLineupInfo(kind)!;

    /// <summary>
    /// The second online gives pending requests time to be answered before both sides are compared.
    /// </summary>
    void Check(string after)
    {
        SecondsOnline(1);
        Assert.That(AccountComparison.Differences(ReadAccount()), Is.Empty, $"after {after}");
    }
}
