using System.Globalization;
using System.Text;
using Fablemarch.Game.Net.WebSocket;
using BattleLog = Fablemarch.Game.Net.WebSocket.BattleLog;

namespace Fablemarch.Tools;

/// <summary>
/// Sends the battle of this scene to spectators. Twice a second, it sends the new events and the time up to which they
/// are complete: <c>record:record:>1250;</c>
/// </summary>
sealed class SpectatorBroadcast : Component
{
    public const char UntilMark = '>', PartEnd = ';';

    const double SendInterval = 0.5; // Real seconds between two messages with new events.

    /// <summary>Real time by which the end is delayed, so that the last message can be sent.</summary>
    static readonly TimeSpan sendDelay = TimeSpan.FromMilliseconds(100);

    readonly StringBuilder records = new();
    double next;
    bool isBegun, isLeaving;

    /// <summary>Called as soon as others can watch.</summary>
    public Action? Opened { get; set; }

    /// <summary>Called when everything has been sent. A run that is faster than real time may then end.</summary>
    public Action? Closed { get; set; }

    protected override void OnCreate() => CommandManager.Instance.RecordHosted = record => records.Append(record);

    protected override void OnLate()
    {
        if (!Nets.IsOpenGameChatting || isLeaving) return;
        if (Opened is { } begin)
        {
            Opened = null;
            Loop.Log.Note($"Others watch this battle by --scene spectator --set host={UserData.Instance.Nickname}");
            begin();
        }
        // Until then something may still happen.
        bool isOver = BattleContext.IsOver && CommandManager.Instance.commandMode != CommandManager.Mode.HOST;
        if (Clock.RealNow < next && !isOver) return;
        next = Clock.RealNow + SendInterval;
        Send(isOver ? int.MaxValue : CommandManager.Instance.getNowFrameCount());
        if (isOver) Start(EndBroadcast());
    }

    IEnumerator<Wait> EndBroadcast()
    {
        isLeaving = true;
        Loop.TrackTask(Task.Delay(sendDelay));
        yield return Wait.Frame;
        Closed?.Invoke();
        Object.Destroy();
    }

    void Send(int until)
    {
        BattleLog.REQ(string.Create(CultureInfo.InvariantCulture, $"{records}{UntilMark}{until}{PartEnd}"),
            begins: !isBegun);
        isBegun = true;
        records.Clear();
    }
}
