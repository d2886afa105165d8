using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Battle;

/// <summary>
/// Manages a player's conquest, a party game on its own map: time left, action points, and progress at each place
/// (battle location).
/// </summary>
public sealed partial class ConquestGameManager : Singleton<ConquestGameManager>
{
    public const int MaxActionPoints = ConquestRanks.MaxActionPoints;

    const float TimeStep = 0.5f; // The remaining time is rounded up to a multiple of these seconds.
    const float RetryInterval = 10; // Seconds until a fight that the server has failed to count is sent again.
    const float StartFury = 0.2f; // Share by which the attack of the last boss is increased at the start of a conquest.

    const int PlaceBuffId = 7116; // ID of the buff that the heroes get at each place of the map.
    const int SuperMonsterId = 9410; // Unit ID of the super monster at most places.
    const int OtherSuperMonsterId = 9400; // Unit ID of the super monster at the place OtherSuperMonsterPlace.
    const int OtherSuperMonsterPlace = 17; // ID of the only place on the map with OtherSuperMonsterId.
    const int MissionCount = 6; // Number of missions. The places from this number on share the last one.

    /// <summary>
    /// Fights that the server hasn't confirmed yet, oldest first; null until those of an earlier run of the game were
    /// loaded.
    /// </summary>
    List<UnsentFight>? unsentFights;

    DateTime end;

    public enum SignalKind { None, Battle, Help }

    /// <summary>Raised when the state of a place has changed. The argument is the ID of the place.</summary>
    public static event Action<int> OnChangeStage = delegate { };

    public static event Action OnChangeGameData = delegate { };

    public static event Action<Record> OnAddRecordData = delegate { };

    /// <summary>Raised when <see cref="Records"/> was replaced after a reconnect.</summary>
    public static event Action RecordsRestored = delegate { };

    /// <summary>Price in gold of one action point, by rank of the party.</summary>
    public static ReadOnlySpan<int> ACTION_POINT_PRICE => ConquestRanks.ActionPointPrices;

    /// <summary>ID of the party.</summary>
    public long Party { get; set; }

    /// <summary>Rank of the party, from 0 for E.</summary>
    public int rank { get; set; }

    /// <summary>Number of party members from the player's clan, including the player.</summary>
    public int ClanMemberCount { get; set; }

    /// <summary>Whether the player takes part in a conquest. Stays true when its time is over.</summary>
    public bool IsOnConquest { get; private set; }

    public bool IsOver => LimitTime <= 0;

    /// <summary>State of each place on the conquest map. Empty before the first conquest.</summary>
    public Stage[] StageData { get; private set; } = [];

    /// <summary>Fights of all members, oldest first.</summary>
    public List<Record> Records { get; } = [];

    /// <summary>Number of fights that the player has won in this conquest.</summary>
    public int Won => StageData.Sum(place => place.Won);

    /// <summary>Seconds until the conquest ends. Counts real time, independent of the speed of battles.</summary>
    public float LimitTime { get; private set => RaiseGameDataChanged(field = value); }

    public float SkeletonKingFury { get; private set => RaiseGameDataChanged(field = value); }

    public int ActionPoint { get; private set => RaiseGameDataChanged(field = value); }

    /// <summary>ID of the selected place. 0 for none.</summary>
    public int SelectStageId { get; set; }

    /// <summary>
    /// Rank of all enemies at the selected place, which determines their strength. Depends on the place and on the rank
    /// of the party.
    /// </summary>
    public int UnitRank => ConquestScript.GET_RANK(SelectStageId, rank);

    /// <summary>Starts a conquest with a fresh map.</summary>
    /// <param name="left">Seconds left.</param>
    public void ConquestStart(float left = ConquestRanks.Length)
    {
        Records.Clear();
        SelectStageId = 0;
        StageData = [.. Enumerable.Range(0, ConquestScript.CONQUEST_STAGE_MAX()).Select(i => new Stage
        {
            id = i + 1, mission = Math.Clamp(i, 1, MissionCount), buff = PlaceBuffId,
            named_id = i + 1 == OtherSuperMonsterPlace ? OtherSuperMonsterId : SuperMonsterId,
        })];
        (IsOnConquest, end) = (true, Clock.Utc.AddSeconds(left));
        LimitTime = left;
        SkeletonKingFury = StartFury;
        ActionPoint = ConquestRanks.StartActionPoints;
    }

    /// <summary>Ends the conquest for this player. The other members of the party continue.</summary>
    public void Leave() => (IsOnConquest, LimitTime) = (false, 0);

    public Stage? GetStageData(int id) => Array.Find(StageData, one => one.id == id);

    public Stage? GetSelectStageData() => GetStageData(SelectStageId);

    [FixedName] public int GetSummonId() => GetSelectStageData()?.named_id ?? 0;

    /// <summary>Asks whether the player wants to restore all action points for gold.</summary>
    public void AskToRestoreActionPoints() =>
        PopupMessage.RESOURCE_GOLD(RestPrice, null, Lang.MSG("ACTION_POINT_BUY_QUESTION"), "", modal: true,
            BuyActionPoint);

    public void BuyActionPoint()
    {
        if (UserData.Instance.Gold < RestPrice) PopupMessage.NOT_ENOUGH_GOLD(RestPrice);
        else ConquestRest.REQ();
    }

    /// <summary>
    /// Sends a signal at a place to the party, for example a call for help. Ignored while the place has another signal.
    /// </summary>
    public void SendSignal(int id, SignalKind signal)
    {
        if (GetStageData(id) is { signal: SignalKind.None }) ConquestSignal.REQ(id, (int)signal);
    }

    /// <summary>
    /// Adds the result of a battle to the selected place and reports it to the server. Does nothing if the player has
    /// lost his place in the party during the battle.
    /// </summary>
    /// <param name="left">Health of the boss or the super monster's core, then of each part. Empty without such an
    /// enemy.</param>
    public void AddRecord(bool isWin, params IReadOnlyList<(int Now, int Whole)> left)
    {
        if (!IsOnConquest || GetSelectStageData() is not { } place) return;
        place.Fight(isWin, left);
        if (!isWin) ActionPoint = Math.Max(0, ActionPoint - 1);
        var fight = new UnsentFight(Party, place.id, isWin,
            CompressUtil.Compression(UIDataManager.Instance.battleLog), place.Left,
            At: (int)(ConquestRanks.Length - LimitTime));
        unsentFights ??= UnsentFight.Load();
        unsentFights.Add(fight);
        UnsentFight.Save(unsentFights);
        Send(fight);
        Write(place.id, isWin, Own);
        OnChangeStage(place.id);
    }

    protected override void OnFrame()
    {
        if (LimitTime <= 0) return;
        float left = Math.Max(0, MathF.Ceiling((float)(end - Clock.Utc).TotalSeconds / TimeStep) * TimeStep);
        if (left < LimitTime) LimitTime = left;
    }

    static string Own => UserData.Instance.Nickname ?? "";

    int RestPrice => ACTION_POINT_PRICE[rank] * (MaxActionPoints - ActionPoint);

    /// <summary>
    /// Shows the progress that the server knows, with the fights that it doesn't know yet. Those from before the start
    /// of the game are sent now.
    /// </summary>
    public void Resume(ConquestLogin said)
    {
        var earlier = unsentFights == null ? UnsentFight.Load() : [];
        unsentFights ??= earlier;
        unsentFights.RemoveAll(fight => fight.Party != said.party);
        Confirm(said.logs);
        foreach (var fight in earlier) Send(fight);
        if (!IsOnConquest || said.feet is not { } feet) return;
        ShowActionPoints(feet);
        foreach (var place in StageData)
        {
            place.Restore(said.wins.ElementAtOrDefault(place.id - 1), said.left.ElementAtOrDefault(place.id - 1) ?? []);
            if (unsentFights.FindLast(fight => fight.Place == place.id) is { } last) place.Restore(last.Left);
            OnChangeStage(place.id);
        }
        if (said.records is { } records) RestoreRecords(records);
        foreach (var call in said.signals)
            if (GetStageData(call.place) is { signal: SignalKind.None }) call.Succeeded(); // As if it came now.
    }

    static void Send(UnsentFight fight) => ConquestFight.REQ(fight.Place, fight.Log, fight.Left, fight.At);

    /// <summary>Forgets the fights that the server has counted.</summary>
    /// <param name="logs">Hashes of their logs.</param>
    void Confirm(string[] logs)
    {
        unsentFights ??= [];
        unsentFights.RemoveAll(fight => logs.Contains(fight.Hash));
        UnsentFight.Save(unsentFights);
    }

    void Handle(ConquestFight said)
    {
        Confirm(said.logs);
        ShowActionPoints(said.feet);
    }

    void SendFirst()
    {
        if (unsentFights is [var first, ..]) Send(first);
    }

    /// <summary>Forgets the fights of a conquest that was paid. The server has refused those that are left.</summary>
    void Handle(ConquestExit said)
    {
        bool isPaid = said.info == null && said.t_gold != null; // Otherwise the server has failed to pay.
        if (!isPaid || unsentFights is not { Count: > 0 }) return;
        unsentFights.Clear();
        UnsentFight.Save(unsentFights);
    }

    /// <param name="feet">Number that the server knows.</param>
    void ShowActionPoints(int feet) =>
        ActionPoint = Math.Max(0, feet - unsentFights!.Count(static fight => !fight.IsWon));

    /// <summary>
    /// Sends a fight again later if the server has failed to count it. Forgets one that the server has refused, and
    /// asks for the state of the map. The server answers in the order of the fights, so it is the first one.
    /// </summary>
    void HandleRefusal(ErrorCode error)
    {
        if (unsentFights is not { Count: > 0 }) return;
        if (error == ErrorCode.None)
        {
            After(RetryInterval, SendFirst);
            return;
        }
        unsentFights.RemoveAt(0);
        UnsentFight.Save(unsentFights);
        ConquestLogin.REQ();
    }

    void Write(int place, bool isWin, string nickname)
    {
        Records.Add(new(place, isWin, nickname, Clock.Utc.ToLocalTime()));
        OnAddRecordData(Records[^1]);
    }

    /// <summary>
    /// Replaces the list of fights by that of the server, which has those that the game has missed, and adds the
    /// player's own fights that the server doesn't know yet.
    /// </summary>
    void RestoreRecords(IEnumerable<ConquestRecord> known)
    {
        var (now, begun) = (Clock.Utc, end.AddSeconds(-ConquestRanks.Length));
        Records.Clear();
        Records.AddRange(known.Select(fight =>
            new Record(fight.place, fight.won, fight.nickname, now.AddSeconds(-fight.ago).ToLocalTime())));
        Records.AddRange(unsentFights!.Select(fight =>
            new Record(fight.Place, fight.IsWon, Own, begun.AddSeconds(fight.At).ToLocalTime())));
        RecordsRestored();
    }

    void ShowSignal(ConquestSignal said)
    {
        if (GetStageData(said.place) is not { } place) return;
        place.signal = (SignalKind)said.signal;
        OnChangeStage(place.id);
        place.Fading.Stop(); // Otherwise, the signal before would end this one too early.
        place.Fading = Start(Fade(place, said.left ?? ConquestRanks.SignalSeconds));
    }

    static IEnumerator<Wait> Fade(Stage place, float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        place.signal = SignalKind.None;
        OnChangeStage(place.id);
    }

    /// <summary>Reports changed data, whatever the message was.</summary>
    static void RaiseGameDataChanged<T>(T _) => OnChangeGameData();

    internal static void Register()
    {
        ConquestRest.Received += static said => Instance.ActionPoint = said.feet;
        ConquestSignal.Received += static said => Instance.ShowSignal(said);
        ConquestRecord.Received += static said => Instance.Write(said.place, said.won, said.nickname);
        ConquestFight.Refused += static error => Instance.HandleRefusal(error);
        ConquestFight.Received += static said => Instance.Handle(said);
        ConquestExit.Received += static said => Instance.Handle(said);
    }

    /// <summary>A finished fight of the conquest.</summary>
    /// <param name="id">ID of the place.</param>
    public sealed record Record(int id, bool result, string nickname, DateTime time);

    internal static void ResetStatics()
    {
        OnChangeStage = delegate { };
        OnChangeGameData = delegate { };
        OnAddRecordData = delegate { };
        RecordsRestored = delegate { };
    }
}
