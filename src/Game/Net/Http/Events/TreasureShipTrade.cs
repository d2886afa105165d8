/*
 * Trades for a mod and books the one that the reply names, not the requested id.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipTrade : HttpHandler
{
    public int r_mod_id { get; set; }

    /// <summary>Whether the traded mod was sent by mail.</summary>
    public bool send_message { get; set; }

    /// <summary>
    /// send_message isn't listed; it stays false if the reply leaves it out.
    /// </summary>
    protected override string[] Needed => ["r_mod_id"];

    public static void Request(int id, Action<TreasureShipTrade>? callback) => Ask(new { id }, callback);

    public override void Succeed() =>
        UserData.Instance.IncResouce(RewardPlace.JoeTreasureShipTrade,
            new AddResourceData().AddMod(NotByMail(r_mod_id, send_message)), "", true);
}
