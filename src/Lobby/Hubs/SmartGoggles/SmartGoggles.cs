/*
 * Fills a popup with the player's progress and one block of numbers per battle mode. OnShow runs
 * the whole update: it reads UserData and UserRecord afresh, then calls Show once for each mode.
 * Nothing is cached between openings, so a change in the record appears the next time OnShow runs.
 * The leaderboard list lies within the same popup, and OnClickBack therefore has two stages: it
 * closes the list first and the popup only after that.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// The player's statistics (players: Reading Lantern): battles, victories, kills and deaths by mode. Modes that the
/// player hasn't tried are covered by a cloth.
/// </summary>
public sealed class SmartGoggles : Screen
{
    public required ScrollArea Blocks { get; set; }
    public required UserBanner UserBanner { get; set; }
    public required Label Sync { get; set; }
    public required Label SyncExp { get; set; }
    public required Label Talk { get; set; }
    public required SceneObject GooglePlayLeaderBoardButton { get; set; }
    public required SmartGogglesLeaderboard Leaderboards { get; set; }

    static UserRecord Record => UserRecord.Instance;

    /// <summary>
    /// If the manager returns no popup, the null-conditional assignment is skipped and nothing
    /// happens.
    /// </summary>
    public static void SHOW() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SMART_GOGGLE)?.Active = true;

    public void OnClickBack()
    {
        // OnToggle ignores calls for half a second after the last accepted one, so going back
        // right after opening the list does nothing, and the popup stays open as well.
        if (Leaderboards.Object.Active) Leaderboards.OnToggle();
        else Object.Get<Popup>()!.Leave();
    }

    public void OnClickLeaderboards() => Leaderboards.OnToggle();

    protected override void OnCreate() => Object.Get<Popup>()!.CloseAction = OnClickBack;

    protected override void OnShow()
    {
        SoundManager.instance.PlayUISound(SoundManager.UISound.smart_goggle);
        // Set directly and not through OnToggle, which would flip the state and could be ignored
        // by its lock.
        Leaderboards.Object.Active = false;
        GooglePlayLeaderBoardButton.Active = GooglePlayManager.IsSignedIn;
        var user = UserData.Instance;
        UserBanner.SetDataByNickName(user.Nickname ?? "");
        Sync.Text = user.GetSync();
        SyncExp.Text = user.IsSyncMax()
            ? Lang.MSG("TOOL_TIP_SYNC_EXP_MAX")
            : $"{Digits.Read(user.Exp)} / {Digits.Read(user.GetNextSyncExp())}";
        Show("WORLD", Lang.MSG("WORLD"), Record.TotalWorld, Record.TotalWorldWin, Record.TotalWorldKill,
            Record.TotalWorldDeath);
        Show("CHALLENGE", Lang.MSG("CHALLENGE"), Record.TotalWorldChallenge, Record.TotalWorldChallengeWin,
            Record.TotalWorldChallengeKill, Record.TotalWorldChallengeDeath);
        Show("LEAGUE", Lang.MSG("LEAGUE"), Record.TotalLeague, Record.TotalLeagueWin, Record.TotalLeagueKill,
            Record.TotalLeagueDeath);
        // This mode has no victories, so the round takes the place of the wins. isRound changes
        // its heading and number format to match.
        Show("DEFENCE", Lang.MSG("DEFENCE"), Record.TotalDefence, Record.TotalDefenceRound, Record.TotalDefenceKill,
            Record.TotalDefenceDeath, isRound: true);
        Show("SUMMON", Lang.MSG("SUMMON"), Record.TotalSummon, Record.TotalSummonWin, Record.TotalSummonKill,
            Record.TotalSummonDeath);
        Show("CONQUEST", Lang.MSG("CONQUEST"), Record.TotalConquest, Record.TotalConquestWin, Record.TotalConquestKill,
            Record.TotalConquestDeath);
        int battles = Record.TotalWorld + Record.TotalWorldChallenge + Record.TotalLeague + Record.TotalDefence
            + Record.TotalSummon + Record.TotalConquest
            + Record.TotalCompetition;
        Talk.Text = battles > 0 ? Lang.Format("LANTERN_READS", battles) : Lang.MSG("LANTERN_WAITS");
        // The competition mode is unlocked later.
        Blocks.Object.Part("Content/COMPETITION").Active = Record.TotalCompetition > 0;
        Show("COMPETITION", Lang.MSG("COMPETITION"), Record.TotalCompetition, Record.TotalCompetitionWin,
            Record.TotalCompetitionKill, Record.TotalCompetitionDeath);
    }

    /// <summary>Shows the statistics of one battle mode.</summary>
    /// <param name="isRound">Whether the mode has no victories. The last round is shown instead.</param>
    void Show(string name, string title, int plays, int wins, int kills, int deaths, bool isRound = false)
    {
        // The name must equal that of a child of Content, as the block is found by it.
        var block = Blocks.Object.Part($"Content/{name}");
        block.Part<Label>("Title").Text = title;
        block.Part("Cloth").Active = plays == 0;
        // The order here, in counts and among the children of Titles and Values must be the same,
        // because one index addresses them together.
        string[] heads = ["RECORD_JOIN", isRound ? "RECORD_ROUND" : "RECORD_WIN", "RECORD_KILL", "RECORD_DEATH"];
        int[] counts = [plays, wins, kills, deaths];
        // Index of the large number: victories if there are any, otherwise battles. The others are small.
        int most = wins > 0 ? 1 : 0;
        for (int i = 0; i < heads.Length; i++)
        {
            var (head, value) = (block.Part("Titles").Children[i], block.Part("Values").Children[i]);
            head.Get<Label>()!.Text = Lang.MSG(heads[i]);
            value.Get<Label>()!.Text = isRound && i == 1 ? Digits.Text(wins) : UIDefine.POINT_WITH_K(counts[i]);
            // A small entry is hidden if it is zero or is already shown large. With 12 battles, 0
            // wins, 30 kills and 4 deaths, the battles are large and only kills and deaths stay
            // small. With 5 wins, the wins are large and the 12 battles join the small ones.
            head.Active = value.Active = i != most && counts[i] > 0;
        }
        block.Part("Plate").Active = block.Part("Most").Active = block.Part("MostTitle").Active = plays > 0;
        // Copies the text that the loop has just written, so it must come after the loop. The
        // source label is hidden by then, but its text is set all the same.
        block.Part<Label>("Most").Text = block.Part("Values").Children[most].Get<Label>()!.Text;
        block.Part<Label>("MostTitle").Text = Lang.MSG(heads[most]);
    }
}
