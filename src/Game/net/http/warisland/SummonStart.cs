namespace Fablemarch.Game.Net.Http;

public sealed class SummonStart : HttpHandler
{
    /// <summary>In seconds: a second tap starts no second battle.</summary>
    const float Interval = 5;

    public int summon_id { get; set; }

    public string seed { get; set; } = "";

    public int achievements { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["summon_id", "seed"];

    /// <summary>A colossal that is calm already is woken anew first, at the rank it had.</summary>
    /// <param name="auto">How many battles the player begins; 0 for one that follows by itself.</param>
    public static void Request(int summon_id, int auto, Action<SummonStart>? callback)
    {
        if (UserRecord.Instance.GetSummonCoreHP() > 0) Send(summon_id, auto, callback);
        else AutoInit(UserRecord.Instance.SummonRank, auto, callback);
    }

    public static void AutoInit(int rank, int auto, Action<SummonStart>? callback)
    {
        SummonInit.Request(0,
            asleep => Next(asleep, () => SummonInit.Request(rank, awake => Next(awake, () => Send(UserRecord.Instance.SummonID, auto, callback)))));

        void Next(SummonInit reply, Action step) // Once: whatever health the server gives it then, the battle is asked for.
        {
            if (reply.IsSucceed()) step();
            else callback?.Invoke(new() { E = reply.E });
        }
    }

    public override void Succeed() => UserRecord.Instance.SummonTry++;

    static void Send(int summon_id, int auto, Action<SummonStart>? callback) =>
        Ask(new { bin = Encipher(new BinParameters { summon_id = summon_id, auto = auto, machine_id = Loop.Current.Device.Id }) }, callback, Interval);

    public sealed record BinParameters
    {
        public int summon_id { get; set; }

        public int auto { get; set; }

        public string machine_id { get; set; } = "";
    }
}
