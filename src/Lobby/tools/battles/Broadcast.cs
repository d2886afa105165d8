using System.Globalization;
using System.Text;
using Fablemarch.Game.Net.WebSocket;
using BattleLog = Fablemarch.Game.Net.WebSocket.BattleLog;

namespace Fablemarch.Lobby;

/// <summary>Lets others watch the battle of this scene: twice a second they hear what has happened, and until when: <c>record:record:>1250;</c></summary>
sealed class Broadcast : Component
{
    public const char UntilMark = '>', PartEnd = ';';

    const double Pause = 0.5;

    readonly StringBuilder records = new();
    double next;
    bool isBegun;

    /// <summary>Called as soon as others can hear.</summary>
    public Action? Opened { get; set; }

    protected override void OnCreate() => CommandManager.Instance.RecordHosted = record => records.Append(record);

    protected override void OnLate()
    {
        if (!Nets.IsOpenGameChatting) return;
        Opened?.Invoke();
        Opened = null;
        if (Clock.RealNow < next && !Battle.IsOver) return;
        next = Clock.RealNow + Pause;
        Send(Battle.IsOver ? int.MaxValue : CommandManager.Instance.getNowFrameCount());
        if (Battle.IsOver) Object.Destroy();
    }

    void Send(int until)
    {
        BattleLog.REQ(string.Create(CultureInfo.InvariantCulture, $"{records}{UntilMark}{until}{PartEnd}"), begins: !isBegun);
        isBegun = true;
        records.Clear();
    }
}
