/*
 * Completes one research per request. ResearchReward finds the row, refuses it if IsDone says so
 * or its requirements aren't met, then takes the price, records the ID and gives the reward that
 * belongs to the kind. The totals in the reply are added last, when price and reward are both
 * booked.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests to complete a research, which takes its price and gives its reward.</summary>
static class ResearchRequests
{
    public static object ResearchReward(RequestContext context)
    {
        var account = context.Account;
        var content = context.Content;
        var research_id = context.Int("research_id");
        if (!content.Researches.TryGetValue(research_id, out var research))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (IsDone(account, research_id, research)) throw new RequestRefusedException(ErrorCode.Taken);
        if (!research.Requirements.AreMet(context.RulesAdapter, context.RulesAdapter))
            throw new RequestRefusedException(ErrorCode.Missing);
        account.Pay(research.Price.Gold, research.Price.Chip);
        // Each kind of material passes its own error code, so that a refusal can tell the player
        // what is short.
        foreach (var (id, count) in research.Price.Sprays) account.Sprays.Take(id, ErrorCode.TooFewSprays, count);
        foreach (var (id, count) in research.Price.Mods) account.Mods.Take(id, ErrorCode.TooFewMods, count);
        foreach (var (id, count) in research.Price.Items) account.Items.Take(id, ErrorCode.TooFewItems, count);
        // Mods and items can be researched again, so the ID may already be here. The check keeps
        // it in the list once, however often the research is repeated.
        if (!account.Researches.Contains(research_id)) account.Researches.Add(research_id);
        account.Earn(research.RewardGold, research.RewardChip);

        // The reply holds both flags for every kind. At most one can become true, and both stay
        // false for heroes, skins and super balls.
        bool mod_message = false, item_message = false;
        switch (research.Kind)
        {
            case ResearchKind.Mod:
                mod_message = context.Give("mod", research.Reward, new(RewardPlace.Research, $"{research_id}"));
                account.School.ModResearchCount++;
                break;
            case ResearchKind.Item:
                item_message = context.Give("item", research.Reward, new(RewardPlace.Research, $"{research_id}"));
                account.School.ItemResearchCount++;
                break;
            case ResearchKind.Hero:
                account.AddHero(research.Reward, content);
                break;
            case ResearchKind.Skin:
                account.GetHero(content.Skins[research.Reward].Hero);
                // This can't add a duplicate, because IsDone has already refused a skin that the
                // player owns.
                account.Skins.Add(research.Reward);
                break;
            case ResearchKind.BallSuper:
                // Here the reward is a number of balls, while for the other kinds it is an ID.
                account.Earn(ballSuper: research.Reward);
                break;
        }
        return context.WithTotals(new { research_id, mod_message, item_message });
    }

    /// <summary>
    /// Whether a research can't be done again. Mods and items can be researched repeatedly. A hero or skin that the
    /// player owns counts as done.
    /// </summary>
    static bool IsDone(Account account, int id, ResearchRow research) => research.Kind switch
    {
        ResearchKind.Mod or ResearchKind.Item => false,
        ResearchKind.Hero => account.Heroes.Exists(hero => hero.id == research.Reward),
        ResearchKind.Skin => account.Skins.Contains(research.Reward),
        _ => account.Researches.Contains(id),
    };
}
