using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>
/// Base class for requests that report the end of a battle, with a log of all battle commands. If the server can't
/// handle it, the player can send the log again or leave. If he leaves or closes the game, <see cref="LateResult"/>
/// sends it.
/// </summary>
public abstract class BattleEndHandler : BackgroundRequest
{
    static Action? again;

    /// <summary>Raised when the server has accepted a battle, before the rewards are added to the account.</summary>
    public static event Action<BattleEndHandler> Reported = delegate { };

    // Members that most replies have.
    public int user_exp { get; set; }

    public int r_gold { get; set; }

    public int r_ball { get; set; }

    public int r_mod_id { get; set; }

    public bool mod_message { get; set; }

    public RankingInfo? c_s_r { get; set; }

    /// <summary>
    /// Whether the player waits for the result page. Before that, he still sees how the heroes cheer.
    /// </summary>
    public override bool IsAwaited => !HasLeft && !IsHeldBack;

    /// <summary>
    /// Whether the player has left the battle. For a conquest, he can do so before the reply has come.
    /// </summary>
    static bool HasLeft => LateResult.IsSending
        || GameMaster.Instance.LoadedScene is GameMaster.SceneType.UIFLOW or GameMaster.SceneType.CONQUEST;

    static bool IsHeldBack => BattleContext.IsOpen && BattleContext.Controller is { IsResultHeldBack: true };

    /// <summary>
    /// Text of the button with which the player leaves without sending the log again. Shown after a failed request.
    /// </summary>
    protected virtual string LeaveText => Lang.MSG("VIEW_main");

    /// <summary>Sends the log of the battle or round that has just ended.</summary>
    /// <param name="point">Formula of the points, in modes that are ranked by points.</param>
    protected static void Report<T>(Action<T>? callback, string? point = null) where T : BattleEndHandler, new()
    {
        string result = CompressUtil.Compression(UIDataManager.Instance.battleLog);
        var log = new UnsentResult(typeof(T).Name, result, point);
        log.Store();
        again = () =>
        {
            LateResult.IsDue = false;
            Send(log, callback);
        };
        again();
    }

    /// <summary>Sends a log that is stored until the server has confirmed it.</summary>
    internal static void Send<T>(UnsentResult log, Action<T>? callback) where T : BattleEndHandler, new()
    {
        var (point, result) = (log.Point, log.Log);
        string bin = Encipher(new BinParameters { value = HttpAgent.GET_PACKET_NUMBER() });
        if (point == null) Ask(new { result, bin }, callback);
        else Ask(new { point, result, bin }, callback);
    }

    /// <summary>
    /// Whether the server counts this request, so that the number of the next packet must be increased.
    /// </summary>
    protected virtual bool IsCounted => true;

    public override void Succeed()
    {
        UnsentResult.Delete();
        if (IsCounted) HttpAgent.INC_PACKET_NUMBER();
        TakeTotals();
        Reported(this);
    }

    /// <summary>
    /// Handles an error reply. Offers to send the log again, unless the server will never accept it.
    /// </summary>
    public override void Failed()
    {
        bool isFinal = E is ErrorCode.BattleOver or ErrorCode.OtherVersion or ErrorCode.Unclear;
        if (HasLeft || isFinal) UnsentResult.Delete();
        if (HasLeft) return;
        if (!isFinal) OfferAgain(Lang.ERROR_MSG(E));
        else if (IsHeldBack) BattleContext.Controller!.ShowWhenDue(TellRefusal);
        else TellRefusal();
    }

    void TellRefusal() => PopupMessage.MSG_TOP_PARENT(Lang.MSG("NOTICE"),
        E == ErrorCode.Unclear ? Lang.MSG("RESULT_REFUSED") : Lang.ERROR_MSG(E), true, OpenLobby);

    /// <summary>
    /// Offers to send the log again after a fault of the server. This is safe, because the server repeats its reply for
    /// a battle that it has already counted.
    /// </summary>
    public override bool OfferRetry(Transfer sent)
    {
        if (HasLeft) LateResult.Fail();
        else OfferAgain(sent.FailureText);
        return true;
    }

    protected virtual void OpenLobby() => GameMaster.Instance.SceneToUIFlow(View.main);

    /// <summary>Offers to send the result again. Before its page is due, it is sent again without a question.</summary>
    void OfferAgain(string why)
    {
        LateResult.IsDue = true; // The player may start a conquest instead.
        if (IsHeldBack)
        {
            BattleContext.Controller!.ShowWhenDue(again!);
            return;
        }
        PopupMessage.QUESTION_TOP_PARENT(Lang.MSG("NOTICE"), why, Lang.MSG("RESULT_NOT_SENT"), true, again, Leave)
            .setLabel(Lang.MSG("RESULT_SEND_AGAIN"), LeaveText);
    }

    void Leave()
    {
        LateResult.Send();
        OpenLobby();
    }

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
