using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>The end of a battle of any kind. What it brought is not given up for one bad answer: the player sends the same log again, or leaves.</summary>
public abstract class BattleEndHandler : HttpHandler
{
    static Action? again;

    /// <summary>A battle of any kind counts now; the account does not hold yet what it brought.</summary>
    public static event Action<BattleEndHandler> Reported = delegate { };

    // What most of them bring.
    public int user_exp { get; set; }

    public int r_gold { get; set; }

    public int r_ball { get; set; }

    public int r_mod_id { get; set; }

    public bool mod_message { get; set; }

    public RankingInfo? c_s_r { get; set; }

    /// <summary>What the button says that gives the result up.</summary>
    protected virtual string LeaveText => Lang.MSG("VIEW_main");

    /// <summary>Sends the log of the battle, or of its part, that has just ended.</summary>
    /// <param name="point">For those who are ranked by points: their formula.</param>
    protected static void Report<T>(Action<T>? callback, string? point = null) where T : BattleEndHandler, new()
    {
        string result = CompressUtil.Compression(UIDataManager.Instance.battleLog);
        again = Send;
        Send();

        void Send()
        {
            string bin = Encipher(new BinParameters { value = HttpAgent.GET_PACKET_NUMBER() });
            if (point == null) Ask(new { result, bin }, callback);
            else Ask(new { point, result, bin }, callback);
        }
    }

    /// <summary>Whether the server expects another number from the next one.</summary>
    protected virtual bool IsCounted => true;

    public override void Succeed()
    {
        if (IsCounted) HttpAgent.INC_PACKET_NUMBER();
        TakeTotals();
        Reported(this);
    }

    /// <summary>What can't count any more is told as that: the same log would be refused for ever.</summary>
    public override void Failed()
    {
        if (E == ErrorCode.BattleOver) PopupMessage.MSG_TOP_PARENT(Lang.MSG("NOTICE"), Lang.ERROR_MSG(E), true, Leave);
        else OfferAgain(Lang.ERROR_MSG(E));
    }

    /// <summary>The server may have counted the battle before the line broke; then it answers the same log as it did before.</summary>
    public override bool OfferRetry()
    {
        OfferAgain(FailureText);
        return true;
    }

    protected virtual void Leave() => GameMaster.Instance.SceneToUIFlow(View.main);

    void OfferAgain(string why) => PopupMessage.QUESTION_TOP_PARENT(Lang.MSG("NOTICE"), why, Lang.MSG("RESULT_NOT_SENT"), true, again, Leave)
        .setLabel(Lang.MSG("RESULT_SEND_AGAIN"), LeaveText);

    public sealed record BinParameters
    {
        public int value { get; set; }
    }

    internal static void ResetStatics()
    {
        again = null;
        Reported = delegate { };
    }
}
