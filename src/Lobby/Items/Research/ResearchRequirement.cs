using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>One requirement of a research, as texts.</summary>
/// <param name="Count">Empty for a requirement without a number.</param>
/// <param name="Trace">Last part of the key of the text that tells where the thing is found.</param>
/// <param name="Drop">Exact places where an item, a mod or a spray is found; null for other requirements.</param>
sealed record ResearchRequirement(bool IsMet, string Name, string Count, string Trace, DropData? Drop = null)
{
    /// <summary>
    /// Icon of the currency if the requirement is a price, else empty. Prices are shown at the button.
    /// </summary>
    public string Coin { get; private init; } = "";

    /// <summary>Whether the research uses the required things up.</summary>
    public bool IsUsedUp => Drop != null;

    public static ResearchRequirement Of(ResearchScript research, Requirement requirement)
    {
        int count = requirement.Count(UserData.Instance, UserRecord.Instance);
        bool isMet = count >= requirement.Least;
        string column = requirement.Column;
        string tally = string.Create(Lang.Notation, $"{Math.Min(count, requirement.Least)}/{requirement.Least}"),
            whole = requirement.Least.ToString("N0", Lang.Notation);
        string price = isMet ? whole : tally;
        return column switch
        {
            "wearer" => new(isMet, StageUnitScript.GET(SkinScript.GET(research.Reward)!.HeroID)!.name, "", "WEARER"),
            "sync" => Told("Sync", $"{tally}{Lang.PERCENT}", "SYNC"),
            "spray_id" =>
                new(isMet, SprayScript.GET(research.SprayID)!.ColorName, price, "SPRAY",
                    SprayScript.GET(research.SprayID)!.Drop),
            "mod1" => Mod(research.Mod1),
            "mod2" => Mod(research.Mod2),
            "mod3" => Mod(research.Mod3),
            "item1" => Item(research.Item1),
            "item2" => Item(research.Item2),
            "item3" => Item(research.Item3),
            "total_world" => Told("RECORD_WORLD", tally, "WORLD"),
            "total_league" => Told("RECORD_LEAGUE", tally, "LEAGUE"),
            "total_league_kill" => Told("RECORD_TOTAL_LEAGUEKILL", tally, "LEAGUE"),
            "total_league_one" => Told("RECORD_TOTAL_LEAGUEONE", tally, "LEAGUE"),
            "total_league_box" => Told("RECORD_TOTAL_LEAGUEBOXOPEN", tally, "LEAGUE"),
            "total_defence" => Told("RECORD_DEFENCE", tally, "DEFENCE"),
            "total_summon" => Told("RECORD_SUMMON", tally, "SUMMON"),
            "total_conquest" => Told("RECORD_CONQUEST", tally, "CONQUEST"),
            "total_conquest_mission" => Told("RECORD_TOTAL_CONQUESTMISSION", tally, "CONQUEST"),
            "total_conquest_hidden" => Told("RECORD_TOTAL_CONQUESTHIDDEN", tally, "CONQUEST"),
            "clear_world" => new(isMet, StageDataScript.GET(research.ClearWorld)!.Name, "", "WORLD"),
            "clear_challenge_world" =>
                Filled("RECORD_CLEAR_CHALLENGEWORLD", "WORLDCHALLENGE", research.ClearChallengeWorld),
            "clear_league" => Filled("RESEARCH_CLEARLEAGUE", "LEAGUE", research.ClearLeague),
            "clear_summon" =>
                Filled("RESEARCH_ANALISIS_SUMMON_CLEAR", "SUMMON", StageUnitScript.GET(research.ClearSummonID)!.name,
                    research.ClearSummon),
            "clear_conquest" => Filled("RESEARCH_CLEARCONQUEST", "CONQUEST", research.ClearConquest),
            "clear_defence" => Filled("RESEARCH_CLEARDEFENCE", "DEFENCE", research.ClearDefence),
            "gold" => Told("GOLD", whole, "GOLD") with { Coin = "etc/gold_big" },
            "chip" => Told("CHIP", whole, "CHIP") with { Coin = "etc/chip_big" },
            _ => Told("BALL_SUPER", whole, "BALL_SUPER") with { Coin = "etc/ball_super" },
        };

        ResearchRequirement Told(string key, string amount, string trace) => new(isMet, Lang.MSG(key), amount, trace);
        ResearchRequirement Filled(string key, string trace, params object[] words) =>
            new(isMet, Lang.Format(key, words), "", trace);
        ResearchRequirement Mod(int id) =>
            new(isMet, ModScript.GET(id)!.name, price, column.ToUpperInvariant(), ModScript.GET(id)!.Drop);
        ResearchRequirement Item(int id) =>
            new(isMet, ItemScript.GET(id)!.name, price, column.ToUpperInvariant(), ItemScript.GET(id)!.Drop);
    }
}
