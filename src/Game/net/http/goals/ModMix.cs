namespace Fablemarch.Game.Net.Http;

/// <summary>Four fabled bookmarks have become another one.</summary>
public sealed class ModMix : HttpHandler
{
    public int mod_id { get; set; }

    /// <summary>0 when it comes by letter.</summary>
    public int count { get; set; }

    public ToChipInfo[] list { get; set; } = [];

    protected override string[] Needed => ["mod_id", "list"];

    /// <param name="mod_id">All four, joined by commas.</param>
    public static void Request(string mod_id, Action<ModMix>? callback) => Ask(new { mod_id }, callback, interval: 1);

    public override void Succeed()
    {
        var user = UserData.Instance;
        foreach (var one in list) user.DecMod(one.m, one.c); // First, lest there be no room for the new one.
        user.IncResouce(RewardPlace.Combination, new AddResourceData().AddMod(NotByMail(mod_id, count == 0)), "mod", true);
        UserRecord.Instance.UpdateCombineCount(0, 0, 1);
    }
}
