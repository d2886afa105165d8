using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

public sealed class TombstoneEnd : BattleEndHandler
{
    public int r_chip { get; set; }

    /// <summary>ID of a mod (a piece of equipment) that must be decrypted before it can be used. 0 for none.</summary>
    public int detox_mod_id { get; set; }

    /// <summary>Unix time in seconds at which the mod will be decrypted.</summary>
    public int detox_mod_time { get; set; }

    public int d_t_p { get; set; }

    protected override bool IsCounted => false;

    protected override string[] Needed => ["d_t_p"];

    protected override string LeaveText => Lang.MSG("TOMBSTONE");

    public static void Request(Action<TombstoneEnd>? callback) => Report(callback);

    public override void Succeed()
    {
        base.Succeed();
        if (detox_mod_id > 0) UserRecord.Instance.UpdateDecryptionMod(detox_mod_id, detox_mod_time);
        UserRecord.Instance.SetDailyTombstone(d_t_p);
        var found = new AddResourceData().AddMod(NotByMail(r_mod_id, mod_message)).AddChip(r_chip).AddGold(r_gold)
            .AddBall(r_ball);
        UserData.Instance.IncResouce(RewardPlace.Tombstone, found, "", true);
    }

    protected override void OpenLobby() => GameMaster.Instance.SceneToTombstoneView();
}
