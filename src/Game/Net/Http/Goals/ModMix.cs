namespace Fablemarch.Game.Net.Http;

/// <summary>Request that mixes four super mods into a new one.</summary>
public sealed class ModMix : HttpHandler
{
    public int mod_id { get; set; }

    /// <summary>Number of new mods in the inventory; 0 if the new mod was sent by mail.</summary>
    public int count { get; set; }

    public ToChipInfo[] list { get; set; } = [];

    protected override string[] Needed => ["mod_id", "list"];

    /// <param name="mod_id">Ids of the four mods, separated by commas.</param>
    public static void Request(string mod_id, Action<ModMix>? callback) => Ask(new { mod_id }, callback, interval: 1);

    public override void Succeed()
    {
        var user = UserData.Instance;
        // The mixed mods are removed first, so that there is room for the new mod.
        foreach (var piece in list) user.DecMod(piece.m, piece.c);
        user.IncResouce(RewardPlace.Combination, new AddResourceData().AddMod(NotByMail(mod_id, count == 0)), "mod",
            true);
        UserRecord.Instance.UpdateCombineCount(0, 0, 1);
    }
}
