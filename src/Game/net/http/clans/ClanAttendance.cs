namespace Fablemarch.Game.Net.Http;

/// <summary>Records the player's attendance of today.</summary>
public sealed class ClanAttendance : HttpHandler
{
    public static void Request(Action<ClanAttendance>? callback) => Ask(new { }, callback);

    public override void Succeed() => ClanData.Instance.SetClanButtonNew(true);
}
