using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Sells additional tries, and a higher chance of super mods, for defence, summons and tombstones. The player pays with
/// super balls.
/// </summary>
static class WarIslandShop
{
    /// <summary>
    /// Number that stands for the defence mode in requests to the server. Summon and Tombstone are the numbers of the
    /// other two modes.
    /// </summary>
    public const int Defence = 0, Summon = 1, Tombstone = 2;

    static UserRecord Record => UserRecord.Instance;

    static int Luck => (int)MathF.Round((ContentSuperDiceUp.SUPER_UP_RATE - 1) * 100);

    /// <summary>Number of additional tries that the player has bought today for a mode.</summary>
    public static int BoughtTries(int kind) =>
        kind switch
        {
            Summon => Record.DailySummonPlayCharge,
            Tombstone => Record.DailyTombstonePlayCharge,
            _ => Record.DailyDefencePlayCharge,
        };

    /// <summary>Whether the player has bought a higher chance of super mods for today.</summary>
    public static bool IsLucky(int kind) =>
        kind switch
        {
            Summon => Record.SummonSuperUP,
            Tombstone => Record.TombstoneSuperUP,
            _ => Record.DefenceSuperUP,
        };

    /// <summary>Text with the number of tries for today in a mode. It is red if none is left.</summary>
    public static string TriesText(int kind) =>
        Lang.Format(kind == Tombstone ? "TOMBSTONE_TRY_COUNT" : "FELLOWSHIP_COUNT", FormatCount(Tries(kind).Left),
            Tries(kind).Most);

    /// <summary>Returns how many tries are left, and how many there are in a day.</summary>
    static (int Left, int Most) Tries(int kind) => kind switch
    {
        Summon => (Record.GetRemainSummonChallengeCount(), Record.GetMaxSummonChallengeCount()),
        Tombstone => (Record.GetRemainTombStoneChallengeCount(), Record.GetMaxTombStoneChallengeCount()),
        _ => (Record.GetRemainDefenceChallengeCount(), Record.GetMaxDefenceChallengeCount()),
    };

    /// <summary>Offers to buy another try for today.</summary>
    public static void AskForTry(int kind, [Owned] Action bought)
    {
        if (!TopPanel.IsToday()) return; // A new day brings free tries.
        int left = ContentPlayCharge.MAX_CHARGE_COUNT - BoughtTries(kind);
        string text = Lang.Format("CONTENT_TRY_COUNT_UP_QUESTION", ContentPlayCharge.USE_BALL_SUPER_COUNT,
            ContentPlayCharge.CONTENT_CHARGE_COUNT, FormatCount(left), ContentPlayCharge.MAX_CHARGE_COUNT);
        PopupMessage.QUESTION(null, "", text, "", modal: true, Buy, null);

        void Buy()
        {
            if (left <= 0) ShowMessage(Lang.MSG("CONTENT_TRY_COUNT_UP_ERROR_1"));
            else if (HasBalls(ContentPlayCharge.USE_BALL_SUPER_COUNT))
                ContentPlayCharge.Request(kind, reply => Bought(reply, bought));
        }
    }

    /// <summary>Offers to buy a higher chance of super mods for today.</summary>
    public static void AskForLuck(int kind, [Owned] Action bought)
    {
        if (!TopPanel.IsToday()) return;
        int end = TimeUtil.ConverterUTCToTimeDatetime(0, 0, 0).Hour;
        PopupMessage.QUESTION(null, "",
            Lang.Format("CONTENT_DICE_UP_QUESTION", ContentSuperDiceUp.USE_BALL_SUPER_COUNT, Luck),
            end == 0 ? Lang.MSG("CONTENT_DICE_UP_TODAY") : Lang.Format("CONTENT_DICE_UP_QUESTION_1", end), modal: true,
            Buy, null);

        void Buy()
        {
            if (IsLucky(kind)) ShowMessage(Lang.Format("CONTENT_DICE_UP_ERROR_1", Luck));
            else if (Tries(kind).Left <= 0) ShowMessage(Lang.MSG("CONTENT_DICE_UP_ERROR_0"));
            else if (HasBalls(ContentSuperDiceUp.USE_BALL_SUPER_COUNT))
                ContentSuperDiceUp.Request(kind, reply => Bought(reply, bought));
        }
    }

    /// <summary>Calls an action if the purchase has succeeded.</summary>
    static void Bought(HttpHandler reply, Action bought)
    {
        if (reply.IsSucceed()) bought();
    }

    /// <summary>Returns whether the player has enough super balls. If not, offers to open the relay station.</summary>
    static bool HasBalls(int count)
    {
        if (UserData.Instance.BallSuper >= count) return true;
        PopupMessage.QUESTION(null, "", Lang.MSG("SUPER_UP_NO_SUPER_BALL"), "", modal: true,
            static () => UIViewManager.Instance.PushView(View.relayStation), null);
        return false;
    }

    static void ShowMessage(string text) => PopupMessage.MSG(null, "", text, modal: true, null);

    static string FormatCount(int left) => left > 0 ? Digits.Text(left) : "<color=red>0</color>";
}
