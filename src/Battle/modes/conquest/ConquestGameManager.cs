using System.Globalization;

namespace Fablemarch.Game;

/// <summary>One's own map of a march: its time, and what one has done where. Nobody else knows of it.</summary>
public sealed partial class ConquestGameManager : Singleton<ConquestGameManager>
{
    public const int MostActionPoints = 5;

    const float Step = 0.5f, FirstFury = 0.2f;
    const int FirstActionPoints = 3, Blessing = 7116, Famous = 9410, MoreFamous = 9400, HisPlace = 17, Errands = 6, Percent = 100;

    DateTime end;

    public enum SignalKind { None, Battle, Help }

    /// <summary>Something has changed at that place.</summary>
    public static event Action<int> OnChangeStage = delegate { };

    public static event Action OnChangeGameData = delegate { };

    public static event Action<Record> OnAddRecordData = delegate { };

    /// <summary>The gold for one, by the party's class.</summary>
    public static ReadOnlySpan<int> ACTION_POINT_PRICE => [10000, 20000, 40000, 60000, 100000, 150000];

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
        SelectStageId = 0;
        StageData = [.. Enumerable.Range(0, ConquestScript.CONQUEST_STAGE_MAX()).Select(i => new Stage
        {
            id = i + 1, mission = Math.Clamp(i, 1, Errands), buff = Blessing, named_id = i + 1 == HisPlace ? MoreFamous : Famous,
        })];
        (IsMarching, end) = (true, Clock.Utc.AddSeconds(left));
        (LimitTime, SkeletonKingFury, ActionPoint) = (left, FirstFury, FirstActionPoints);
    }

    /// <summary>The player is no longer part of it.</summary>
    public void Leave() => (IsMarching, LimitTime) = (false, 0);

    public Stage? GetStageData(int id) => Array.Find(StageData, one => one.id == id);

    public Stage? GetSelectStageData() => GetStageData(SelectStageId);

    public int GetSummonId() => GetSelectStageData()?.named_id ?? 0;

    public void BuyActionPoint()
    {
        int price = ACTION_POINT_PRICE[rank] * (MostActionPoints - ActionPoint);
        if (UserData.Instance.Gold < price) PopupMessage.NOT_ENOUGH_GOLD(price);
        else ActionPoint = MostActionPoints;
    }

    /// <summary>A place that calls already goes on with that.</summary>
    public void SendSignal(int id, SignalKind signal)
    {
        if (GetStageData(id) is not { signal: SignalKind.None } place) return;
        place.signal = signal;
        OnChangeStage(id);
    }

    /// <summary>The player has fought at the chosen place. What he has won is marked there.</summary>
    public void AddRecord(bool isWin)
    {
        if (GetSelectStageData() is not { } place) return;
        if (isWin) place.Win();
        Records.Add(new(place.id, isWin, UserData.Instance.Nickname ?? "", Clock.Utc.ToLocalTime()));
        OnAddRecordData(Records[^1]);
        OnChangeStage(place.id);
    }

    protected override void OnFrame()
    {
        if (LimitTime <= 0) return;
        float left = Math.Max(0, MathF.Ceiling((float)(end - Clock.Utc).TotalSeconds / Step) * Step);
        if (left < LimitTime) LimitTime = left;
    }

    static void Told<T>(T _) => OnChangeGameData();

    /// <param name="id">Of the place.</param>
    public sealed record Record(int id, bool result, string nickname, DateTime time);
}
