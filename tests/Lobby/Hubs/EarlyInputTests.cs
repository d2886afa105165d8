/*
 * Presses buttons faster than the server answers and checks that a battle still uses both
 * upgrades. The helpers that wait and tap come from InventoryBed.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>A player who presses the next button before the server has answered.</summary>
public sealed class EarlyInputTests : InventoryBed
{
    [Test]
    public async Task Two_heroes_upgraded_right_before_a_battle_take_part_with_both_upgrades()
    {
        await Begin();
        ChangeAndSignIn("'$.Gold', 9000000, '$.Chip', 90000");
        EnterMainView();
        Tap("Heroes");
        WaitForView(View.hero);
        var screen = Lobby.GetUIView(View.hero)!.Object.Get<HeroBookView>()!;
        var two = LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up.Take(2)
            .Select(id => HeroData.GET(id)!).ToArray();
        foreach (var hero in two)
        {
            screen.HeroList.SelectHeroFromData(hero);
            if (hero == two[0]) Tap("MenusPanel/Upgrade");
            // Eight taps, i from 1 to 8, lead to the rank of 9 that is expected below.
            for (int i = 1; i < 9; i++) Tap("UpgradeUI/RankUp");
            Tap("UpgradePanel/Buttons/Apply");
            // Only the first upgrade is waited for. The second may still be unanswered when the
            // battle starts, which is the case under test.
            if (hero == two[0]) Until(() => hero.Rank == 9, "the first upgrade");
        }
        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        // A message also ends the wait, so a refused battle fails below at once, not after 120
        // seconds.
        Until(() => IsResultShown || Loop.Scenes.Get<PopupMessage>() != null, "the battle's end", 120, step: 0.5f);
        Assert.That((IsResultShown, UserData.Instance.GetStageNow(1), string.Join(' ', two.Select(hero => hero.Rank))),
            Is.EqualTo((true, 2, "9 9")));
        CheckAccount();
    }
}
