using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public sealed partial class HeroData
{
    const int HighestGrade = 9;

    /// <param name="result">Whether it took; it is always told.</param>
    public void RequestUpgrade(int new_rank, int new_tech, Action<bool> result) => HeroUpgrade.Request(ID, new_rank, new_tech, reply =>
    {
        if (reply.IsSucceed()) (Rank, Tech) = (reply.rank, reply.tech);
        result(reply.IsSucceed());
    });

    /// <param name="result">Whether it took; null when the server refused to try.</param>
    public void RequestOverclock(int new_rank, int new_tech, Action<bool?> result) => HeroOverclock.Request(ID, new_rank, new_tech, reply =>
    {
        if (!reply.IsSucceed())
        {
            result(null);
            return;
        }
        bool took = (reply.rank, reply.tech) != (Rank, Tech);
        (Rank, Tech) = (reply.rank, reply.tech);
        result(took);
        if (took) return;
        UserRecord.Instance.UpdateOverClockFail();
        OverclockFailed();
    });

    public void RequestEquipMod(int mod_index, int mod_id, Action<bool> result) => ModEquip.Request(ID, mod_index, mod_id, reply =>
    {
        if (reply.IsSucceed()) ModID[reply.mod_index] = reply.mod_id;
        result(reply.IsSucceed());
    });

    public void RequestEquipItem(int item_id, Action<bool> result) => ItemEquip.Request(ID, item_id, reply =>
    {
        if (reply.IsSucceed())
        {
            if (Item is { Rank: UIDefine.RANK.LEGENDARY or UIDefine.RANK.SUPER, Grade: HighestGrade } old) UserData.Instance.IncItem(old.ID, 1);
            Item = ItemScript.GET(reply.item_id);
        }
        result(reply.IsSucceed());
    });
}
