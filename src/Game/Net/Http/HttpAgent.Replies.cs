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
    HttpHandler? request; // Null for a login.
    Transfer? transfer;
    bool isFromGate, isAnswered;

    enum RequestKind { Ordinary, Session, Login }

    /// <summary>
    /// Whether the request belongs to a signed-in session. Such a request is dropped when a player signs in again.
    /// </summary>
    internal bool InSession { get; private set; }

    /// <summary>
    /// Whether the player waits for the reply now. During a fight, he doesn't wait for a request in the background.
    /// </summary>
    internal bool IsAwaited => transfer is { IsDone: false } && request?.IsAwaited != false
        && !(request is BackgroundRequest && IBattleState.Current.IsFighting);

    /// <summary>Whether the request has this field, and its reply hasn't come yet.</summary>
    internal bool IsUnanswered(string field, string value) =>
        transfer is { IsDone: false } && sentFields.TryGetValue(field, out string? sent) && sent == value;

    protected override void OnDestroy() => transfer?.Fail("nobody waits for it any more");

    /// <summary>Describes how to deal with the reply to a request, and with its absence.</summary>
    /// <param name="needData">Whether <see cref="HttpHandler.Resend"/> handles an empty reply.</param>
    Transfer Prepare<T>(bool needData = false) where T : HttpHandler, new()
    {
        request = new T();
        return new()
        {
            Check = text =>
            {
                if (text != "" || !needData) HttpHandler.Read<T>(text);
            },
            GivesUp = () => request.MayGetLost || GivesUp(),
        };
    }

    Transfer Await<T>(Transfer sent, Action<T>? callback, bool checkState = true, bool needData = false)
        where T : HttpHandler, new() => Await(sent, checkState, () => Take(callback, needData));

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
        var watcher = Start(CheckNetworkState(checkState));
        yield return Wait.Until(() => sent.IsDone);
        watcher.Stop();
        // A request that the game gives up doesn't end the silence for others.
        if (sent.Error == null || !HttpTransport.Instance.IsAwaited()) HttpTransport.Instance.Notice.Close();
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

    IEnumerator<Wait> CheckNetworkState(bool checkState)
    {
        yield return Wait.Until(() => IsAwaited);
        yield return Wait.RealSeconds(SlowAfter);
        yield return Wait.Until(() => IsAwaited);
        HttpWating.ADD(() => !IsAwaited);
        if (!checkState) yield break;
        yield return Wait.RealSeconds(TellAfter);
        // Requests that have waited for others are sent one after the other when the server answers again.
        yield return Wait.Until(() =>
            IsAwaited && HttpTransport.Instance.SilentSeconds >= SlowAfter + TellAfter);
        HttpTransport.Instance.Notice.ShowSlow();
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
        isAnswered = true; // From here on a repeated request would count twice.
        reply.Sent = sentFields;
        if (reply.IsSucceed()) reply.Apply();
        else if (reply.S != null) ShowNotice(reply);
        else if (reply.E == ErrorCode.SessionLost)
            ShowAfterFight(Lang.ERROR_MSG(reply.E), kind != RequestKind.Session, Restart);
        else if (reply.E == ErrorCode.OtherDevice) ShowMessage(Lang.ERROR_MSG(reply.E), true, SceneUtil.Quit);
        else reply.Failed();
        callback?.Invoke(reply);
    }

    static TestLogin ReadLogin(string text)
    {
        var packed = JsonSerializer.Deserialize<HttpCompression>(text) ?? throw new JsonException("the reply is null");
        return HttpHandler.Read<TestLogin>(CompressUtil.Decompression(packed.zip));
    }

    void TakeLogin()
    {
        var reply = ReadLogin(transfer!.Text);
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

    /// <summary>
    /// Decides what happens after a long silence. At the sign-in, the player gets the message and can try again.
    /// Otherwise the game goes on sending, so that nothing gets lost, and asks the player whether he wants to wait.
    /// During a fight it doesn't ask for a request in the background.
    /// </summary>
    bool GivesUp()
    {
        if (kind != RequestKind.Ordinary || isFromGate) return true;
        if (IsAwaited) HttpTransport.Instance.Notice.Ask();
        return false;
    }

    void ReportLost()
    {
        if (!isAnswered && request?.OfferRetry(transfer!) == true) return;
        if (kind != RequestKind.Ordinary || isFromGate)
            ShowLoginError(transfer!.FailureText, kind == RequestKind.Session);
        else ShowAfterFight(transfer!.IsUnkept ? transfer.FailureText : Lang.MSG("ERROR_6"), aboveAll: true, Restart);
    }

    /// <summary>
    /// Shows an error during sign-in. If there is a login screen, it offers to try again; otherwise the game ends.
    /// </summary>
    internal static void ShowLoginError(string text, bool aboveAll)
    {
        if (LoginFailed is { } tell) tell(text);
        else ShowMessage(text, aboveAll, SceneUtil.Quit);
    }

    /// <summary>
    /// Shows a message after which the game restarts. A fight isn't interrupted, because it would be lost.
    /// </summary>
    static void ShowAfterFight(string text, bool aboveAll, Action ok)
    {
        if (IBattleState.Current.IsFighting) IBattleState.Current.RunInLobby(() => ShowMessage(text, aboveAll, ok));
        else ShowMessage(text, aboveAll, ok);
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
