/*
 * Trades the price of a research for its reward. ResearchReward refuses what is unknown, done or
 * not yet allowed, then takes the price, notes the research and gives gold, chips and the one
 * reward that study.Kind calls for. IsDone decides by the same kinds, so a new kind has to be
 * thought through in both switches.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Research: what it asks for is taken, what it finds is given. Madam Colophon looks it up.</summary>
[Answers("Game")]
static class Studies
{
    public static object ResearchReward(Call call)
    {
        var (account, world, research_id) = (call.Account, call.World, call.Int("research_id"));
        if (!world.Researches.TryGetValue(research_id, out var study)) throw new Refusal(ErrorCode.Unclear);
        // Kinds 0 and 1 pass here however often they were done. Kinds 2 and 3 are judged by
        // whether the account owns the hero or costume, and the rest by the list of researches, so
        // kind 5 pays once.
        if (IsDone(account, research_id, study)) throw new Refusal(ErrorCode.Taken);
        if (!study.Needs.AreMet(call.Facts, call.Facts)) throw new Refusal(ErrorCode.Missing);
        account.Pay(study.Price.Gold, study.Price.Chip);
        // Each Take carries its own error code, so the refusal tells the player whether dye,
        // bookmarks or weapons are short.
        foreach (var (id, count) in study.Price.Sprays) account.Sprays.Take(id, ErrorCode.TooLittleDye, count);
        foreach (var (id, count) in study.Price.Mods) account.Mods.Take(id, ErrorCode.TooFewBookmarks, count);
        foreach (var (id, count) in study.Price.Items) account.Items.Take(id, ErrorCode.TooFewWeapons, count);
        // Kinds 0 and 1 can come here again with their id already noted. The check keeps the id in
        // the list once.
        if (!account.Researches.Contains(research_id)) account.Researches.Add(research_id);
        (account.Gold, account.Chip) = (account.Gold + study.RewardGold, account.Chip + study.RewardChip);

        // Both stay false for kinds that give neither bookmark nor weapon, because the answer
        // carries the two fields in any case.
        bool mod_message = false, item_message = false;
        switch (study.Kind)
        {
            case 0:
                mod_message = call.Give("mod", study.Reward, new(Origin.Place.Research));
                account.School.ModResearchCount++;
                break;
            case 1:
                item_message = call.Give("item", study.Reward, new(Origin.Place.Research));
                account.School.ItemResearchCount++;
                break;
            case 2: account.Join(study.Reward, world); break;
            case 3:
                account.Hero(world.Skins[study.Reward].Hero);
                account.Skins.Add(study.Reward);
                break;
            // Here Reward is a number of golden balls, while in the cases above it is the id of
            // what is given. A kind without a case gets only the gold and chips already added.
            case 5: account.BallSuper += study.Reward; break;
        }
        return call.WithTotals(new { research_id, mod_message, item_message });
    }

    /// <summary>Who has come another way need not be looked up any more. Bookmarks and weapons can be had again and again.</summary>
    static bool IsDone(Account account, int id, ResearchRow study) => study.Kind switch
    {
        0 or 1 => false,
        2 => account.Heroes.Exists(hero => hero.id == study.Reward),
        3 => account.Skins.Contains(study.Reward),
        _ => account.Researches.Contains(id),
    };
}
