using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests to upgrade heroes and to change their skill, skin and spray.</summary>
static class HeroRequests
{
    const int Skills = 2; // Number of skills of which the player selects one.
    const int SecondSkillRank = 20; // Rank at which a hero learns the second of these skills.
    const int FirstSkillRank = 10; // Rank at which a hero learns the first of these skills.

    public static object HeroUpgrade(RequestContext context)
    {
        var (hero, rank, tech) = ReadUpgrade(context);
        if (rank > UpgradeCosts.LastCertainLevel || tech > UpgradeCosts.LastCertainLevel)
            throw new RequestRefusedException(ErrorCode.HeroFullyGrown);
        var (gold, chip) = Pay(context, hero, rank, tech);
        (hero.r, hero.t) = (rank, tech);
        return context.WithTotals(new { rank, tech, c_gold = gold, c_chip = chip });
    }

    /// <summary>
    /// Tries to raise a hero's rank or tech by one level. Both must have reached
    /// <see cref="UpgradeCosts.LastCertainLevel"/>; beyond that level an upgrade can fail. The price is paid even then.
    /// </summary>
    public static object HeroOverclock(RequestContext context)
    {
        var (hero, rank, tech) = ReadUpgrade(context);
        if (hero.r < UpgradeCosts.LastCertainLevel || hero.t < UpgradeCosts.LastCertainLevel
            || rank - hero.r + tech - hero.t != 1)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        var (gold, chip) = Pay(context, hero, rank, tech);
        if (context.Dice.NextDouble() < UpgradeCosts.Chance(rank > hero.r ? rank : tech))
            (hero.r, hero.t) = (rank, tech);
        else context.Account.School.OverclockFail++;
        return context.WithTotals(new { rank = hero.r, tech = hero.t, c_gold = gold, c_chip = chip });
    }

    public static object HeroChangeSkill(RequestContext context)
    {
        var hero = context.Account.GetHero(context.Int("hero_id"));
        int skill_ix = context.Int("skill_ix");
        if (skill_ix is < 0 or >= Skills) throw new RequestRefusedException(ErrorCode.Unclear);
        if (hero.r < (skill_ix == 0 ? FirstSkillRank : SecondSkillRank))
            throw new RequestRefusedException(ErrorCode.Locked);
        hero.s = (short)skill_ix;
        return new { skill_ix };
    }

    public static object HeroEquipSkin(RequestContext context)
    {
        var hero = context.Account.GetHero(context.Int("hero_id"));
        int skin_id = context.Int("skin_id");
        if (skin_id != 0
            && (!context.Account.Skins.Contains(skin_id)
                || context.Content.Skins.GetValueOrDefault(skin_id)?.Hero != hero.id))
        {
            throw new RequestRefusedException(ErrorCode.CostumeOfAnother);
        }
        hero.skin = skin_id;
        return new { skin_id };
    }

    public static object HeroEquipSpray(RequestContext context)
    {
        var hero = context.Account.GetHero(context.Int("hero_id"));
        int spray_id = context.Int("spray_id");
        // The hero has this colour already. Using the spray again would only use up another copy.
        if (spray_id != 0 && hero.spray == spray_id) throw new RequestRefusedException(ErrorCode.Unclear);
        if (spray_id != 0) context.Account.Sprays.Take(spray_id, ErrorCode.TooFewSprays);
        hero.spray = (short)spray_id;
        return new { spray_id, spray_count = context.Account.Sprays.GetValueOrDefault(spray_id) };
    }

    static (HeroInfo Hero, int Rank, int Tech) ReadUpgrade(RequestContext context)
    {
        var hero = context.Account.GetHero(context.Int("hero_id"));
        int rank = context.Int("new_rank"), tech = context.Int("new_tech");
        if (rank < hero.r || tech < hero.t) throw new RequestRefusedException(ErrorCode.Unclear);
        return rank <= UpgradeCosts.HighestLevel && tech <= UpgradeCosts.HighestLevel
            ? (hero, rank, tech)
            : throw new RequestRefusedException(ErrorCode.HeroFullyGrown);
    }

    static (int Gold, int Chip) Pay(RequestContext context, HeroInfo hero, int rank, int tech)
    {
        int gold = context.Content.UpgradeCosts.GoldForRank(hero.r, rank),
            chip = context.Content.UpgradeCosts.ChipForTech(hero.t, tech);
        context.Account.Pay(gold, chip);
        return (gold, chip);
    }
}
