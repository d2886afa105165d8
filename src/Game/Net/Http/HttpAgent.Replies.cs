using System.Text.Json;
using Fablemarch.Game.Kesto;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Receives the reply to the request and applies it to the account, even if the sender was destroyed or the scene has
/// changed. The player is told of every failure.
/// </summary>
public sealed partial class HttpAgent
{
    const float SlowAfter = 2; // Seconds until the game shows that it waits for a reply.
    const float TellAfter = 8; // Further seconds until it tells the player that the connection is slow.

    RequestKind kind;
    OrderedDictionary<string, string> sentFields = [];
    Transfer? transfer;
    Func<bool> asksAgain = () => false, isAwaited = () => true;
    bool isFromGate;
    int order;

    enum RequestKind { Ordinary, Session, Login }

    /// <summary>
    /// Whether the request belongs to a signed-in session. Such a request is dropped when a player signs in again.
    /// </summary>
    internal bool InSession { get; private set; }

    protected override void OnDestroy() => transfer?.Fail("nobody waits for it any more");

    Transfer Await<T>(Transfer sent, Action<T>? callback, bool checkState = true, bool needData = false)
        where T : HttpHandler, new()
    {
        var request = new T();
        isAwaited = () => request.IsAwaited;
        asksAgain = () => new T { FailureText = transfer!.FailureText } is var unheard
            && (unheard.OfferRetry() || unheard.MayGetLost && ReportUnanswered(callback));
        return Await(sent, checkState, () => Take(callback, needData));
    }

    void Await(Transfer sent) => Await(sent, checkState: true, TakeLogin);

    Transfer Await(Transfer sent, bool checkState, Action take)
    {
        (transfer, InSession) = (sent, SESSION.Count > 0);
        Start(Waiting(sent, checkState, take));
        return sent;
    }

    /// <summary>Waits for a reply and processes it.</summary>
    IEnumerator<Wait> Waiting(Transfer sent, bool checkState, Action take)
    {
        var watcher = Start(CheckNetworkState(sent, checkState));
        yield return Wait.Until(() => sent.IsDone);
        watcher.Stop();
        Object.Destroy();
        if (sent.Error is { } error)
        {
            ReportLost();
            OnNetworkError?.Invoke(error);
            yield break;
        }
        try
        {
            take();
        }
        catch (Exception fault)
        {
            Loop.Log.Fault(fault, this);
            ReportLost();
        }
    }

    IEnumerator<Wait> CheckNetworkState(Transfer sent, bool checkState)
    {
        yield return Wait.Until(isAwaited);
        yield return Wait.RealSeconds(SlowAfter);
        if (!sent.IsDone) HttpWating.ADD(sent);
        if (!checkState) yield break;
        yield return Wait.RealSeconds(TellAfter);
        if (!sent.IsDone) PopupMessage.MSG(null, "", Lang.MSG("NetworkError"), true, null);
    }

    void Take<T>(Action<T>? callback, bool needData) where T : HttpHandler, new()
    {
        if (kind == RequestKind.Session) SetCookie();
        if (needData && transfer!.Text == "")
        {
            new T().Resend();
            return;
        }
        var reply = HttpHandler.Read<T>(transfer!.Text);
        asksAgain = () => false; // From here on a repeated request would count twice.
        reply.Sent = sentFields;
        if (reply.IsSucceed()) reply.Apply();
        else if (reply.S != null) ShowNotice(reply);
        else if (reply.E == ErrorCode.SessionLost)
            ShowMessage(Lang.ERROR_MSG(reply.E), kind != RequestKind.Session, Restart);
        else if (reply.E == ErrorCode.OtherDevice) ShowMessage(Lang.ERROR_MSG(reply.E), true, SceneUtil.Quit);
        else reply.Failed();
        callback?.Invoke(reply);
    }

    void TakeLogin()
    {
        var packed = JsonSerializer.Deserialize<HttpCompression>(transfer!.Text)
            ?? throw new JsonException("the reply is null");
        var reply = HttpHandler.Read<TestLogin>(CompressUtil.Decompression(packed.zip));
        if (reply.IsSucceed())
        {
            SetCookie();
            reply.Succeed();
        }
        else if (reply.S != null) ShowNotice(reply);
        else reply.Failed();
    }

    void SetCookie()
    {
        if (transfer!.Headers.TryGetValue("SET-COOKIE", out string? cookie))
            SESSION["Cookie"] = cookie.Replace("Path=/,", "");
    }

    /// <summary>Tells the player that no reply came, and lets the game continue.</summary>
    bool ReportUnanswered<T>(Action<T>? callback) where T : HttpHandler, new()
    {
        if (typeof(T).IsSubclassOf(typeof(BattleStart))) RepeatNoStart();
        UNANSWERED[typeof(T)] = order;
        TIME_CHECK_CLEAR<T>(); // The player may try again at once.
        PopupMessage.MSG_WARNING(null, transfer!.FailureText, true, null);
        callback?.Invoke(new() { E = ErrorCode.Lost });
        return true;
    }

    void ReportLost()
    {
        if (!asksAgain()) ReportFailure();
    }

    void ReportFailure()
    {
        if (kind == RequestKind.Ordinary && !isFromGate)
            ShowMessage(transfer!.IsUnkept ? transfer.FailureText : Lang.MSG("ERROR_6"), true, Restart);
        else ShowLoginError(transfer!.FailureText, kind == RequestKind.Session);
    }

    /// <summary>
    /// Shows an error during sign-in. If there is a login screen, it offers to try again; otherwise the game ends.
    /// </summary>
    internal static void ShowLoginError(string text, bool aboveAll)
    {
        if (LoginFailed is { } tell) tell(text);
        else ShowMessage(text, aboveAll, SceneUtil.Quit);
    }

    static void ShowMessage(string text, bool aboveAll, Action ok)
    {
        if (aboveAll) PopupMessage.MSG_TOP_PARENT("", text, true, ok);
        else PopupMessage.MSG(null, "", text, true, ok);
    }

    static void ShowNotice(HttpHandler reply)
    {
        int language = SettingManager.Instance.getLocal();
        PopupMessageGM.SHOW(null, InLanguage(reply.S), TimeUtil.ConverterUTCToTime(InLanguage(reply.CON)), true,
            SceneUtil.Quit, false);

        string InLanguage(string[]? texts) => texts?.ElementAtOrDefault(language) ?? "";
    }

    static void Restart() => GameEnd.DestorySingletonAndGameStart(false);
}
