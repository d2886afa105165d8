namespace Fablemarch.Battle;

/// <summary>
/// Widget for one hero on the result page: face, statistics, and a badge for each statistic in which the hero was the
/// best.
/// </summary>
public sealed class ResultUnit : Widget
{
    static IReadOnlyList<string> Titles { get; } = ["GIVE_DAMAGE_VALUE", "GET_DAMAGE_VALUE", "SKILL_USE",
        "ACCURACY_RATE", "EVADE_RATE"];
    static IReadOnlyList<string> Bests { get; } = ["BEST_ATTACK", "BEST_DEFENCE", "BEST_SKILL_USE", "BEST_ACCURACY",
        "BEST_EVADE"];

    /// <summary>Index of the damage taken in <see cref="Titles"/>.</summary>
    const int DamageTakenIndex = 1;

    public Image Cell { get; set; } = null!;

    public Image Face { get; set; } = null!;

    /// <summary>Label with the hero's rank and tech level.</summary>
    public Label Level { get; set; } = null!;

    /// <summary>Rows of the widget, one for each statistic.</summary>
    public List<SceneObject> Rows { get; set; } = [];

    internal void Show(BattleStatistics deeds, int place)
    {
        var fighter = deeds.Fighter.ElementAtOrDefault(place);
        (Face.Object.Active, Level.Text) = (fighter != null, "");
        if (fighter != null)
        {
            var hero = fighter.GetHeroData();
            Cell.Sprite = Resources.Load<Sprite>($"cell/portrait_{(int)hero.UNIT_SCRIPT.race}");
            // Only the face: if a tall hero were shown as a whole, the frame would cut his face off.
            (Face.Sprite, Face.Grey) = (hero.UNIT_SCRIPT.GetFaceImage(hero.GetSkinID()), fighter.isDie());
            // The tutorial explains the two numbers only after the first upgrade.
            bool isRaised = hero.Rank + hero.Tech > 0 && !ITutorial.Current.IsPlaying;
            if (isRaised)
                Level.Text =
                    $"{Lang.Format("HERO_RANK_NUMBER", hero.Rank)} · {Lang.Format("HERO_TECH_NUMBER", hero.Tech)}";
        }
        for (int kind = 0; kind < Rows.Count; kind++)
        {
            var row = Rows[kind];
            row.Active = fighter != null;
            if (fighter == null) continue;
            // A hero who has died may have taken the most damage, but he gets no badge for defence.
            bool isBest = deeds.IsBest(place, kind) && !(kind == DamageTakenIndex && fighter.isDie());
            (row.Part("Title").Active, row.Part("Best").Active) = (!isBest, isBest);
            row.Part(isBest ? "Best" : "Title").GetBelow<Label>()!.Text = Lang.MSG((isBest ? Bests : Titles)[kind]);
            row.Part<Label>("Value").Text =
                deeds[place, kind].ToString(kind < 3 ? "#,##0" : Lang.Notation.PercentFormat, Lang.Notation);
        }
    }
}
