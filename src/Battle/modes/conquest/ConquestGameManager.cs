using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game;

/// <summary>One's own map of a march: its time, and what one has done where. Nobody else knows of it.</summary>
public sealed partial class ConquestGameManager : Singleton<ConquestGameManager>
{
    public const int MostActionPoints = MarchClasses.MostFeet;

    const float Step = 0.5f, FirstFury = 0.2f;

    /// <summary>So long a call hangs over its place. In seconds.</summary>
    const float Calling = 30;

    const int Blessing = 7116, Famous = 9410, MoreFamous = 9400, HisPlace = 17, Errands = 6, Percent = 100;

    /// <summary>Fights of which the server has not answered yet. Should the line be cut, it hears of them again.</summary>
    readonly Queue<(int Place, string Log)> untold = new();

    DateTime end;

    public enum SignalKind { None, Battle, Help }

    /// <summary>Something has changed at that place.</summary>
    public static event Action<int> OnChangeStage = delegate { };

    public static event Action OnChangeGameData = delegate { };

    public static event Action<Record> OnAddRecordData = delegate { };

    /// <summary>The gold for one, by the party's class.</summary>
    public static ReadOnlySpan<int> ACTION_POINT_PRICE => MarchClasses.FootPrice;

    /// <summary>Of the party, from 0 for E.</summary>
    public int rank { get; set; }

    /// <summary>How many of one's own company sit at the fire, oneself included.</summary>
    public int Companions { get; set; }

    /// <summary>The player is on a march, also when its time is over.</summary>
    public bool IsMarching { get; private set; }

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
    public void ConquestStart(float left = MarchClasses.Length)
    {
        Records.Clear();
        untold.Clear();
        SelectStageId = 0;
        StageData = [.. Enumerable.Range(0, ConquestScript.CONQUEST_STAGE_MAX()).Select(i => new Stage
        {
            id = i + 1, mission = Math.Clamp(i, 1, Errands), buff = Blessing, named_id = i + 1 == HisPlace ? MoreFamous : Famous,
        })];
        (IsMarching, end) = (true, Clock.Utc.AddSeconds(left));
        (LimitTime, SkeletonKingFury, ActionPoint) = (left, FirstFury, MarchClasses.FirstFeet);
    }

    /// <summary>The player is no longer part of it.</summary>
    public void Leave() => (IsMarching, LimitTime) = (false, 0);

    public Stage? GetStageData(int id) => Array.Find(StageData, one => one.id == id);

    public Stage? GetSelectStageData() => GetStageData(SelectStageId);

    [Named] public int GetSummonId() => GetSelectStageData()?.named_id ?? 0;

    /// <summary>Tired feet are bathed in warm water, for gold.</summary>
    public void AskToRest() => PopupMessage.RESOURCE_GOLD(RestPrice, null, Lang.MSG("ACTION_POINT_BUY_QUESTION"), "", modal: true, BuyActionPoint);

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
        untold.Enqueue((place.id, CompressUtil.Compression(UIDataManager.Instance.battleLog)));
        if (Nets.IsOpenConquest) ConquestFight.REQ(place.id, untold.Last().Log, place.Left);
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
        if (!IsMarching || said.feet is not { } feet) return;
        ActionPoint = feet;
        foreach (var place in StageData)
        {
            place.Restore(said.wins.ElementAtOrDefault(place.id - 1), said.left.ElementAtOrDefault(place.id - 1) ?? []);
            OnChangeStage(place.id);
        }
        foreach (var (place, log) in untold) ConquestFight.REQ(place, log, GetStageData(place)!.Left);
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

    [Attaches]
    static void Attach()
    {
        ConquestLogin.Came += static said => Instance.GoOn(said);
        ConquestRest.Came += static said => Instance.ActionPoint = said.feet;
        ConquestSignal.Came += static said => Instance.Hear(said);
        ConquestRecord.Came += static said => Instance.Write(said.place, said.won, said.nickname);
        ConquestFight.Refused += static () => Instance.untold.TryDequeue(out _);
        ConquestFight.Came += static said =>
        {
            Instance.ActionPoint = said.feet;
            Instance.untold.TryDequeue(out _);
        };
    }

    /// <param name="id">Of the place.</param>
    public sealed record Record(int id, bool result, string nickname, DateTime time);
}
