/*
 * Completes a research whose id is all that the request sends. The reply names the research again,
 * and Succeed looks up its price and reward in the game's own ResearchScript. It records the
 * research, takes the price and then adds the whole reward as one bundle.
 */
using System.Globalization;
using static Fablemarch.Game.ResearchScript;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request that completes a research of the player: pays its price and collects its reward.</summary>
public sealed class ResearchReward : HttpHandler
{
    public int research_id { get; set; }

    /// <summary>
    /// True if the reward went out by mail; NotByMail gets it where the mixing requests pass count
    /// == 0.
    /// </summary>
    public bool mod_message { get; set; }

    public bool item_message { get; set; }

    protected override string[] Needed => ["research_id"];

    public static void Request(int research_id, Action<ResearchReward>? callback) => Ask(new { research_id }, callback);

    public override void Succeed()
    {
        var user = UserData.Instance;
        var record = UserRecord.Instance;
        var research = ResearchScript.GET(research_id)!;
        record.AddResearch(research_id);
        // The price goes first, so that there is room for a new mod or item.
        foreach (var (id, count) in research.Price.Sprays) user.DecSpray(id, count);
        foreach (var (id, count) in research.Price.Mods) user.DecMod(id, count);
        foreach (var (id, count) in research.Price.Items) user.DecItem(id, count);
        record.UpdateResearchCount(research.Kind == KIND.ITEM ? 1 : 0, research.Kind == KIND.MOD ? 1 : 0);
        var bundle = new AddResourceData().AddGold(research.RewardGold).AddChip(research.RewardChip);
        int reward = research.Reward;
        switch (research.Kind)
        {
            case KIND.MOD: bundle.AddMod(NotByMail(reward, mod_message)); break;
            case KIND.ITEM: bundle.AddItem(NotByMail(reward, item_message)); break;
            case KIND.HERO: bundle.AddHero(reward); break;
            case KIND.SKIN: bundle.AddSkin(reward); break;
            case KIND.BANNER: bundle.AddBanner(reward); break;
            // For the remaining kinds, Reward is an amount and not an id: 5 adds five super balls.
            default: bundle.AddBallSuper(reward); break;
        }
        user.IncResouce(RewardPlace.Research, bundle, research_id.ToString(CultureInfo.InvariantCulture), true);
    }
}
