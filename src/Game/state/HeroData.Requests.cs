using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public sealed partial class HeroData
{
    const int HighestGrade = 9;

    /// <param name="result">Whether it took; it is always told.</param>
    public void RequestUpgrade(int new_rank, int new_tech, Action<bool> result) => HeroUpgrade.Request(ID, new_rank, new_tech, reply => result(reply.IsSucceed()));

    /// <param name="result">Whether it took; null when the server refused to try.</param>
    public void RequestOverclock(int new_rank, int new_tech, Action<bool?> result)
    {
        var tell = Asker.WhileHere(result);
        HeroOverclock.Request(ID, new_rank, new_tech, [Lasting] (reply) =>
        {
            bool? took = reply.IsSucceed() ? (reply.rank, reply.tech) != (Rank, Tech) : null;
            if (took == true) (Rank, Tech) = (reply.rank, reply.tech);
            tell(took);
            if (took != false) return;
            UserRecord.Instance.UpdateOverClockFail();
            OverclockFailed();
        });
    }

    public void RequestEquipMod(int mod_index, int mod_id, Action<bool> result)
    {
        var tell = Asker.WhileHere(result);
        ModEquip.Request(ID, mod_index, mod_id, [Lasting] (reply) =>
        {
            if (reply.IsSucceed()) ModID[reply.mod_index] = reply.mod_id;
            tell(reply.IsSucceed());
        });
    }

    public void RequestEquipItem(int item_id, Action<bool> result)
    {
        var tell = Asker.WhileHere(result);
        ItemEquip.Request(ID, item_id, [Lasting] (reply) =>
        {
            if (reply.IsSucceed())
            {
                if (Item is { Rank: UIDefine.RANK.LEGENDARY or UIDefine.RANK.SUPER, Grade: HighestGrade } old) UserData.Instance.IncItem(old.ID, 1);
                Item = ItemScript.GET(reply.item_id);
            }
            tell(reply.IsSucceed());
        });
    }
}
