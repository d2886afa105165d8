/*
 * Drives ConquestGameManager through the steps of a conquest: ConquestStart creates the places,
 * SelectStageId chooses one, and AddRecord enters the result of a battle there. ConquestMode reads
 * the chosen place to produce handicaps, previews and the header of a request, so the tests select
 * before they ask. Some tests play real frames to see the enemies, weather or signals, while
 * others only compute. Those that neither enter an offline player nor open an exhibit load the
 * scripts themselves.
 */
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game.Tests;

/// <summary>Battles of a conquest and their results on its map.</summary>
public sealed class ConquestBattleTests : GameBed
{
    static ConquestGameManager March => ConquestGameManager.Instance;

    /// <summary>
    /// The three places differ in kind: 1 has ordinary enemies, 3 the waves of a defence and 4 a
    /// colossal.
    /// </summary>
    [TestCase(1)]
    [TestCase(3)]
    [TestCase(4)]
    public void Conquest_enemies_have_the_strength_of_its_rank(int place)
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 70);
        March.rank = 5;
        March.ConquestStart();
        March.SelectStageId = place;
        GameMaster.Instance.SceneToConquest();
        var foes = new List<SceneObject>();
        // Enemies appear only after loading, so the test looks for them every half second, for at
        // most 30 seconds.
        for (int i = 0; i < 60 && foes.Count == 0; i++)
        {
            Seconds(0.5f);
            if (BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete)
                BattleContext.Units.GetRedTeam(true, foes);
        }
        // One distinct rank means that all enemies share it. An empty list fails here, too, so a
        // battle that never opened isn't overlooked.
        Assert.That(foes.Select(foe => foe.Get<StageUnitStatus>()!.GetHeroData().Rank).Distinct(),
            Is.EqualTo(new[] { 70 }));
        // Handicaps change the full health of the colossal, and its current health must follow, so
        // that it begins with a full bar.
        if (place == 4)
        {
            while (!BattleContext.Controller!.isStart) Loop.Advance(FrameTime);
            Assert.That(
                foes.Select(foe => foe.Get<StageUnitStatus>()!)
                    .Select(status => (double)status.GetCurrentHP() / status.GetBaseHP()), Is.All.EqualTo(1));
        }
        // The place borrows the first wave of defence round 6. The order of its monsters doesn't
        // matter.
        if (place == 3)
            Assert.That(foes.Select(foe => foe.Get<StageUnitStatus>()!.getUnit().id).Take(4),
                Is.EquivalentTo(DefenceWaveScript.GET_ROUND(6, DefenceWaveScript.WaveKind.WAVE1)!));
    }

    [Test]
    public void Second_signal_at_a_place_is_shown_as_long_as_the_first()
    {
        // The second signal comes after 20 seconds. At 49 seconds it must still be visible,
        // although the time of the first ended at 30; at 51 it must be gone, because its own ended
        // at 50.
        const float Shown = 30;
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 70);
        March.ConquestStart();
        Call(ConquestGameManager.SignalKind.Battle);
        Seconds(Shown - 10);
        Call(ConquestGameManager.SignalKind.Help);
        Seconds(Shown - 1);
        Assert.That(March.GetStageData(1)!.signal, Is.EqualTo(ConquestGameManager.SignalKind.Help));
        Seconds(2);
        Assert.That(March.GetStageData(1)!.signal, Is.EqualTo(ConquestGameManager.SignalKind.None));

        // Handles the signal as if it had just arrived, without a server.
        static void Call(ConquestGameManager.SignalKind kind) =>
            new ConquestSignal { place = 1, signal = (int)kind }.Succeeded();
    }

    [Test]
    public void Named_conquest_boss_brings_its_weather_and_the_fixed_camera_stays_fixed()
    {
        // Set before the battle opens, so the camera is fixed from its first frame.
        GameMaster.Instance.isBattleCameraFix = true;
        var settings = new Settings();
        settings.Add("place=4");
        new ConquestExhibit().Open(Loop, settings);
        // The limit of 2000 frames ends the loop if the battle never starts.
        for (int i = 0; i < 2000
            && !(BattleContext.IsOpen && BattleContext.Controller is { isStart: true }); i++)
            Loop.Advance(FrameTime);
        Seconds(3);
        int kind = BattleContext.Field.enviromentmanager.GetEnvKind();
        int pieces = 0, seen = 0;
        // The pieces of the weather are siblings of its manager. Both for this kind exist, but
        // only one may be active.
        foreach (var piece in BattleContext.Field.enviromentmanager.Object.Parent!.Children)
            if (piece.Name.StartsWith($"enviroment_effect_{kind}", StringComparison.Ordinal))
                (pieces, seen) = (pieces + 1, seen + (piece.ActiveInScene ? 1 : 0));
        Assert.That((pieces, seen), Is.EqualTo((2, 1)));
        var eye = BattleContext.Camera.mainCameraObject!.Transform;
        // Each later position is compared with this one and not with the one before it, so a slow
        // drift over the five seconds is noticed as well.
        var before = eye.LocalPosition;
        for (int i = 0; i < 10; i++)
        {
            Seconds(0.5f);
            Assert.That(Vector3.Distance(eye.LocalPosition, before), Is.LessThan(0.1f));
        }
    }

    /// <summary>
    /// The last two rows differ only in the rank of the conquest: it raises the attack of the
    /// colossal from 0.5286 to 1.7857 but leaves its health alone.
    /// </summary>
    [TestCase(1, 1002, 1, 1.4f, 1.4f)]
    [TestCase(1, 3004, 1, 1.0938f, 1.0938f)]
    [TestCase(1, 9005, 1, 0.6863f, 0.6863f)]
    [TestCase(4, 9400, 1, 0.7143f, 0.5286f)]
    [TestCase(4, 9400, 5, 0.7143f, 1.7857f)]
    public void Conquest_enemies_are_adapted_to_the_rank_of_the_party(int place, int unit, int rank, float health,
        float attack)
    {
        ScriptManager.LoadAllScripts(true);
        // The rank is set before the conquest starts, and the place is chosen after it.
        March.rank = rank;
        March.ConquestStart();
        March.SelectStageId = place;
        var (hp, atk, def, damage) = new ConquestMode().HandicapOf(new(unit, 1, 0) { IsOwn = false }, isBlue: false);
        // The expected factors are rounded to four digits, hence the tolerance. Defence and damage
        // are never adapted in these cases.
        Assert.That(new[] { hp, atk, def, damage }, Is.EqualTo(new[] { health, attack, 1, 1 }).Within(0.001f));
    }

    [TestCase(1, true, false)]
    [TestCase(3, false, false)]
    [TestCase(4, false, true)]
    public void Conquest_battle_can_begin_until_its_place_is_complete(int place, bool hasEnemies, bool hasColossal)
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 70);
        March.ConquestStart();
        March.SelectStageId = place;
        // Filled by the callback of Request. It still holds the first preview when the second
        // request is made, so the null expected at the end proves that the callback ran again and
        // got no preview.
        BattlePreview? shown = null;
        Request();
        // The preview shows either enemies or the figure of a colossal; the defence at place 3 has
        // neither.
        Assert.That((shown!.Enemies.Count > 0, shown.SummonFigure != ""), Is.EqualTo((hasEnemies, hasColossal)),
            "the pictures of the loading screen");
        while (!March.GetSelectStageData()!.IsComplete) March.AddRecord(isWin: true);
        Request();
        Assert.That((shown, Loop.Scenes.Get<PopupMessage>()!.Desc!.Text),
            Is.EqualTo(((BattlePreview?)null, Lang.MSG("CONQUEST_PASSED"))));

        void Request() => new ConquestMode().Request(1, preview => shown = preview);
    }

    /// <summary>
    /// Each entry is the number of a fight and the progress after it. A victory at place 3 counts
    /// twice, so its fifth gives 10, while a single victory completes places 4 to 6 with 100.
    /// </summary>
    [TestCase(1, "1: 1; 2: 2; 3: 3; 4: 4; 5: 5")]
    [TestCase(2, "1: 1; 2: 2; 3: 3; 4: 4; 5: 5")]
    [TestCase(3, "1: 2; 2: 4; 3: 6; 4: 8; 5: 10")]
    [TestCase(4, "1: 100")]
    [TestCase(5, "1: 100")]
    [TestCase(6, "1: 100")]
    public void Place_is_complete_after_its_number_of_victories(int place, string fights)
    {
        ScriptManager.LoadAllScripts(true);
        March.ConquestStart();
        March.SelectStageId = place;
        var (state, seen) = (March.GetSelectStageData()!, new List<string>());
        while (!state.IsComplete)
        {
            // Read before the record is added, because a victory moves on to the next fight.
            int fight = state.NextFight;
            March.AddRecord(isWin: true);
            seen.Add($"{fight}: {state.Left}");
        }
        Assert.That(string.Join("; ", seen), Is.EqualTo(fights),
            "the number of each fight and the progress that the server stores");
        Assert.That(new ConquestMode().CreateHeader(new() { isWin = true }).Start, Is.Empty, "nobody is left to fight");
    }

    /// <summary>
    /// Ordinary places follow the number of wins and ignore stored values: two wins and a stored 1
    /// give 2. Bosses use the stored values until a win, which sets 100.
    /// </summary>
    [TestCase(1, 3, "", "3")]
    [TestCase(3, 3, "", "6")]
    [TestCase(4, 0, "70,30,9", "70,30,9")]
    [TestCase(5, 0, "91", "91")]
    [TestCase(5, 1, "91", "100")]
    [TestCase(1, 2, "1", "2")]
    public void Server_restores_the_progress_of_a_place(int place, int wins, string stored, string left)
    {
        ScriptManager.LoadAllScripts(true);
        March.ConquestStart();
        var state = March.GetStageData(place)!;
        state.Restore(wins, [.. stored.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)]);
        Assert.That(state.Left, Is.EqualTo(left));
        March.SelectStageId = place;
        // An empty Start means that no fight can begin. Of these cases, only the beaten boss with
        // 100 has it.
        Assert.That(new ConquestMode().CreateHeader(new()).Start == "", Is.EqualTo(left == "100"),
            "the fight can be repeated until the place is complete");
    }

    [Test]
    public void Action_points_cannot_be_restored_without_the_gold()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 70);
        March.ConquestStart();
        // One gold is far below the price, so the purchase ends in a message that names the
        // 20,000.
        UserData.Instance.Gold = 1;
        March.BuyActionPoint();
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.ResourcePrice[0].Text, Is.EqualTo("20,000"));
    }

    /// <summary>
    /// A boss left with 30% twice in a row has 0.3 × 0.3 = 0.09 of its health, and the stored
    /// progress is the rest, 91. Places 1 and 4 keep the boss unit at full strength.
    /// </summary>
    [TestCase(1, "0", 1, 1)]
    [TestCase(4, "70,30,9", 1, 1)]
    [TestCase(5, "91", 0.09f, 1.2f)]
    [TestCase(6, "91", 0.09f, 1)]
    public void Only_the_wounds_of_a_single_boss_remain_after_two_defeats(int place, string left, float health,
        float attack)
    {
        const int Boss = 1004, Mob = 1002;
        ScriptManager.LoadAllScripts(true);
        March.ConquestStart();
        March.SelectStageId = place;
        // Measured before the defeats, as the base for the comparisons below.
        var (boss, mob) = (Strength(Boss), Strength(Mob));
        March.AddRecord(isWin: false, (30, 100), (50, 50));
        March.AddRecord(isWin: false, (30, 100), (9, 50));
        Assert.That(March.GetSelectStageData()!.Left, Is.EqualTo(left));
        // Dividing by the first value removes the adaptation to the rank and leaves only the
        // wounds.
        Assert.That((Strength(Boss).Hp / boss.Hp, Strength(Mob)), Is.EqualTo((health, mob)),
            "only the boss is weaker in the next battle");
        // Both values are from before the defeats, so the 1.2 at place 5 belongs to the boss
        // itself and not to its wounds.
        Assert.That(boss.Atk / mob.Atk, Is.EqualTo(attack).Within(0.001f), "the last boss is furious");

        static Handicap Strength(int unit) =>
            new ConquestMode().HandicapOf(new(unit, 1, 0) { IsOwn = false }, isBlue: false);
    }

    [Test]
    public void Clan_members_in_the_party_raise_the_attack()
    {
        ScriptManager.LoadAllScripts(true);
        March.ConquestStart();
        March.SelectStageId = 1;
        // Tries 0 to 7 members. Up to two add nothing, three add 5%, four 8% and five or more 12%.
        float[] attack = [.. Enumerable.Range(0, 8).Select(members =>
        {
            March.ClanMemberCount = members;
            return new ConquestMode().HandicapOf(new(1, 1, 0), isBlue: true).Atk;
        })];
        // The value without members is subtracted, because it already contains the bonus of the
        // place.
        Assert.That(attack.Select(one => one - attack[0]),
            Is.EqualTo(new[] { 0, 0, 0, 0.05f, 0.08f, 0.12f, 0.12f, 0.12f }).Within(0.001f));
        Assert.That(attack[0], Is.GreaterThan(1), "the place has a bonus, too");
    }

    [Test]
    public void Conquest_lasts_twenty_minutes_at_any_speed_and_its_boss_keeps_its_wounds()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 70);
        March.ConquestStart();
        Assert.That((March.LimitTime, string.Join(',', March.StageData.Select(stage => stage.mission))),
            Is.EqualTo((1200f, "1,1,2,3,4,5")));
        // At triple speed, the limit still falls by 10 seconds and not by 30.
        Loop.Clock.Scale = 3;
        Seconds(10);
        Assert.That(March.LimitTime, Is.EqualTo(1190).Within(0.5f));

        March.SelectStageId = 4;
        const int whole = 100_000;
        // The pair is current and full health, so 80,000 of 100,000 leave 80 percent.
        March.AddRecord(isWin: false, (whole * 4 / 5, whole), (0, 100));
        Assert.That((March.GetSelectStageData()!.Health, March.ActionPoint), Is.EqualTo((80, 2)));
        // The next battle needs absolute health, so the 80,000 return unchanged in the first of
        // six slots.
        Assert.That(March.GetSelectStageData()!.GetSummonTarget(0).Health,
            Is.EqualTo(new[] { whole * 4 / 5, 0, 0, 0, 0, 0 }));
        March.AddRecord(isWin: false);
        March.AskToRestoreActionPoints();
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.ResourcePrice[0].Text, Is.EqualTo("40,000"),
            "the price of four action points");
        March.AddRecord(isWin: true);
        // Defeats are recorded, too: two of them and the victory make three.
        Assert.That((March.GetSelectStageData()!.IsComplete, March.Records.Count), Is.EqualTo((true, 3)));
        // The limit follows the UTC clock. About 1,190 seconds were left, so this jump passes the
        // end, and LimitTime must stop at 0 instead of becoming negative.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        Seconds(0.1f);
        Assert.That((March.LimitTime, March.IsOver), Is.EqualTo((0f, true)));
    }
}
