namespace Fablemarch.Battle;

/// <summary>One hero on the result: his face, what he did, and a badge on whatever he did most of.</summary>
public sealed class ResultUnit : Widget
{
    static IReadOnlyList<string> Titles { get; } = ["GIVE_DAMAGE_VALUE", "GET_DAMAGE_VALUE", "SKILL_USE", "ACCURACY_RATE", "EVADE_RATE"];
    static IReadOnlyList<string> Bests { get; } = ["BEST_ATTACK", "BEST_DEFENCE", "BEST_SKILL_USE", "BEST_ACCURACY", "BEST_EVADE"];

    /// <summary>Place of the damage taken in <see cref="Titles"/>.</summary>
    const int Taken = 1;

    public Image Cell { get; set; } = null!;

    public Image Face { get; set; } = null!;

    /// <summary>His rank and craft.</summary>
    public Label Level { get; set; } = null!;

    /// <summary>One row for each of the five.</summary>
    public List<SceneObject> Rows { get; set; } = [];

    internal void Show(BattleStatistics deeds, int place)
    {
        var fighter = deeds.Fighter.ElementAtOrDefault(place);
        (Face.Object.Active, Level.Text) = (fighter != null, "");
        if (fighter != null)
        {
            var hero = fighter.GetHeroData();
            Cell.Sprite = Resources.Load<Sprite>($"cell/hero_{(int)hero.UNIT_SCRIPT.race}");
            (Face.Sprite, Face.Grey) = (hero.UNIT_SCRIPT.GetFaceImage(hero.GetSkinID()), fighter.isDie()); // Of a tall figure the frame would cut it off.
            Level.Text = ITutorial.Current.IsPlaying ? "" : hero.Level; // What the two numbers mean is told after the first rank.
        }
        for (int kind = 0; kind < Rows.Count; kind++)
        {
            bool isBest = deeds.IsBest(place, kind) && !(kind == Taken && fighter != null && fighter.isDie()); // Who falls has taken most, but was no shield.
            var row = Rows[kind];
            var title = row.Part<Label>("Title");
            (title.Text, title.Color) = (Lang.MSG(isBest ? Bests[kind] : Titles[kind]), Interface.Palette[isBest ? "amberL" : "ink2"]);
            row.Part<Label>("Value").Text = deeds[place, kind].ToString(kind < 3 || fighter == null ? "#,##0" : "0.##'%'", Lang.Notation);
            row.Part("Best").Active = isBest;
        }
    }
}
