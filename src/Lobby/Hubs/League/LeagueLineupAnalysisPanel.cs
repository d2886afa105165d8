using System.Text;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows the analysis of another player's lineup: levels and equipment of his heroes, and the names of heroes who
/// prefer to attack them.
/// </summary>
public sealed class LeagueLineupAnalysisPanel : Screen
{
    public required Label Head { get; set; }
    public required Label Read { get; set; }
    public required Label Against { get; set; }

    /// <summary>Shows the analysis of a lineup.</summary>
    /// <param name="read">Date of the analysis. Null if it was made just now.</param>
    internal void Show(string rival, IReadOnlyList<HeroInfo> heroes, DateTime? read)
    {
        Head.Text = Lang.Format("LEAGUE_ANALYSIS_TITLE", Lang.Escape(rival))
            + (read is { } day ? $" ({day.ToString("d", Lang.Notation)})" : "");
        var text = new StringBuilder();
        for (int i = 0; i < heroes.Count; i++) Describe(text, i + 1, heroes[i]);
        Read.Text = UIColor.OnPaper(text.ToString().TrimEnd());
        var units = heroes.Select(hero => StageUnitScript.GET(hero.id)).OfType<StageUnitScript>();
        var keen = units.Select(unit => HeroData.GET_FOCUSING_HERO(unit.template)).OfType<string>().Distinct();
        Against.Text = string.Join(Lang.GET_COMMA_WITH_SPACE(), keen) is { Length: > 0 } names ? names : "--";
    }

    static void Describe(StringBuilder text, int place, HeroInfo hero)
    {
        text.Append(Lang.Notation,
            $"#{place} {SkinScript.GET(hero.skin)?.GetNameWithColor() ?? StageUnitScript.GET(hero.id)?.name}\n");
        text.Append(Lang.Notation, $"- {Lang.Format("STAGE_ADVISED_LEVELS", hero.r, hero.t)}\n");
        if (ItemScript.GET(hero.i) is { } item) text.Append(Lang.Notation, $"- {item.name}\n");
        foreach (int id in (ReadOnlySpan<short>)[hero.m0, hero.m1, hero.m2, hero.m3, hero.m4])
            if (ModScript.GET(id) is { } mod) text.Append(Lang.Notation, $"- {mod.name}\n");
        text.Append('\n');
    }
}
