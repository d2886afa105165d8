using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>One requirement of a research, as texts.</summary>
/// <param name="Count">Empty for a requirement without a number.</param>
/// <param name="Trace">Last part of the key of the text that tells where the thing is found.</param>
/// <param name="Drop">Exact places where an item, a mod or a spray is found; null for other requirements.</param>
sealed record ResearchRequirement(bool IsMet, string Name, string Count, string Trace, DropData? Drop = null)
{
    /// <summary>For each column that counts what the player has done: the key of its text, and the trace.</summary>
    static readonly Dictionary<string, (string Text, string Trace)> counters = new()
    {
        ["total_world"] = ("RECORD_WORLD", "WORLD"),
        ["total_league"] = ("RECORD_LEAGUE", "LEAGUE"),
        ["total_league_kill"] = ("RECORD_TOTAL_LEAGUEKILL", "LEAGUE"),
        ["total_league_one"] = ("RECORD_TOTAL_LEAGUEONE", "LEAGUE"),
        ["total_league_box"] = ("RECORD_TOTAL_LEAGUEBOXOPEN", "LEAGUE"),
        ["total_defence"] = ("RECORD_DEFENCE", "DEFENCE"),
        ["total_summon"] = ("RECORD_SUMMON", "SUMMON"),
        ["total_conquest"] = ("RECORD_CONQUEST", "CONQUEST"),
        ["total_conquest_mission"] = ("RECORD_TOTAL_CONQUESTMISSION", "CONQUEST"),
        ["total_conquest_hidden"] = ("RECORD_TOTAL_CONQUESTHIDDEN", "CONQUEST"),
    };

    /// <summary>
    /// Icon of the currency if the requirement is a price, else empty. Prices are shown at the button.
    /// </summary>
    public string Coin { get; private init; } = "";

    /// <summary>Whether the research uses the required things up.</summary>
    public bool IsUsedUp => Drop != null;

    public static ResearchRequirement Of(ResearchScript research, Requirement requirement)
    {
        string column = requirement.Column;
        int count = requirement.Count(UserData.Instance, UserRecord.Instance), least = requirement.Least;
        bool isMet = count >= least;
        string tally = string.Create(Lang.Notation, $"{Math.Min(count, least)}/{least}"),
            whole = least.ToString("N0", Lang.Notation);
        if (counters.TryGetValue(column, out var counter))
            return new(isMet, Lang.MSG(counter.Text), tally, counter.Trace);
        switch (column)
        {
            case "sync": return new(isMet, Lang.MSG("Sync"), $"{tally}{Lang.PERCENT}", "SYNC");
            case "gold": return new(isMet, Lang.MSG("GOLD"), whole, "GOLD") { Coin = "etc/gold_big" };
            case "chip": return new(isMet, Lang.MSG("CHIP"), whole, "CHIP") { Coin = "etc/chip_big" };
            case "ball_super":
                return new(isMet, Lang.MSG("BALL_SUPER"), whole, "BALL_SUPER") { Coin = "etc/ball_super" };
        }
        int thing = GetThing(research, column);
        // The player sees how many he would keep.
        if (thing > 0) return OfThing(column, thing, isMet, string.Create(Lang.Notation, $"{count}/{least}"));
        var (text, trace) = GetGoal(research, column);
        return new(isMet, text, "", trace);
    }

    /// <summary>Returns the ID of the mod, item or spray that a requirement asks for; 0 if it asks for none.</summary>
    static int GetThing(ResearchScript research, string column) => column switch
    {
        "mod1" => research.Mod1,
        "mod2" => research.Mod2,
        "mod3" => research.Mod3,
        "item1" => research.Item1,
        "item2" => research.Item2,
        "item3" => research.Item3,
        "spray_id" => research.SprayID,
        _ => 0,
    };

    static ResearchRequirement OfThing(string column, int id, bool isMet, string count)
    {
        if (column == "spray_id")
        {
            var spray = SprayScript.GET(id)!;
            return new(isMet, spray.ColorName, count, "SPRAY", spray.Drop);
        }
        string trace = column.ToUpperInvariant();
        if (column.StartsWith("mod", StringComparison.Ordinal))
        {
            var mod = ModScript.GET(id)!;
            return new(isMet, mod.name, count, trace, mod.Drop);
        }
        var item = ItemScript.GET(id)!;
        return new(isMet, item.name, count, trace, item.Drop);
    }

    /// <summary>Returns the text for something that the player must have reached once, and the trace.</summary>
    static (string Text, string Trace) GetGoal(ResearchScript research, string column)
    {
        switch (column)
        {
            case "wearer":
                var skin = SkinScript.GET(research.Reward)!;
                return (StageUnitScript.GET(skin.HeroID)!.name, "WEARER");
            case "clear_world":
                return (StageDataScript.GET(research.ClearWorld)!.Name, "WORLD");
            case "clear_challenge_world":
                return (Lang.Format("RECORD_CLEAR_CHALLENGEWORLD", research.ClearChallengeWorld), "WORLDCHALLENGE");
            case "clear_league":
                return (Lang.Format("RESEARCH_CLEARLEAGUE", research.ClearLeague), "LEAGUE");
            case "clear_summon":
                string monster = StageUnitScript.GET(research.ClearSummonID)!.name;
                return (Lang.Format("RESEARCH_ANALISIS_SUMMON_CLEAR", monster, research.ClearSummon), "SUMMON");
            case "clear_conquest":
                return (Lang.Format("RESEARCH_CLEARCONQUEST", research.ClearConquest), "CONQUEST");
            case "clear_defence":
                return (Lang.Format("RESEARCH_CLEARDEFENCE", research.ClearDefence), "DEFENCE");
            default: throw new ArgumentException($"The requirement '{column}' has no text.", nameof(column));
        }
    }
}
