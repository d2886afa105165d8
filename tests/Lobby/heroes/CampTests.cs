/*
 * Tests the lineup screen: places, endings, formation and suggestions. Enter prepares the account
 * on the server, signs in anew so that the client reads it, and opens the screen for one kind of
 * lineup. The tests then act through Camp and compare with what Lineups holds. Settle has to stand
 * between a change and a check that depends on the server's answer.
 */
using static Fablemarch.Game.LineupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>The camp: who goes, where he stands, who tells the ending, and with whom others win.</summary>
public sealed class CampTests : TwoDeviceBed
{
    static LineupManager Lineups => LineupManager.Instance;

    static LineupView Camp => UIViewManager.Instance.GetUIView(View.lineup)!.Object.Get<LineupView>()!;

    void Enter(KIND kind, int rank)
    {
        Change(account =>
        {
            foreach (var hero in account["Heroes"]!.AsArray()) hero!["r"] = rank;
        });
        SignInAnew();
        EnterView(View.lineup, LineupView.BuildInitData(kind));
    }

    /// <summary>
    /// A copy, so that a test can swap entries in it to build the expected order without touching
    /// the lineup itself.
    /// </summary>
    static int[] Five(KIND kind) => [.. Lineups.GetLineupInfo(kind)!.line_up];

    /// <summary>
    /// The callback sets the flag that Until polls, so a test goes on only after the manager
    /// reports that it has settled.
    /// </summary>
    void Settle()
    {
        bool isSettled = false;
        Lineups.WhenSettled(_ => isSettled = true);
        Until(() => isSettled, "the server has answered");
    }

    [Test]
    public void Two_of_the_five_change_places_and_keep_the_ending_that_was_chosen()
    {
        Enter(KIND.WORLD, rank: 30);
        Camp.OnClickChainAttackSetting();
        var endings = new List<ChainAttackSet>();
        Camp.ChainAttackController.Object.CollectBelow(endings);
        // With a single ending, choosing the last one would change nothing.
        Assert.That(endings, Has.Count.GreaterThan(1));
        endings[^1].Object.Get<Button>()!.Tap();
        Settle();
        int[] chosen = [.. Lineups.GetChainAttack(KIND.WORLD)];
        Assert.That((chosen, Camp.ChainAttackController.Object.Active),
            Is.EqualTo((LineupManager.ChainAttackSets(Lineups.GetLineup(KIND.WORLD, completed: false))[^1].Select(hero => hero?.ID ?? 0).ToArray(), false)));

        int[] lineup = Five(KIND.WORLD);
        Camp.HeroList.SelectHeroFromData(HeroData.GET(lineup[3]));
        Camp.LineupPanel.Infos.Object.Children[1].Get<HeroPRT>()!.OnClick();
        Camp.HeroList.SelectHeroFromData(HeroData.GET(lineup[3]));
        Camp.HeroList.SelectHeroFromData(HeroData.GET(lineup[3]));
        Settle();
        (lineup[1], lineup[3]) = (lineup[3], lineup[1]);
        // After signing in anew, order and ending come from the saved account. The expected lineup
        // is the copy with places 1 and 3 swapped.
        SignInAnew();
        Assert.That((string.Join(',', Five(KIND.WORLD)), Lineups.GetChainAttack(KIND.WORLD)), Is.EqualTo((string.Join(',', lineup), chosen)));
    }

    /// <summary>
    /// The first, one from the middle and the last of the ten endings, so the list has to scroll by
    /// different distances.
    /// </summary>
    [TestCase(0)]
    [TestCase(4)]
    [TestCase(9)]
    public void The_chosen_ending_is_in_sight(int which)
    {
        Enter(KIND.WORLD, rank: 30);
        int[] lineup = [1, 2, 3, 7, 5]; // Two begin, two carry on, one ends it.
        foreach (int id in lineup) (HeroData.GET(id)!.IsOwn, HeroData.GET(id)!.Rank) = (true, 30);
        Lineups.GetLineupInfo(KIND.WORLD)!.line_up = [.. lineup];
        var ending = ChainAttackSets(Lineups.GetLineup(KIND.WORLD, completed: false))[which];
        // The choice is made before the panel opens, since the panel must bring the chosen row
        // into sight by itself.
        Lineups.SetChainAttack(KIND.WORLD, string.Join(',', ending.Select(hero => hero?.ID ?? 0)));
        Camp.OnClickChainAttackSetting();
        Seconds(0.1f);
        var endings = new List<ChainAttackSet>();
        Camp.ChainAttackController.Object.CollectBelow(endings);
        // The whole row has to lie within the visible box, with neither its lower nor its upper
        // edge outside.
        var (view, row) = (Camp.ChainAttackController.View.Rect.ScreenBox(), endings[which].Object.Get<Rect>()!.ScreenBox());
        Assert.That((endings.Count, endings[which].Used.Active, row.Bottom >= view.Bottom, row.Top <= view.Top), Is.EqualTo((10, true, true, true)));
    }

    [Test]
    public void The_middle_belongs_to_the_colossal_and_whoever_is_put_on_another_changes_with_him()
    {
        Enter(KIND.SUMMON, rank: 1);
        Camp.OnClickFormation();
        Seconds(0.2f);
        int[] lineup = Five(KIND.SUMMON), cells = [.. Lineups.GetFormation(KIND.SUMMON)];
        Carry(cells[4], 17);
        Settle();
        Assert.That(Lineups.GetFormation(KIND.SUMMON), Is.EqualTo(cells));
        // The cells stay as they are and the heroes in them change places: the first and the fifth
        // of the lineup are swapped.
        Carry(cells[4], cells[0]);
        Settle();
        (lineup[0], lineup[4]) = (lineup[4], lineup[0]);
        Assert.That((Five(KIND.SUMMON), Lineups.GetFormation(KIND.SUMMON)), Is.EqualTo((lineup, cells)));
    }

    [Test]
    public void A_suggestion_is_that_of_the_hero_in_front_and_only_owned_heroes_can_be_kept()
    {
        Enter(KIND.SUMMON, rank: 1);
        Camp.OnClickRecommendInfo();
        var (panel, stranger) = (Camp.RecommendPanel, HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn));
        int own = Five(KIND.SUMMON)[1];
        panel.SetData(KIND.SUMMON, HeroData.GET(own)!);
        panel.SetData(KIND.SUMMON, stranger); // The answer about the first is still to come.
        Until(() => panel.HeroRank.Text != "", "what others say");
        // Leaves time for the late answer about the first hero, which must not replace the
        // stranger's.
        Seconds(1);
        panel.OnClickPopularLineup();
        // The stranger is part of his own suggestion, and because he isn't owned it can't be
        // saved.
        Assert.That((panel.Popular.Heroes.Contains(stranger.ID), panel.FormationSaveButton.Usable), Is.EqualTo((true, false)));
    }
}
