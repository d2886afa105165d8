/*
 * Answers requests that raise a hero's rank and tech or set his skill, skin and spray. Both ways
 * of raising him go through Plan, which reads the wished levels and bounds them, then a check of
 * their own, then Pay; hero.r and hero.t are written last, because Pay reckons the price from the
 * levels he still has. The other methods check what is allowed, or take it from stock, before they
 * write to the hero.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What heroes learn and wear.</summary>
[Answers("Game")]
static class Heroes
{
    const int Skills = 2, SecondSkillRank = 20, FirstSkillRank = 10;

    public static object HeroUpgrade(Call call)
    {
        var (hero, rank, tech) = Plan(call);
        // Plan lets levels through up to Highest, but this way ends at Sure; what lies above is
        // reached by HeroOverclock.
        if (rank > UpgradeCosts.Sure || tech > UpgradeCosts.Sure) throw new Refusal(ErrorCode.HeroFullyGrown);
        var (gold, chip) = Pay(call, hero, rank, tech);
        (hero.r, hero.t) = (rank, tech);
        return call.WithTotals(new { rank, tech, c_gold = gold, c_chip = chip });
    }

    /// <summary>A try for one step beyond what everybody reaches: paid for whether it succeeds or not.</summary>
    public static object HeroOverclock(Call call)
    {
        var (hero, rank, tech) = Plan(call);
        // Plan has ruled out falling levels, so a sum of 1 means that just one level rises by one
        // step: +1 and 0 pass, +1 and +1 make 2 and are refused.
        if (hero.r < UpgradeCosts.Sure || hero.t < UpgradeCosts.Sure || rank - hero.r + tech - hero.t != 1) throw new Refusal(ErrorCode.Unclear);
        var (gold, chip) = Pay(call, hero, rank, tech);
        // The chance is that of the level that rises. On a failure both levels stay, and the reply
        // reads them from the hero.
        if (call.Dice.NextDouble() < UpgradeCosts.Chance(rank > hero.r ? rank : tech)) (hero.r, hero.t) = (rank, tech);
        else call.Account.School.OverclockFail++;
        return call.WithTotals(new { rank = hero.r, tech = hero.t, c_gold = gold, c_chip = chip });
    }

    public static object HeroChangeSkill(Call call)
    {
        var hero = call.Account.Hero(call.Int("hero_id"));
        int skill_ix = call.Int("skill_ix");
        if (skill_ix is < 0 or >= Skills) throw new Refusal(ErrorCode.Unclear);
        if (hero.r < (skill_ix == 0 ? FirstSkillRank : SecondSkillRank)) throw new Refusal(ErrorCode.Locked);
        hero.s = (short)skill_ix;
        return new { skill_ix };
    }

    public static object HeroEquipSkin(Call call)
    {
        var hero = call.Account.Hero(call.Int("hero_id"));
        int skin_id = call.Int("skin_id");
        // 0 takes the skin off unchecked. An id the world doesn't know yields null, which equals
        // no hero's id and is refused.
        if (skin_id != 0 && (!call.Account.Skins.Contains(skin_id) || call.World.Skins.GetValueOrDefault(skin_id)?.Hero != hero.id))
            throw new Refusal(ErrorCode.CostumeOfAnother);
        hero.skin = skin_id;
        return new { skin_id };
    }

    public static object HeroEquipSpray(Call call)
    {
        var hero = call.Account.Hero(call.Int("hero_id"));
        int spray_id = call.Int("spray_id");
        // Putting a spray on uses one up; 0 takes none.
        if (spray_id != 0) call.Account.Sprays.Take(spray_id, ErrorCode.TooLittleDye);
        hero.spray = (short)spray_id;
        return new { spray_id, spray_count = call.Account.Sprays.GetValueOrDefault(spray_id) };
    }

    static (HeroInfo Hero, int Rank, int Tech) Plan(Call call)
    {
        var hero = call.Account.Hero(call.Int("hero_id"));
        int rank = call.Int("new_rank"), tech = call.Int("new_tech");
        if (rank < hero.r || tech < hero.t) throw new Refusal(ErrorCode.Unclear);
        return rank <= UpgradeCosts.Highest && tech <= UpgradeCosts.Highest ? (hero, rank, tech) : throw new Refusal(ErrorCode.HeroFullyGrown);
    }

    static (int Gold, int Chip) Pay(Call call, HeroInfo hero, int rank, int tech)
    {
        int gold = call.World.UpgradeCosts.GoldForRank(hero.r, rank), chip = call.World.UpgradeCosts.ChipForTech(hero.t, tech);
        call.Account.Pay(gold, chip);
        return (gold, chip);
    }
}
