using System.Globalization;
using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Reports a played step to the server, which answers with the next one.</summary>
public sealed class TutorialPlay : BackgroundRequest
{
    /// <summary>
    /// Seconds before a request with an empty answer is repeated: the first time (FirstPause), and at most
    /// (LongestPause). The time doubles with each repetition.
    /// </summary>
    const float FirstPause = 0.5f, LongestPause = 30;

    static Action<TutorialPlay>? callbackFunc;
    static int requestId, requestSelectHeroId;
    static float pause;

    public int play_id { get; set; }

    public double r_super_pass { get; set; }

    protected override string[] Needed => ["play_id"];

    /// <summary>Reports a completed step. The request is repeated until the server has answered.</summary>
    /// <param name="selectHeroId">ID of the chosen hero; 0 if the step offers no choice.</param>
    /// <param name="callback">Called before the next step begins.</param>
    public static void Request(int id, int selectHeroId, Action<TutorialPlay>? callback)
    {
        requestId = id;
        requestSelectHeroId = selectHeroId;
        callbackFunc = callback;
        pause = FirstPause;
        TutorialManager.Instance.sendTutorialPacketNumber = id;
        Send();
    }

    static void Send()
    {
        string id = Text(requestId), hero = Text(requestSelectHeroId);
        if (requestSelectHeroId == 0)
            HttpAgent.NEW.Request<TutorialPlay>("play_id", id, null, checkState: false, needData: true);
        else
            HttpAgent.NEW.Request<TutorialPlay>("play_id", id, "select", hero, null, checkState: false, needData: true);
    }

    public override void Resend()
    {
        if (requestId == 0) return;
        HttpTransport.Instance.After(pause, Send);
        pause = MathF.Min(2 * pause, LongestPause);
    }

    public override void Succeed()
    {
        int told = SentInt("play_id");
        if (told == requestId && Sent.ContainsKey("select") == (requestSelectHeroId != 0))
        {
            var heard = callbackFunc;
            requestId = 0;
            requestSelectHeroId = 0;
            callbackFunc = null;
            heard?.Invoke(this);
        }
        if (HasMembers("r_super_pass")) UserData.Instance.UpdateSuperPassTime(r_super_pass);
        TutorialManager.Instance.Follow(told, play_id);
    }

    /// <summary>
    /// Restarts the game after a failed request. The server knows with which step the tutorial continues.
    /// </summary>
    public override void Failed() =>
        PopupMessage.MSG_TOP_PARENT("", Lang.MSG("NetworkError"), true,
            () => GameEnd.DestorySingletonAndGameStart(false));

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    internal static void ResetStatics()
    {
        callbackFunc = null;
        requestId = 0;
        requestSelectHeroId = 0;
        pause = 0;
    }
}
