/*
 * Requests a present by id and books its gold, chips, balls and super balls in one bundle. The
 * amounts come from the reply, not from a local table.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventWorldClearPresent : HttpHandler
{
    public int r_gold { get; set; }

    public int r_chip { get; set; }

    public int r_ball { get; set; }

    public int r_ball_super { get; set; }

    public static void Request(int id, Action<EventWorldClearPresent>? callback) => Ask(new { id }, callback);

    public override void Succeed() => UserData.Instance.IncResouce(RewardPlace.JpnEventWorldClear,
        new AddResourceData().AddGold(r_gold).AddChip(r_chip).AddBall(r_ball).AddBallSuper(r_ball_super), "", true);
}
