using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that collects the rewards of all letters, as far as the inventory has room. In the reply, each list of ids
/// has a list of counts in the same order.
/// </summary>
public sealed class MessageRecvAll : HttpHandler
{
    static List<MessageData> shown = [];

    public int r_gold { get; set; }

    public int r_chip { get; set; }

    public int r_ball { get; set; }

    public int r_ball_super { get; set; }

    public string? r_normal_mod_id { get; set; }

    public string? r_normal_mod_count { get; set; }

    public string? r_rare_mod_id { get; set; }

    public string? r_rare_mod_count { get; set; }

    public string? r_legendary_mod_id { get; set; }

    public string? r_legendary_mod_count { get; set; }

    public string? r_super_mod_id { get; set; }

    public string? r_super_mod_count { get; set; }

    public string? r_normal_item_id { get; set; }

    public string? r_normal_item_count { get; set; }

    public string? r_rare_item_id { get; set; }

    public string? r_rare_item_count { get; set; }

    public string? r_legendary_item_id { get; set; }

    public string? r_legendary_item_count { get; set; }

    public string? r_super_item_id { get; set; }

    public string? r_super_item_count { get; set; }

    public string? r_spray_id { get; set; }

    public string? r_spray_count { get; set; }

    public string? r_hero_id { get; set; }

    public string? r_skin_id { get; set; }

    /// <summary>Numbers of the letters whose rewards did not fit into the inventory.</summary>
    public long[] left { get; set; } = [];

    protected override string[] Needed => ["r_gold"];

    /// <param name="letters">The letters that the player has seen. Those that were collected are added to the
    /// history.</param>
    public static void Request(List<MessageData> letters, Action<MessageRecvAll>? callback)
    {
        shown = letters;
        Ask(new { EMPTY = "" }, callback);
    }

    public override void Succeed()
    {
        var bundle = new AddResourceData().AddGold(r_gold).AddChip(r_chip).AddBall(r_ball).AddBallSuper(r_ball_super);
        Each(r_normal_mod_id, r_normal_mod_count, bundle.AddMod);
        Each(r_rare_mod_id, r_rare_mod_count, bundle.AddMod);
        Each(r_legendary_mod_id, r_legendary_mod_count, bundle.AddMod);
        Each(r_super_mod_id, r_super_mod_count, bundle.AddMod);
        Each(r_normal_item_id, r_normal_item_count, bundle.AddItem);
        Each(r_rare_item_id, r_rare_item_count, bundle.AddItem);
        Each(r_legendary_item_id, r_legendary_item_count, bundle.AddItem);
        Each(r_super_item_id, r_super_item_count, bundle.AddItem);
        Each(r_spray_id, r_spray_count, bundle.AddSpray);
        foreach (int hero in Numbers(r_hero_id)) bundle.AddHero(hero);
        foreach (int skin in Numbers(r_skin_id)) bundle.AddSkin(skin);
        UserData.Instance.IncResouce(RewardPlace.None, bundle, "", true);

        foreach (var letter in shown)
            if (!left.Contains(letter.seq))
                RecordManager.Instance.ItemGet(letter.Place, Brought(letter, bundle), letter.Words, true);
        UIDataManager.Instance.messageCount = left.Length;
    }

    /// <summary>
    /// Rewards of a letter as the player received them. Instead of heroes and skins that he already owns, the server
    /// gives him super balls.
    /// </summary>
    static AddResourceData Brought(MessageData letter, AddResourceData taken)
    {
        var gifts = letter.Gifts();
        if (gifts.hero.RemoveAll(id => !taken.hero.Contains(id)) > 0) gifts.AddBallSuper(TodayHeroPrices.Hero);
        if (gifts.skin.RemoveAll(id => !taken.skin.Contains(id)) > 0)
            gifts.AddBallSuper(TodayHeroPrices.Costume((int)(SkinScript.GET(letter.skin_id)?.Rank ?? 0)));
        return gifts;
    }

    static void Each(string? ids, string? counts, Func<int, int, AddResourceData> add)
    {
        int[] pieces = Numbers(counts);
        foreach (var (i, id) in Numbers(ids).Index()) add(id, pieces.ElementAtOrDefault(i));
    }

    static int[] Numbers(string? list) =>
        [.. (list ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(number => int.Parse(number, CultureInfo.InvariantCulture))];

    internal static new void ResetStatics() => shown = [];
}
