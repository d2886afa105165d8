namespace Fablemarch.Game.Net.Http;

/// <summary>Request that records the player's attendance in the clan for today.</summary>
public sealed class ClanAttendance : HttpHandler
{
    public static void Request(Action<ClanAttendance>? callback) => Ask(new { }, callback);

    public override void Succeed() => ClanData.Instance.SetClanButtonNew(true);
}
