/*
 * Sells extra tries and luck for the three kinds of challenge. Both AskFor methods first check
 * that the day has not turned, then put a question whose Buy weighs the limits, then the yarn, and
 * only then sends the request. The caller's action runs through Bought once the server agrees.
 * Counts and lucky flags are read from UserRecord by kind.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>What golden yarn buys on Drumrock and at the Quiet Stones: one more try, or a lucky day.</summary>
static class WarIslandShop
{
    /// <summary>
    /// These numbers also go out with the requests as the kind. In the switches here, any value but
    /// Summon and Tombstone is treated as Defence.
    /// </summary>
    public const int Defence = 0, Summon = 1, Tombstone = 2;

    static UserRecord Record => UserRecord.Instance;

    /// <summary>
    /// The gain in percent. Rounded because a float rate of 1.15 gives about 14.999998, which a
    /// bare cast would cut to 14.
    /// </summary>
    static int Luck => (int)MathF.Round((ContentSuperDiceUp.SUPER_UP_RATE - 1) * 100);

    public static int BoughtTries(int kind) =>
        kind switch { Summon => Record.DailySummonPlayCharge, Tombstone => Record.DailyTombstonePlayCharge, _ => Record.DailyDefencePlayCharge };

    public static bool IsLucky(int kind) => kind switch { Summon => Record.SummonSuperUP, Tombstone => Record.TombstoneSuperUP, _ => Record.DefenceSuperUP };

    /// <summary>Today's tries, red when none is left.</summary>
    public static string TriesText(int kind) =>
        Lang.FORMAT(kind == Tombstone ? "TOMBSTONE_TRY_COUNT" : "FELLOWSHIP_COUNT", Counted(Tries(kind).Left), Tries(kind).Most);

    static (int Left, int Most) Tries(int kind) => kind switch
    {
        Summon => (Record.GetRemainSummonChallengeCount(), Record.GetMaxSummonChallengeCount()),
        Tombstone => (Record.GetRemainTombStoneChallengeCount(), Record.GetMaxTombStoneChallengeCount()),
        _ => (Record.GetRemainDefenceChallengeCount(), Record.GetMaxDefenceChallengeCount()),
    };

    public static void AskForTry(int kind, [Owned] Action bought)
    {
        if (!TopPanel.IsToday()) return; // The new day brings tries for nothing.
        // Purchases still open, not tries: with a limit of 3 and 1 bought, 2 are left. Buy uses
        // this same number when the player agrees.
        int left = ContentPlayCharge.MAX_CHARGE_COUNT - BoughtTries(kind);
        string text = Lang.FORMAT("CONTENT_TRY_COUNT_UP_QUESTION", ContentPlayCharge.USE_BALL_SUPER_COUNT, ContentPlayCharge.CONTENT_CHARGE_COUNT,
            Counted(left), ContentPlayCharge.MAX_CHARGE_COUNT);
        PopupMessage.QUESTION(null, "", text, "", modal: true, Buy, null);

        void Buy()
        {
            if (left <= 0) Say(Lang.MSG("CONTENT_TRY_COUNT_UP_ERROR_1"));
            else if (HasYarn(ContentPlayCharge.USE_BALL_SUPER_COUNT)) ContentPlayCharge.Request(kind, reply => Bought(reply, bought));
        }
    }

    public static void AskForLuck(int kind, [Owned] Action bought)
    {
        if (!TopPanel.IsToday()) return;
        // The hour on the converted clock at which the UTC day turns. At 0 the words can simply
        // say today; at 9 they name the hour.
        int end = TimeUtil.ConverterUTCToTimeDatetime(0, 0, 0).Hour;
        PopupMessage.QUESTION(null, "", Lang.FORMAT("CONTENT_DICE_UP_QUESTION", ContentSuperDiceUp.USE_BALL_SUPER_COUNT, Luck),
            end == 0 ? Lang.MSG("CONTENT_DICE_UP_TODAY") : Lang.FORMAT("CONTENT_DICE_UP_QUESTION_1", end), modal: true, Buy, null);

        void Buy()
        {
            // Luck already bought is refused first, then luck with no try left to use it on. Yarn
            // comes last, because HasYarn opens a question of its own.
            if (IsLucky(kind)) Say(Lang.FORMAT("CONTENT_DICE_UP_ERROR_1", Luck));
            else if (Tries(kind).Left <= 0) Say(Lang.MSG("CONTENT_DICE_UP_ERROR_0"));
            else if (HasYarn(ContentSuperDiceUp.USE_BALL_SUPER_COUNT)) ContentSuperDiceUp.Request(kind, reply => Bought(reply, bought));
        }
    }

    static void Bought(HttpHandler reply, Action bought)
    {
        // On failure the caller hears nothing.
        if (reply.IsSucceed()) bought();
    }

    /// <summary>Else the way to the yarn is offered.</summary>
    static bool HasYarn(int count)
    {
        // Having exactly the price is enough.
        if (UserData.Instance.BallSuper >= count) return true;
        PopupMessage.QUESTION(null, "", Lang.MSG("SUPER_UP_NO_SUPER_BALL"), "", modal: true, static () => UIViewManager.Instance.PushView(View.relayStation),
            null);
        return false;
    }

    static void Say(string text) => PopupMessage.MSG(null, "", text, modal: true, null);

    /// <summary>
    /// Anything below zero is also shown as a red 0.
    /// </summary>
    static string Counted(int left) => left > 0 ? Digits.Text(left) : "<color=red>0</color>";
}
