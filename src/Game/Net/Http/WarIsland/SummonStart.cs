namespace Fablemarch.Game.Net.Http;

public sealed class SummonStart : BattleStart
{
    public int summon_id { get; set; }

    public int achievements { get; set; }

    protected override string[] Needed => ["summon_id", "seed"];

    /// <summary>
    /// Starts a battle against the super monster. If the current one has been defeated, a new one of the same rank is
    /// summoned first.
    /// </summary>
    /// <param name="auto">Number of battles that the player starts in a row. 0 for a battle that follows
    /// automatically.</param>
    public static void Request(int summon_id, int auto, Action<SummonStart>? callback)
    {
        if (UserRecord.Instance.GetSummonCoreHP() > 0) Send(summon_id, auto, callback);
        else AutoInit(UserRecord.Instance.SummonRank, auto, callback);
    }

    public static void AutoInit(int rank, int auto, Action<SummonStart>? callback)
    {
        SummonInit.Request(0, asleep => Next(asleep, () =>
            SummonInit.Request(rank, awake => Next(awake, () =>
                Send(UserRecord.Instance.SummonID, auto, callback)))));

        // The battle is requested even if the new super monster has no health. Otherwise this could repeat forever.
        void Next(SummonInit reply, Action step)
        {
            if (reply.IsSucceed()) step();
            else callback?.Invoke(new() { E = reply.E });
        }
    }

    public override void Succeed() => UserRecord.Instance.SummonTry++;

    static void Send(int summon_id, int auto, Action<SummonStart>? callback)
    {
        var parameters = new BinParameters
        {
            summon_id = summon_id,
            auto = auto,
            machine_id = ServerIdentity.DeviceNumber,
        };
        Ask(new { bin = Encipher(parameters) }, callback, RequestInterval);
    }

    public sealed record BinParameters
    {
        public int summon_id { get; set; }

        public int auto { get; set; }

        public string machine_id { get; set; } = "";
    }
}
