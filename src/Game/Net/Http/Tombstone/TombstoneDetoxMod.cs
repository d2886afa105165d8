namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that collects a mod from a tombstone battle after its decryption, which takes some time. If it isn't
/// finished, the player pays chips for the remaining time.
/// </summary>
public sealed class TombstoneDetoxMod : HttpHandler
{
    /// <summary>Number of chips that the player has paid.</summary>
    public int u_chip { get; set; }

    public int r_mod_id { get; set; }

    public bool mod_message { get; set; }

    protected override string[] Needed => ["r_mod_id"];

    public static void Request(int rank, Action<TombstoneDetoxMod>? callback) => Ask(new { rank }, callback);

    public override void Succeed()
    {
        UserRecord.Instance.RemoveDecryptionMod(SentInt("rank"));
        UserData.Instance.IncResouce(RewardPlace.TombstoneDecryption,
            new AddResourceData().AddMod(NotByMail(r_mod_id, mod_message)), "", true);
    }
}
