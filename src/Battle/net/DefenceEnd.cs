namespace Fablemarch.Game.Net.Http;

/// <summary>The end of a round, and of the run with its last one.</summary>
public sealed class DefenceEnd : BattleEndHandler
{
    static Action? givenUp;

    public int last_round { get; set; }

    public int t_d { get; set; }

    /// <summary>The highest round held.</summary>
    public int t_d_r { get; set; }

    public int t_d_k { get; set; }

    public int t_d_d { get; set; }

    public int d_d { get; set; }

    public int d_d_p { get; set; }

    public int d_f_e { get; set; }

    protected override string[] Needed => ["last_round", "user_exp"];

    protected override string LeaveText => Lang.MSG("DEFENCE_END_RUN");

    /// <param name="point">The formula of the round's points.</param>
    /// <param name="giveUp">The player ends the run with what is confirmed.</param>
    public static void Request(string point, Action<DefenceEnd>? callback, Action giveUp)
    {
        givenUp = giveUp;
        Report(callback, point);
    }

    public override void Succeed()
    {
        base.Succeed();
        var (user, record) = (UserData.Instance, UserRecord.Instance);
        user.UpdateExp(user_exp);
        record.UpdateOpenCount(0, 0, 0, supplyOpenCount);
        record.SetTotalDefence(t_d, t_d_r, t_d_k, t_d_d);
        record.SetDailyDefence(d_d);
        record.UpdateFellowshipDefenceExp(d_d_p, d_f_e);
        user.IncResouce(RecordManager.Place.Defence, new AddResourceData().AddGold(r_gold).AddBall(r_ball).AddMod(InHand(r_mod_id, mod_message)), FormattableString.Invariant($"{DefenceManager.Instance.startRound},{last_round}"), true);
    }

    protected override void Leave() => givenUp?.Invoke();
}
