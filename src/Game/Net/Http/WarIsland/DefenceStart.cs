namespace Fablemarch.Game.Net.Http;

public sealed class DefenceStart : BattleStart
{
    public int start_round { get; set; }

    /// <summary>Number of defences that the player has started today.</summary>
    public int d_d_p { get; set; }

    public int achievements { get; set; }

    protected override string[] Needed => ["start_round", "seed"];

    /// <param name="last_round">The highest round that the player has won.</param>
    /// <param name="auto">Number of runs that the player starts in a row. 0 for a run that follows
    /// automatically.</param>
    public static void Request(int last_round, int auto, Action<DefenceStart>? callback)
    {
        var parameters = new BinParameters
        {
            last_round = last_round,
            auto = auto,
            machine_id = ServerIdentity.DeviceNumber,
        };
        Ask(new { bin = Encipher(parameters) }, callback, RequestInterval);
    }

    public override void Succeed() =>
        UserRecord.Instance.UpdateFellowshipDefencePlay(ValueOr(d_d_p, UserRecord.Instance.DailyDefencePlay));

    public sealed record BinParameters
    {
        public int last_round { get; set; }

        public int auto { get; set; }

        public string machine_id { get; set; } = "";
    }
}
