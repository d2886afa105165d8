/*
 * Plays one rival at the Quiet Stones and then has a legendary mod deciphered there. Accounts are
 * changed first and signed in anew, so the client starts from the stronger heroes. Enter leads
 * from the world map to the stones and is used for both halves. The checks compare the account
 * from Known() with what the client holds in UserData and UserRecord.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>An evening at the Quiet Stones, by clicks.</summary>
public sealed class TombstoneTests : KeptBed
{
    const string Stones = "Stones/View";

    static UserRecord Record => UserRecord.Instance;

    [Test]
    public async Task An_old_march_is_beaten_and_its_bookmark_read_while_one_is_away()
    {
        await Begin();
        Change(account =>
        {
            account.Exp = 5000;
            account.Gold = 10_000;
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (60, 50);
        });
        SignInAnew();
        Enter();
        Ui.Click($"{Stones}/UserDatas/User2");
        Seconds(0.5f);
        // Read before the battle, because it is compared with the rival that the account names
        // afterwards.
        string march = LineupManager.Instance.GetTombstoneEnemyNickname()!;
        Ui.Click($"{Stones}/HeroLineupController/BattlePanel/BattleButton");
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Assert.That((Known().Battle!.Rival, Known().Tombstone.DailyTombstone, Record.DailyTombstone, Record.TombstoneTry), Is.EqualTo((march, 1, 1, 1)));
        Assert.That((UserData.Instance.Gold, UserData.Instance.Chip), Is.EqualTo((Known().Gold, Known().Chip)));
        Assert.That(Known().Gold, Is.GreaterThan(10_000), "it was won, and the first of a day is free");
        LeaveFor(View.world);
        Until(() => Loop.Scenes.Get<TombStoneOfTheDead>() != null, "back at the stones");

        const int Legendary = 3;
        // The mod may be counted under 3 or under 203, so both are added up; the sum must be one
        // higher at the end, whichever of them was given.
        int found = Known().Mods.GetValueOrDefault(Legendary) + Known().Mods.GetValueOrDefault(Legendary + 200);
        // 7000 seconds lie just inside the two hours, 7200 seconds, by which the clock is moved
        // below: the work is unfinished now and 200 seconds overdue then.
        long ready = new DateTimeOffset(Loop.Clock.Utc).ToUnixTimeSeconds() + 7000;
        Give($"'$.Tombstone.d_l_m_i', {Legendary}, '$.Tombstone.d_l_m_t', '{ready}', '$.Chip', 15");
        Enter();
        Tap("DecryptionModLegendary");
        Seconds(0.5f);
        Tap("Answers/Yes"); // Two hours have begun, and there are too few buttons for them.
        Assert.That(Known().Tombstone.TombstoneDecryptionLegendaryID, Is.EqualTo(Legendary));
        CloseGreetings();
        Loop.Clock.Utc += TimeSpan.FromHours(2);
        Time.Reach(Loop.Clock.Utc);
        Seconds(0.2f);
        Tap("DecryptionModLegendary");
        // Account and client must both have cleared the work before anything is counted.
        Until(() => Known().Tombstone.TombstoneDecryptionLegendaryID == 0 && Record.TombstoneDecryptionLegendaryID == 0, "it is read");
        Assert.That((Known().Chip, Known().Mods.GetValueOrDefault(Legendary) + Known().Mods.GetValueOrDefault(Legendary + 200)), Is.EqualTo((15, found + 1)));
    }

    void Enter()
    {
        EnterView(View.world);
        Loop.Scenes.Get<WorldView>()!.MapScroll.Offset = new(2350, 0);
        Until(() => !PopupAlarm.IsAnyShown, "all news are told", step: 0.5f);
        Ui.Click("Tombstone/TombstoneButton02");
        // The pattern fails while the scene is missing as well as while nothing is chosen, so the
        // wait covers both.
        Until(() => Loop.Scenes.Get<TombStoneOfTheDead>() is { Chosen.Active: true }, "the stones", step: 0.1f);
        Seconds(0.5f);
    }
}
