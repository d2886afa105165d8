/*
 * Ranks up two heroes and sends them to battle without waiting for the second upgrade to arrive,
 * then checks that the march is won and that both ranks have stood.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>A player who is quicker than the server.</summary>
public sealed class QuickHandsTests : BagBed
{
    [Test]
    public async Task Whoever_raises_two_heroes_and_marches_at_once_marches_with_both()
    {
        await Begin();
        Give("'$.Gold', 9000000, '$.Chip', 90000");
        EnterSquare();
        Tap("Heroes");
        Arrive(View.hero);
        var screen = Lobby.GetUIView(View.hero)!.Object.Get<HeroBookView>()!;
        var two = LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up.Take(2).Select(id => HeroData.GET(id)!).ToArray();
        foreach (var hero in two)
        {
            screen.HeroList.SelectHeroFromData(hero);
            if (hero == two[0]) Tap("MenusPanel/Upgrade");
            // Eight taps, i from 1 to 8, for the rank 9 that is checked at the end.
            for (int i = 1; i < 9; i++) Tap("UpgradeUI/RankUp");
            Tap("UpgradePanel/Buttons/Apply");
            if (hero == two[0]) Until(() => hero.Rank == 9, "the first has risen");
        }
        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Get<HttpWating>(), Is.Not.Null, "one sees that it goes on");
        // A message popup ends the wait too, so a refusal fails in the check below instead of
        // using up the whole limit.
        Until(() => IsResultShown || Loop.Scenes.Get<PopupMessage>() != null, "the battle's end", 120, step: 0.5f);
        Assert.That((IsResultShown, UserData.Instance.GetStageNow(1), string.Join(' ', two.Select(hero => hero.Rank))), Is.EqualTo((true, 2, "9 9")));
        Agree();
    }
}
