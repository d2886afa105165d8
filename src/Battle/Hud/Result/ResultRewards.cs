namespace Fablemarch.Battle;

/// <summary>Widget that shows the rewards of a battle one after the other.</summary>
public sealed class ResultRewards : Widget
{
    const float FirstRowDelay = 0.35f, RowInterval = 0.2f; // Seconds before the first row, and between two rows.

    bool isHurried;

    /// <summary>Whether some rewards haven't appeared yet.</summary>
    public bool IsPlaying { get; private set; }

    public SceneObject Head { get; set; } = null!;

    /// <summary>Row that contains all rewards.</summary>
    public Layout Things { get; set; } = null!;

    /// <summary>Text shown instead of the rewards if the player gets them later, or none.</summary>
    public SceneObject Later { get; set; } = null!;

    public ResultRow RewardSync { get; set; } = null!;

    public Label Sync { get; set; } = null!;

    /// <summary>Progress bar towards the player's next sync rate (account progress in percent).</summary>
    public Image SyncBar { get; set; } = null!;

    public ResultRow RewardGold { get; set; } = null!;

    public ResultRow RewardChip { get; set; } = null!;

    public ResultRow RewardBall { get; set; } = null!;

    public ResultRow RewardBallSuper { get; set; } = null!;

    public ResultRow RewardSpray { get; set; } = null!;

    public SprayPanel Spray { get; set; } = null!;

    public ResultRow RewardMod { get; set; } = null!;

    public ModPanel Mod { get; set; } = null!;

    public ResultRow RewardItem { get; set; } = null!;

    public ItemPanel Item { get; set; } = null!;

    public ResultRow RewardPoint { get; set; } = null!;

    public ResultRow RewardRank { get; set; } = null!;

    public ResultRow RewardBoxPoint { get; set; } = null!;

    /// <summary>Rows for the mods from several battles, one row for each rank of mods.</summary>
    public List<ResultRow> RewardMods { get; set; } = [];

    ResultRow[] All =>
        [RewardSync, RewardGold, RewardChip, RewardBall, RewardBallSuper, RewardSpray, RewardMod, RewardItem,
            RewardPoint, RewardRank, RewardBoxPoint, .. RewardMods];

    public void Play(List<ResultUIData> results, bool isSingle, ResultUIManager screen)
    {
        foreach (var row in All)
        {
            row.Object.Active = false;
            row.Object.GetOrAdd<Button>().Tapped = () => screen.OnClickReward(row.Reward);
        }
        bool isFriendly = results is [{ kind: GameMaster.SceneType.FRIENDLY }, ..];
        Later.Active = isFriendly || !BattleMode.Current.RewardsImmediately;
        Later.Get<Label>()!.Key = isFriendly ? "FRIENDLY_PAYS_NOTHING" : "CONQUEST_PAYS_LATER";
        string remark = FindRemark(results, isSingle);
        Head.Get<Label>()!.Text = Lang.MSG("RESULT_REWARDS") + (remark == "" ? "" : $" · {remark}");
        ResultRow[] rows = Later.Active ? [] : [.. isSingle ? Rows(results[0], screen) : Rows(results)];
        // The sync has a heading of its own.
        Head.Active = Later.Active || rows.Any(row => row != RewardSync);
        FitThings(rows);
        if (!Later.Active) Start(Appear(rows));
    }

    static string FindRemark(List<ResultUIData> results, bool isSingle)
    {
        // In a series of battles, the rewards are those of the last one.
        if (isSingle && GameMaster.Instance.GetLastRetryCount() > 0)
            return Lang.Format("REPEAT_BATTLE_COUNT", results[0].repeatCount);
        // Gold always includes the price of a defence.
        bool hasPrice = !isSingle && results.Exists(static result => result.gold > 0);
        return hasPrice ? Lang.MSG("DEFENCE_PRICE_INCLUDED") : "";
    }

    /// <summary>Shows the remaining rewards at once.</summary>
    public void Hurry() => isHurried = true;

    /// <summary>Updates the rows after heroes have equipped some of the rewards.</summary>
    public void Refresh(List<ResultUIData> results, bool isSingle)
    {
        if (isSingle)
        {
            if (results[0].item_id == 0) RewardItem.Object.Active = false;
            if (results[0].mod_id == 0) RewardMod.Object.Active = false;
            return;
        }
        for (int rank = 0; rank < RewardMods.Count; rank++)
            if (CountMods(results, rank) is > 0 and var count) RewardMods[rank].With(Plain(count));
            else RewardMods[rank].Object.Active = false;
    }

    /// <summary>Makes the rewards smaller if they would otherwise be wider than their row.</summary>
    void FitThings(ResultRow[] rows)
    {
        float width = rows.Sum(row => row.Rect.Size.X + Things.Gap.X) - Things.Gap.X;
        float scale = Things.Rect.Size.X < width ? Things.Rect.Size.X / width : 1;
        Things.Transform.LocalScale = new(scale, scale, 1);
    }

    IEnumerator<Wait> Appear(ResultRow[] rows)
    {
        (IsPlaying, isHurried) = (true, false);
        foreach (var row in rows)
        {
            row.Object.Active = true; // Already active while invisible, so that the others don't move aside later.
            row.Object.GetOrAdd<Group>().Alpha = 0;
        }
        yield return Wait.Seconds(FirstRowDelay);
        foreach (var row in rows)
        {
            row.Object.Get<TweenPlayer>()!.Play("on");
            if (!isHurried) yield return Wait.Seconds(RowInterval);
            row.ShowGlow();
        }
        IsPlaying = false;
    }

    IEnumerable<ResultRow> Rows(ResultUIData result, ResultUIManager screen)
    {
        if (UserData.Instance.ShowsSync) yield return WithSync(result.exp);
        if (result.gold > 0) yield return RewardGold.With(result.GetGoldString());
        if (result.chip > 0) yield return RewardChip.With(result.GetChipString());
        if (result.ball > 0) yield return RewardBall.With(result.GetBallString());
        if (result.ball_super > 0) yield return RewardBallSuper.With(result.GetBallSuperString());
        if (result.spray_id > 0)
        {
            Spray.SetData(SprayScript.GET(result.spray_id), hidePanel: true);
            yield return RewardSpray.With(result.GetSprayString());
        }
        if (result.mod_id > 0)
        {
            Mod.SetData(ModPanel.TYPE.NAME, result.mod_id, false);
            yield return RewardMod.With(screen.IsModUseful(result.mod_id) ? Mod.Script!.Rank : UIDefine.RANK.NONE);
        }
        if (result.item_id > 0)
        {
            Item.SetData(ItemPanel.TYPE.NAME, result.item_id, false);
            yield return RewardItem.With(screen.IsItemUseful(result.item_id) ? Item.Script!.Rank : UIDefine.RANK.NONE);
        }
        bool isFirstDay = ITutorial.Current.IsPlaying; // The tutorial has not explained the rankings yet.
        if (result.IsRanked && !isFirstDay) yield return RewardPoint.With(result.GetPointString());
        if (!BattleMode.Get(result.kind).HasRanking) yield break;
        // The points of this battle, not their total.
        if (!isFirstDay) yield return RewardRank.With((result.win_point > 0 ? "+" : "") + result.GetWinPointString());
        if (result.box_point > 0) yield return RewardBoxPoint.With(result.GetBoxPointString());
    }

    IEnumerable<ResultRow> Rows(List<ResultUIData> results)
    {
        if (UserData.Instance.ShowsSync) yield return WithSync(results.Sum(result => result.exp));
        if (results.Sum(result => result.gold) is > 0 and var gold)
            yield return RewardGold.With(gold.ToString("#,##0", Lang.Notation));
        if (results.Sum(result => result.ball) is > 0 and var ball)
            yield return RewardBall.With(ball.ToString(Notation.Times, Lang.Notation));
        for (int rank = 0; rank < RewardMods.Count; rank++)
            if (CountMods(results, rank) is > 0 and var count) yield return RewardMods[rank].With(Plain(count));
        if (results.Count > 1 || results is [{ isWin: true }])
            yield return RewardPoint.With(results[^1].GetPointString());
    }

    /// <summary>Fills in the row with the gained sync.</summary>
    ResultRow WithSync(int exp)
    {
        var user = UserData.Instance;
        int before = user.GetSyncRate(user.Exp - exp);
        string now = user.GetSync();
        Sync.Text = before < user.GetSyncRate(user.Exp) ? $"{before}{Lang.PERCENT} → {now}" : now;
        SyncBar.Amount = user.IsSyncMax() ? 1 : (float)user.Exp / user.GetNextSyncExp();
        string gained = exp == 0 ? "-" : $"+{Plain(exp)}";
        return RewardSync.With(
            user.IsSyncMax() ? gained : $"{gained}  ({Plain(user.Exp)}/{Plain(user.GetNextSyncExp())})");
    }

    static int CountMods(List<ResultUIData> results, int rank) =>
        results.Count(result => (int?)ModScript.GET(result.mod_id)?.Rank == rank);

    /// <summary>Formats a number without separators.</summary>
    static string Plain(int number) => number.ToString(Lang.Notation);
}
