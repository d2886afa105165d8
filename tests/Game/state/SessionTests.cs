/*
 * Registers a new guest before each test, changes something through the managers and checks that a
 * login with fresh managers shows the same. SignIn serves both registration and login and differs
 * only in the request it is given. Changes are sent with callbacks, and a test must wait for the
 * answers before SameAfterLogin, which compares the JSON of State from before and after.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>What the player changes is the same here and on the server: the next login brings back exactly what was seen.</summary>
public sealed class SessionTests : OnlineBed
{
    const LineupManager.KIND World = LineupManager.KIND.WORLD;

    static LineupManager Lineups => LineupManager.Instance;

    /// <summary>
    /// Looked up at each use, so it follows whoever stands first in the lineup, also after the
    /// managers have been replaced.
    /// </summary>
    static HeroData First => HeroData.GET(Lineups.GetLineupInfo(World)!.line_up[0])!;

    [SetUp]
    public void Register()
    {
        UIDataManager.Instance.Init();
        SignIn(() => GuestRegister.Request("Ada"));
    }

    [Test]
    public void A_new_player_finds_everything_filled()
    {
        Assert.That((UserData.Instance.Nickname, HeroData.COUNT(), First.IsOwn, First.Item != null, RecordManager.Instance.isLoginComplete), Is.EqualTo(("Ada", StageUnitScript.GET_LIST().Count(unit => unit.kind == Unit.KIND.HERO), true, true, true)));
        Assert.That((UserData.Instance.Gold, UserData.Instance.GetStageNow(1), UserRecord.Instance.GetMaxSummonChallengeCount()), Is.EqualTo((UserData.Instance.Gold, 1, 5)));
        SameAfterLogin();
    }

    [Test]
    public void An_upgrade_is_paid_and_kept()
    {
        int gold = UserData.Instance.Gold, power = First.Power;
        // Asks for rank 2 while the technique stays as it is. Gold and power were read beforehand,
        // because the answer changes both.
        Answered(told => First.RequestUpgrade(First.Rank + 1, First.Tech, told));
        Assert.That((First.Rank, First.Power > power, UserData.Instance.Gold < gold), Is.EqualTo((2, true, true)));
        SameAfterLogin();
    }

    [Test]
    public void Quick_changes_to_a_lineup_all_arrive()
    {
        int[] heroes = Lineups.GetLineupInfo(World)!.line_up;
        int answers = 0;
        // Four changes go out without waiting for an answer. Setting a hero who already stands in
        // the lineup swaps two places: from 0 1 2 3 4 come 1 0 2 3 4, then 1 0 3 2 4, then 4 0 3 2
        // 1. The last call touches slot 1 alone and gives 2 1 0 3 4.
        Lineups.SetLineup(World, 0, 0, heroes[1], () => answers++);
        Lineups.SetLineup(World, 0, 2, heroes[3], () => answers++);
        Lineups.SetLineup(World, 0, 0, heroes[4], () => answers++);
        Lineups.SetLineup(World, 1, 0, heroes[2], () => answers++);
        Until(() => answers == 4, "all are answered");
        Assert.That(Lineups.GetLineupInfo(World, 0)!.line_up, Is.EqualTo(new[] { heroes[4], heroes[0], heroes[3], heroes[2], heroes[1] }));
        Assert.That(Lineups.GetLineupInfo(World, 1)!.line_up, Is.EqualTo(new[] { heroes[2], heroes[1], heroes[0], heroes[3], heroes[4] }));

        Lineups.FormationSlotUse(World, 1, () => answers++);
        Until(() => answers == 5, "the slot is in use");
        SameAfterLogin();
    }

    void Answered(Action<Action<bool>> ask)
    {
        // Null means that no answer has come yet, which keeps a refusal apart from silence.
        bool? answer = null;
        ask(took => answer = took);
        Until(() => answer != null, "the server answers");
        Assert.That(answer, Is.True);
    }

    void SameAfterLogin()
    {
        string before = State();
        // The state is noted before this, as nothing of these managers may survive to answer for
        // the server.
        foreach (Component manager in new Component[] { RecordManager.Instance, Lineups, UserRecord.Instance, UserData.Instance }) manager.Object.DestroyNow();
        SignIn(() => new GuestLoginHandler().login("", null, false));
        Assert.That(State(), Is.EqualTo(before));
    }

    void SignIn(Action ask)
    {
        bool done = false;
        TestLogin.succeedCallback = () => done = true;
        ReqKey.Request("99.99.99", _ => ask());
        // Both signs are awaited, since the login callback alone does not tell that the records
        // are complete.
        Until(() => done && RecordManager.Instance.isLoginComplete, "signed in");
    }

    /// <summary>
    /// Covers owned heroes only, and each lineup kind below MAX with five slots and the slot in
    /// use. What is not listed here is not compared by any test of this class.
    /// </summary>
    static string State()
    {
        var account = UserData.Instance;
        return KeptJson.Write(new object?[]
        {
            account.Nickname, account.Gold, account.Chip, account.Ball, account.BallSuper, account.GetAllItems(), account.GetAllMods(), account.GetAllSprays(),
            HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn).Select(hero => new { hero.ID, hero.Rank, hero.Tech, Item = hero.Item?.ID, hero.ModID, hero.Power }),
            Enumerable.Range(0, (int)LineupManager.KIND.MAX).Select(kind => new { Used = Lineups.GetUseFormationSlot((LineupManager.KIND)kind), Slots = Enumerable.Range(0, 5).Select(slot => Lineups.GetLineupInfo((LineupManager.KIND)kind, slot)) }),
            Enumerable.Range(0, HeroData.EXPLORATION_MAX).Select(HeroData.GET_EXPLORATION_HERO),
        });
    }
}
