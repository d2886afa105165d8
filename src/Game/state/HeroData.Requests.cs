using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public sealed partial class HeroData
{
    /// <param name="result">Whether it took; it is always told.</param>
    public void RequestUpgrade(int new_rank, int new_tech, Action<bool> result) =>
        HeroUpgrade.Request(ID, new_rank, new_tech, reply => result(reply.IsSucceed()));

    /// <param name="result">Whether it took; null when the server refused to try.</param>
    public void RequestOverclock(int new_rank, int new_tech, Action<bool?> result) =>
        HeroOverclock.Request(ID, new_rank, new_tech, reply => result(reply.IsSucceed() ? reply.Took : null));

    public void RequestEquipMod(int mod_index, int mod_id, Action<bool> result) => ModEquip.Request(ID, mod_index, mod_id, reply => result(reply.IsSucceed()));

    public void RequestEquipItem(int item_id, Action<bool> result) => ItemEquip.Request(ID, item_id, reply => result(reply.IsSucceed()));
}
