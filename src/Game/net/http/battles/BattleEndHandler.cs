namespace Fablemarch.Game.Net.Http;

/// <summary>The end of a battle of any kind. What it brought is not given up for one bad answer: the player sends the same log again, or leaves.</summary>
public abstract class BattleEndHandler : HttpHandler
{
    static Action? again;

    /// <summary>What the button says that gives the result up.</summary>
    protected virtual string LeaveText => Lang.MSG("VIEW_main");

    /// <summary>Sends the log of the battle that has just ended. It stays until the next one ends, so it can be sent again.</summary>
    /// <param name="point">For those who are ranked by points: their formula.</param>
    protected static void Report<T>(Action<T>? callback, string? point = null) where T : BattleEndHandler, new()
    {
        again = () => Report(callback, point);
        string result = CompressUtil.Compression(UIDataManager.Instance.battleLog), bin = Encipher(new BinParameters { value = HttpAgent.GET_PACKET_NUMBER() });
        if (point == null) Ask(new { result, bin }, callback);
        else Ask(new { point, result, bin }, callback);
    }

    public override void Succeed() => HttpAgent.INC_PACKET_NUMBER();

    public override void Failed() => OfferAgain(Lang.ERROR_MSG(E ?? ""));

    /// <summary>The server may have counted the battle before the line broke; then it answers the same log as it did before.</summary>
    public override bool Lost()
    {
        OfferAgain(Lang.MSG("NetworkError"));
        return true;
    }

    protected virtual void Leave() => GameMaster.Instance.SceneToUIFlow("main");

    void OfferAgain(string why) => PopupMessage.QUESTION_TOP_PARENT(Lang.MSG("NOTICE"), why, Lang.MSG("RESULT_NOT_SENT"), true, again, Leave)
        .setLabel(Lang.MSG("RESULT_SEND_AGAIN"), LeaveText);

    public sealed record BinParameters
    {
        public int value { get; set; }
    }
}
