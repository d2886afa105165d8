using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Request that reports the end of one round of a defence.</summary>
public sealed class DefenceEnd : BattleEndHandler
{
    static Action? givenUp;

    public int last_round { get; set; }

    protected override string[] Needed => ["last_round", "user_exp"];

    protected override string LeaveText => Lang.MSG("DEFENCE_END_RUN");

    /// <summary>
    /// The next round waits for the reply. If the server is silent, the player can send the round again or end the
    /// defence. After that, the round isn't given up any more: the next battle could begin before it counts.
    /// </summary>
    public override bool MayGetLost => !LateResult.IsSending;

    /// <summary>Reports a round of a defence.</summary>
    /// <param name="point">Formula of the round's points.</param>
    /// <param name="giveUp">Called if the player ends the defence instead of sending the round again.</param>
    public static void Request(string point, Action<DefenceEnd>? callback, Action giveUp)
    {
        givenUp = giveUp;
        Report(callback, point);
    }

    public override void Succeed()
    {
        base.Succeed();
        UserData.Instance.IncResouce(RewardPlace.Defence,
            new AddResourceData().AddGold(r_gold).AddBall(r_ball).AddMod(NotByMail(r_mod_id, mod_message)),
            FormattableString.Invariant($"{DefenceManager.Instance.startRound},{last_round}"), true);
    }

    protected override void OpenLobby() => givenUp?.Invoke();

    internal static new void ResetStatics() => givenUp = null;
}
