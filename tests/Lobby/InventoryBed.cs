using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests in which a player uses equipment, balls and heroes on a real server.</summary>
public abstract class InventoryBed : AccountBed
{
    protected static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>Checks that game and server know the same resources, equipment, heroes, lessons and missions.</summary>
    protected void CheckAccount()
    {
        WaitForReplies(); // The server has to have processed all requests.
        Seconds(FrameTime);
        var (user, known) = (UserData.Instance, ReadAccount());
        Assert.That(
            (user.Gold, user.Chip, user.Ball, user.BallSuper, user.Exp, UIDataManager.Instance.SuperBallOpenCount),
            Is.EqualTo((known.Gold, known.Chip, known.Ball, known.BallSuper, known.Exp, known.GuaranteedHeroCount)));
        Assert.That((Dictionary<int, int>[])[user.GetAllMods(), user.GetAllItems(), user.GetAllSprays()],
            Is.EqualTo((Dictionary<int, int>[])[known.Mods, known.Items, known.Sprays]));
        Assert.That(
            HeroData.HEROES_LIST.Where(hero => hero.IsOwn)
                .Select(hero => (hero.ID, hero.Rank, hero.Tech, hero.Item!.ID, string.Join(',', hero.ModID))),
                Is.EquivalentTo(
                    known.Heroes.Select(hero =>
                        (hero.id, hero.r, hero.t, hero.i, $"{hero.m0},{hero.m1},{hero.m2},{hero.m3},{hero.m4}"))));
        Assert.That(known.ClickSchool.Where(lesson => !UserRecord.Instance.IsAlreadyRewardSchool(lesson)), Is.Empty);
        if (user.ValidStandardTime())
            Assert.That(
                known.Today.MissionsPaid.Select((paid, slot) =>
                    paid > 0 != UserRecord.Instance.IsCompletedMission(slot)), Has.None.True);
    }

    /// <summary>
    /// Gives the account nearly everything. Today's hero stays unowned, so that it can still be bought.
    /// </summary>
    internal static void FillInventory(Account account)
    {
        var content = GameContent.Find();
        account.Gold = 10_000_000;
        account.Chip = 1_000_000;
        account.Ball = 5000;
        account.BallSuper = 100;
        account.Exp = 10_000;
        // Today's hero must have a skin that can be bought.
        account.Today.Hero = SkinScript.GET_LIST()
            .First(skin => skin.SpecialDrop == 0 && !account.Heroes.Exists(hero => hero.id == skin.HeroID)).HeroID;
        foreach (int id in content.ModRanks.Keys) account.Mods[id] = 50;
        foreach (int id in content.Items.Keys) account.Items[id] = 50;
        foreach (int id in content.SprayRanks.Keys) account.Sprays[id] = 50;
        foreach (int id in content.Heroes.Where(pair => !pair.Value.IsSpecial && pair.Key != account.Today.Hero)
            .Select(pair => pair.Key).Take(16))
            account.AddHero(id, content);
        (account.Heroes[0].r, account.Heroes[0].t) = (60, 60);
        account.Stages = [.. content.Stages.Select(stage =>
            new StageInfo { id = stage.Key, stage_now = stage.Value.Pages + 1,
                s_f = new int[ChallengeLevels.Levels] })];
        account.Today.Missions = [1, 11, 21];
        account.Today.MissionsPaid = [0, 0, 0];
        account.Records.DailyWorld = 5;
    }

    protected void EnterMainView()
    {
        EnterView(View.main);
        Until(UserData.Instance.ValidStandardTime, "the end of the server's day");
    }

    protected void WaitForView(View view) =>
        Until(() => Lobby.NowView() == view && !Lobby.IsChangingView(), $"the screen {view}", step: 0.1f);

    /// <summary>Clicks it with the pointer, as soon as nothing covers it.</summary>
    protected void Press(SceneObject button)
    {
        Vector2 at = default;
        Until(() =>
        {
            at = button.Get<Rect>()!.ScreenBox().Center;
            return Ui.At(at) is { } under && under.IsBelow(button);
        }, "nothing covers the button", step: 0.2f);
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at);
        Seconds(0.2f);
    }

    /// <summary>Keeps the pointer pressed on a button.</summary>
    protected void Hold(string button, float seconds)
    {
        Until(() => !IgnoreClicks.isOn, "the button can be pressed", step: 0.1f);
        var at = Loop.Scenes.Find(button)!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        Seconds(seconds);
        Ui.Pointer.Up(at);
    }

    /// <summary>The first matching cell on the open page.</summary>
    protected static SceneObject FindCell(EquipmentView view, Func<OwnedCell, bool> isWanted)
    {
        var cells = new List<OwnedCell>();
        view.Shown.View.Object.CollectBelow(cells);
        return cells.First(isWanted).Object;
    }

    /// <summary>Presses equipment until the game asks whether the hero should wear it, and confirms.</summary>
    protected void Equip(EquipmentView view, Func<OwnedCell, bool> isWanted)
    {
        while (Loop.Scenes.Get<PopupMessage>() == null) Press(FindCell(view, isWanted));
        Tap("Answers/Yes");
    }
}
