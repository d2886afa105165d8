using System.Globalization;
using Fablemarch.Game.Net.WebSocket;
using BattleLog = Fablemarch.Game.Net.WebSocket.BattleLog;

namespace Fablemarch.Tools;

/// <summary>
/// Plays another player's battle with a delay of two seconds. The clock stops while no new data arrives.
/// </summary>
sealed class SpectatorPlayback : Component
{
    /// <summary>
    /// Delay: delay behind the host, in hundredths of a second. WaitBelow: remaining recorded time at which the clock
    /// stops to wait for new data.
    /// </summary>
    const int Delay = 200, WaitBelow = 20;

    /// <summary>
    /// Real time by which each frame is delayed while data from the host is missing, so that the host can send it.
    /// </summary>
    static readonly TimeSpan DelayWhileWaiting = TimeSpan.FromMilliseconds(20);

    int until, known;
    bool waits;
    string host = "";
    Action? begin;

    /// <summary>Starts to watch a player.</summary>
    /// <param name="begin">Called when enough has arrived to begin.</param>
    public void Follow(string host, Action begin)
    {
        (this.host, this.begin) = (host, begin);
        CommandManager.Instance.HostName = host;
        BattleLog.Received += ApplyBattle;
        NormalConnect.Received += RequestBattle; // Also after a lost connection.
        if (Nets.IsOpenGameChatting) RequestBattle(null);
    }

    protected override void OnDestroy()
    {
        BattleLog.Received -= ApplyBattle;
        NormalConnect.Received -= RequestBattle;
    }

    protected override void OnFrame()
    {
        if (begin != null && until >= Delay)
        {
            var start = begin;
            begin = null;
            start();
        }
        if (begin != null) GiveTime();
        if (!BattleContext.IsOpen || !BattleContext.Clock.IsBattleStart() || BattleContext.IsOver) return;
        bool mustWait = until - CommandManager.Instance.getNowFrameCount() < (waits ? Delay : WaitBelow);
        if (mustWait != waits) BattleContext.Clock.SetTimeType(GameTimeManager.TIME_TYPE.PAUSE, waits = mustWait);
        if (waits) GiveTime();
    }

    /// <summary>
    /// Pauses the simulation briefly, so that the host can send data. Otherwise a run that is faster than real time
    /// would end too early.
    /// </summary>
    void GiveTime() => Loop.TrackTask(Task.Delay(DelayWhileWaiting));

    void RequestBattle(NormalConnect? _) => BattleLog.Follow(host, known);

    void ApplyBattle(BattleLog battle)
    {
        if (battle.nickname != host || battle.from != known) return;
        known += battle.battle_log.Length;
        foreach (string part in battle.battle_log.Split(SpectatorBroadcast.PartEnd,
            StringSplitOptions.RemoveEmptyEntries))
        {
            int end = part.LastIndexOf(SpectatorBroadcast.UntilMark);
            foreach (string record in part[..end].Split(':', StringSplitOptions.RemoveEmptyEntries))
                CommandManager.Instance.addPacket(record, battle.nickname);
            until = int.Parse(part[(end + 1)..], CultureInfo.InvariantCulture);
        }
    }
}
