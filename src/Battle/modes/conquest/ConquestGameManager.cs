using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Battle;

/// <summary>One's own map of a march: its time, and what one has done where. Nobody else knows of it.</summary>
public sealed class ConquestGameManager : Singleton<ConquestGameManager>
{
    public const int MostActionPoints = ConquestRanks.MaxActionPoints;

    const float Step = 0.5f, FirstFury = 0.2f;

    /// <summary>So long a call hangs over its place. In seconds.</summary>
    const float Calling = 30;

    const int Blessing = 7116, Famous = 9410, MoreFamous = 9400, HisPlace = 17, Errands = 6, Percent = 100;

    /// <summary>Fights of which the server has not answered yet. Should the line be cut, it hears of them again.</summary>
    readonly Queue<(int Place, string Log)> unsentFights = new();

    DateTime end;

    public enum SignalKind { None, Battle, Help }

    /// <summary>Something has changed at that place.</summary>
    public static event Action<int> OnChangeStage = delegate { };

    public static event Action OnChangeGameData = delegate { };

    public static event Action<Record> OnAddRecordData = delegate { };

    /// <summary>The gold for one, by the party's class.</summary>
    public static ReadOnlySpan<int> ACTION_POINT_PRICE => ConquestRanks.ActionPointPrices;

    /// <summary>Of the party, from 0 for E.</summary>
    public int rank { get; set; }

    /// <summary>How many of one's own company sit at the fire, oneself included.</summary>
    public int ClanMemberCount { get; set; }

    /// <summary>The player is on a march, also when its time is over.</summary>
    public bool IsOnConquest { get; private set; }

    public bool IsOver => LimitTime <= 0;

    /// <summary>Empty before the first march.</summary>
    public Stage[] StageData { get; private set; } = [];

    public List<Record> Records { get; } = [];

    /// <summary>By the clock on the wall, as the server counts it: a fight at double speed makes it no shorter.</summary>
    public float LimitTime { get; private set => Told(field = value); }

    public float SkeletonKingFury { get; private set => Told(field = value); }

    public int ActionPoint { get; private set => Told(field = value); }

    /// <summary>0 for none.</summary>
    public int SelectStageId { get; set; }

    /// <summary>That of everybody whom one meets.</summary>
    public int UnitRank => ConquestScript.GET_RANK(SelectStageId, rank);

    /// <param name="left">In seconds.</param>
    public void ConquestStart(float left = ConquestRanks.Length)
    {
        Records.Clear();
        unsentFights.Clear();
        SelectStageId = 0;
        StageData = [.. Enumerable.Range(0, ConquestScript.CONQUEST_STAGE_MAX()).Select(i => new Stage
        {
            id = i + 1, mission = Math.Clamp(i, 1, Errands), buff = Blessing, named_id = i + 1 == HisPlace ? MoreFamous : Famous,
        })];
        (IsOnConquest, end) = (true, Clock.Utc.AddSeconds(left));
        (LimitTime, SkeletonKingFury, ActionPoint) = (left, FirstFury, ConquestRanks.StartActionPoints);
    }

    /// <summary>The player is no longer part of it.</summary>
    public void Leave() => (IsOnConquest, LimitTime) = (false, 0);

    public Stage? GetStageData(int id) => Array.Find(StageData, one => one.id == id);

    public Stage? GetSelectStageData() => GetStageData(SelectStageId);

    [FixedName] public int GetSummonId() => GetSelectStageData()?.named_id ?? 0;

    /// <summary>Tired feet are bathed in warm water, for gold.</summary>
    public void AskToRestoreActionPoints() => PopupMessage.RESOURCE_GOLD(RestPrice, null, Lang.MSG("ACTION_POINT_BUY_QUESTION"), "", modal: true, BuyActionPoint);

    public void BuyActionPoint()
    {
        if (UserData.Instance.Gold < RestPrice) PopupMessage.NOT_ENOUGH_GOLD(RestPrice);
        else ConquestRest.REQ();
    }

    /// <summary>A place that calls already goes on with that.</summary>
    public void SendSignal(int id, SignalKind signal)
    {
        if (GetStageData(id) is { signal: SignalKind.None }) ConquestSignal.REQ(id, (int)signal);
    }

    /// <summary>The player has fought at the chosen place. What he has won is marked there.</summary>
    /// <param name="left">What the master of that place has left, and a colossal's parts after him; empty without one.</param>
    public void AddRecord(bool isWin, params IReadOnlyList<(int Now, int Whole)> left)
    {
        if (GetSelectStageData() is not { } place) return;
        place.Fight(isWin, left);
        if (!isWin) ActionPoint = Math.Max(0, ActionPoint - 1);
        unsentFights.Enqueue((place.id, CompressUtil.Compression(UIDataManager.Instance.battleLog)));
        if (Nets.IsOpenConquest) ConquestFight.REQ(place.id, unsentFights.Last().Log, place.Left);
        Write(place.id, isWin, UserData.Instance.Nickname ?? "");
        OnChangeStage(place.id);
    }

    protected override void OnFrame()
    {
        if (LimitTime <= 0) return;
        float left = Math.Max(0, MathF.Ceiling((float)(end - Clock.Utc).TotalSeconds / Step) * Step);
        if (left < LimitTime) LimitTime = left;
    }

    int RestPrice => ACTION_POINT_PRICE[rank] * (MostActionPoints - ActionPoint);

    /// <summary>Whoever comes back finds what he has won, and tells what nobody has heard.</summary>
    void GoOn(ConquestLogin said)
    {
        if (!IsOnConquest || said.feet is not { } feet) return;
        ActionPoint = feet;
        foreach (var place in StageData)
        {
            place.Restore(said.wins.ElementAtOrDefault(place.id - 1), said.left.ElementAtOrDefault(place.id - 1) ?? []);
            OnChangeStage(place.id);
        }
        foreach (var (place, log) in unsentFights) ConquestFight.REQ(place, log, GetStageData(place)!.Left);
    }

    void Write(int place, bool isWin, string nickname)
    {
        Records.Add(new(place, isWin, nickname, Clock.Utc.ToLocalTime()));
        OnAddRecordData(Records[^1]);
    }

    void Hear(ConquestSignal said)
    {
        if (GetStageData(said.place) is not { } place) return;
        place.signal = (SignalKind)said.signal;
        OnChangeStage(place.id);
        Start(Fade(place));
    }

    static IEnumerator<Wait> Fade(Stage place)
    {
        yield return Wait.RealSeconds(Calling);
        place.signal = SignalKind.None;
        OnChangeStage(place.id);
    }

    static void Told<T>(T _) => OnChangeGameData();

    internal static void Register()
    {
        ConquestLogin.Received += static said => Instance.GoOn(said);
        ConquestRest.Received += static said => Instance.ActionPoint = said.feet;
        ConquestSignal.Received += static said => Instance.Hear(said);
        ConquestRecord.Received += static said => Instance.Write(said.place, said.won, said.nickname);
        ConquestFight.Refused += static () => Instance.unsentFights.TryDequeue(out _);
        ConquestFight.Received += static said =>
        {
            Instance.ActionPoint = said.feet;
            Instance.unsentFights.TryDequeue(out _);
        };
    }

    /// <param name="id">Of the place.</param>
    public sealed record Record(int id, bool result, string nickname, DateTime time);

    /// <summary>A place on the map, as far as one has come there.</summary>
    public sealed class Stage
    {
        const int Whole = 100, Parts = 1 + SummonScript.PARTS_MAX;

        /// <summary>What a colossal has left, core and parts; empty as long as it is whole.</summary>
        int[] body = [];

        public int id { get; init; }

        /// <summary>Steps, or how much of its master is gone, in percent.</summary>
        public int progress { get; private set; }

        public SignalKind signal { get; set; }

        /// <summary>Which errand waits there, from 1.</summary>
        public int mission { get; init; }

        public int buff { get; init; }

        /// <summary>Who is famous there.</summary>
        public int named_id { get; init; }

        /// <summary>It is about one enemy, who keeps his wounds.</summary>
        public bool IsOneFoe => Kind is ConquestScript.StageKind.NAMED or ConquestScript.StageKind.BOSS or ConquestScript.StageKind.HIDDEN;

        /// <summary>How far it goes there.</summary>
        public int Steps => IsOneFoe ? Whole : Kind == ConquestScript.StageKind.CONTROL ? 10 : 5;

        /// <summary>What its master has left, in percent.</summary>
        public int Health => Whole - progress;

        public bool IsComplete => progress >= Steps;

        ConquestScript.StageKind Kind => ConquestScript.GET(id)?.stage_kind ?? ConquestScript.StageKind.None;

        /// <summary>How many it takes there.</summary>
        public int Wins => ConquestRanks.WinsFor((int)Kind);

        public int NextFight => Math.Min(Wins, progress * Wins / Steps + 1);

        /// <summary>Victories open a road. A single master keeps his wounds, and is beaten once.</summary>
        /// <param name="left">Of him, and of a colossal's parts.</param>
        public void Fight(bool isWin, IReadOnlyList<(int Now, int Whole)> left)
        {
            if (isWin) progress = Math.Min(Steps, progress + Steps / Wins);
            else if (IsOneFoe && left is [var master, ..])
            {
                if (Kind == ConquestScript.StageKind.NAMED) body = [.. left.Select(one => one.Now)];
                int health = (int)Math.Ceiling((Kind == ConquestScript.StageKind.NAMED ? Whole : Health) * (double)master.Now / master.Whole);
                progress = Math.Max(progress, Whole - Math.Max(1, health));
            }
        }

        /// <summary>For whoever is cut off: how far its master is beaten, and what a colossal has left.</summary>
        public string Left => string.Join(',', body.Prepend(progress));

        /// <summary>As the server remembers it.</summary>
        /// <param name="left">See <see cref="Left"/>; empty as long as nobody has hurt anyone.</param>
        public void Restore(int wins, int[] left)
        {
            progress = Math.Max(progress, Math.Min(Steps, wins * Steps / Wins));
            if (IsOneFoe && !IsComplete && left is [var gone, .. var now]) (progress, body) = (gone, now);
        }

        /// <summary>Who is famous there, as strong as the class, with what he has left: core and parts.</summary>
        /// <param name="rank">The party's.</param>
        public SummonTarget GetSummonTarget(int rank)
        {
            int unitRank = ConquestScript.GET_RANK(id, rank);
            if (body.Length > 0) return new(named_id, rank + 1, [.. body, .. new int[Math.Max(0, Parts - body.Length)]]) { UnitRank = unitRank };
            var parts = SummonScript.GET(named_id)?.partsInfos.Where(part => part.partId > 0).Select(part => part.partId) ?? [];
            int[] health = [.. parts.Prepend(named_id).Select(unit => (int)StageUnitScript.GET(unit)!.GetSuperMonsterHPByRank(unitRank))];
            return new(named_id, rank + 1, [.. health, .. new int[Math.Max(0, Parts - health.Length)]]) { UnitRank = unitRank };
        }
    }

    internal static void ResetStatics()
    {
        OnChangeStage = delegate { };
        OnChangeGameData = delegate { };
        OnAddRecordData = delegate { };
    }
}
