using System.Globalization;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests that start battles of every kind from the lobby.</summary>
public abstract class BattleStartBed : TutorialBed
{
    /// <summary>Stands in place of a stage for a player whose tutorial continues at its first match.</summary>
    protected const string FirstDay = "first day";

    /// <summary>Game time in seconds after a touch.</summary>
    protected const float Reaction = 0.5f;

    /// <summary>
    /// IDs of the heroes in the usual lineups. The heroes of the last one are weak, and in the world it has only two.
    /// </summary>
    static readonly string[] usual = ["5,57,10,22,16", "7,2,53,58,42", "13,23,60,36,28"];

    protected static GameMaster Master => GameMaster.Instance;

    /// <summary>Starts a battle as the buttons of the lobby do. The lobby must be open.</summary>
    /// <param name="battle">
    /// The mode; then the number of a tale, of a place of the conquest or of a friend's clan, or the rank of a new
    /// giant; or "twice" for a series.
    /// </param>
    /// <param name="more">Number of battles that follow by themselves.</param>
    protected GameMaster.SceneType StartBattle(string battle, int more = 0)
    {
        string[] words = battle.Split(' ');
        var type = Enum.Parse<GameMaster.SceneType>(words[0], ignoreCase: true);
        _ = int.TryParse(words.ElementAtOrDefault(1), CultureInfo.InvariantCulture, out int number);
        Master.IsTombstone = type == GameMaster.SceneType.TOMBSTONE;
        if (type == GameMaster.SceneType.STAGE) Master.SetSelectedStage(number);
        else if (type == GameMaster.SceneType.TOMBSTONE) FindTombstone();
        else if (type == GameMaster.SceneType.FRIENDLY) FindFriend(number);
        else if (type == GameMaster.SceneType.CONQUEST)
        {
            Nets.CONQUEST.Close(); // The server would refuse the results, because the player is in no party.
            if (!ConquestGameManager.Instance.IsOnConquest) ConquestGameManager.Instance.ConquestStart();
            ConquestGameManager.Instance.SelectStageId = number;
        }
        else if (type == GameMaster.SceneType.WARISLAND_SUMMON && number > 0) WakeGiant(number);
        if (words[^1] == "twice") more++;
        while (more-- > 0) Master.IncRetry(BattleMode.Get(type).Lineup);
        Master.RequestBattle(type, isStart: true);
        return type;
    }

    void FindTombstone()
    {
        TombstoneUser? foe = null;
        TombstoneUserList.Request(0, 0, reply => foe = reply.list[0]);
        Until(() => foe != null, "the opponents");
        LineupManager.Instance.SetTombstoneEnemyLineup(foe!.nickname, foe.hero_info,
            UIDefine.CONVERT_STRING_TO_INT_ARR(foe.formation), foe.chain_attack, foe.stage_id, 0, 0);
    }

    /// <summary>Dismisses the giant and wakes another one.</summary>
    void WakeGiant(int rank)
    {
        foreach (int chosen in (int[])[0, rank])
        {
            bool isDone = false;
            SummonInit.Request(chosen, _ => isDone = true);
            Until(() => isDone, "the giant");
            Seconds(Reaction); // The game ignores a second request within half a second.
        }
    }

    /// <summary>Joins an open clan and selects its leader as the opponent.</summary>
    /// <param name="place">Place of the clan in the list of open clans, from 0.</param>
    void FindFriend(int place)
    {
        string friend = "";
        ClanList.Request(0, list =>
        {
            var clan = list.list.Where(clan => clan.visible).ElementAt(place);
            ClanJoin.Request(clan.seq, _ => friend = clan.master_nickname);
        });
        Until(() => friend != "", "an open clan");
        Master.SelectedBattle.Opponent = new(friend);
    }

    /// <summary>
    /// Gives the player three lineups with the progress that is usual at a stage. On the first day, he has five heroes,
    /// and the tutorial continues at its first match.
    /// </summary>
    internal static void Prepare(Account account, string reached)
    {
        var content = GameContent.Find();
        if (reached == FirstDay)
        {
            int[] heroes = [.. content.TutorialSteps.Day.Where(step => step.IsPair).Select(pair => pair.Left)];
            account.DueStep = content.TutorialSteps.Day.First(step => step.IsMatch).Id;
            account.Heroes = [.. heroes.Select(id =>
                new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item })];
            account.Lineups = AccountFactory.Lineups(string.Join(',', heroes), LoginLineupInfo.FirstFormation, "0,0,0");
            return;
        }
        string[] words = reached.Split(' ');
        bool isUsual = words.Length == 1;
        int[][] lineups = [.. (isUsual ? usual : words[1..]).Select(heroes => RequestContext.Numbers(heroes, 5))];
        var (progress, (tale, page, _)) = (Progress.At(words[0]), OfflinePlayer.Find(words[0]));
        (account.Exp, account.Gold) = (5000, 500_000);
        foreach (int id in lineups.SelectMany(heroes => heroes)) account.AddHero(id, content);
        foreach (var hero in account.Heroes)
            (hero.r, hero.t) = isUsual && lineups[2].Contains(hero.id) ? (1, 1) : (progress.Rank, progress.Tech);
        for (int kind = 0; kind < account.Lineups.Length; kind++)
            for (int slot = 0; slot < lineups.Length; slot++)
            {
                int count = isUsual && kind == LineupKind.World && slot == 2 ? 2 : 5;
                account.Lineups[kind].line_up[slot] =
                    string.Join(',', lineups[slot].Take(count).Concat(new int[5 - count]));
                account.OwnLineups.Add(Account.LineupNumber(kind, slot));
            }
        foreach (var stage in account.Stages)
            stage.stage_now = stage.id < tale.ID ? content.Stages[stage.id].Pages + 1 : stage.id == tale.ID ? page : 1;
        (account.Records.SummonRank, account.Records.SummonHP) = (1, "50000,900,900,900,900,900");
    }
}
