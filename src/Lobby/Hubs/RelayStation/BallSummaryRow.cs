/*
 * Fills one row from a line of the summary: the line's kind and id select a script entry, whose
 * picture, name and detail go through one local function to the controls.
 */
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Lobby;

/// <summary>A row in the detailed list of rewards from a series of balls.</summary>
public sealed class BallSummaryRow : Component
{
    public required Image Picture { get; set; }
    public required Image Sign { get; set; }
    public required Label Name { get; set; }
    public required Label Detail { get; set; }

    /// <summary>
    /// Resets the tint and the rank sign first, because a spray shown earlier in this row would
    /// otherwise leave its colour on the next picture.
    /// </summary>
    internal void SetData(BallSeriesSummary.Line line)
    {
        (Picture.Color, Sign.Object.Active) = (Color.White, line.Kind == Kind.Spray);
        // A case applies only if its lookup finds an entry; otherwise picture and texts keep their
        // previous values.
        switch (line.Kind)
        {
            case Kind.Mod when ModScript.GET(line.Id) is { } mod:
                Show(mod.GetImage(), mod.GetNameWithColor(), mod.GetBuffStrings());
                break;
            case Kind.Item when ItemScript.GET(line.Id) is { } item:
                Show(item.GetImage(), item.GetNameWithColor(), item.GetAbilityText(separation: false));
                break;
            case Kind.Spray when SprayScript.GET(line.Id) is { } spray:
                // All sprays share this picture; the tint set next tells them apart.
                Show(Resources.Load<Sprite>("etc/spray_color"), spray.GetColorNameWithRankColor(), "");
                (Picture.Color, Sign.Sprite) = (spray.NewColor, spray.GetRankIcon());
                break;
            case Kind.Skin when SkinScript.GET(line.Id) is { } skin:
                Show(HeroFace.GET_FACE_SPRITE(skin.GetFace()), skin.GetNameWithColor(), RankOf(skin));
                break;
            case Kind.Hero when StageUnitScript.GET(line.Id) is { } hero:
                Show(HeroFace.GET_FACE_SPRITE(hero.template), hero.name,
                    Lang.MSG($"{hero.race}") + Lang.GET_COMMA_WITH_SPACE() + hero.GetFeatureString());
                break;
            case Kind.Hero_Upgrade when (StageUnitScript.GET(line.Id), line.Grown) is ({ } hero, { } grown):
                // Shows the gain, then the level reached: rank 3 to 5 gives "+2(5)". The line
                // spans all upgrades of this hero, so the gain is their total.
                Show(HeroFace.GET_FACE_SPRITE(hero.template), hero.name,
                    $"{Lang.MSG("UPGRADE_RESULT_DESC")}\n{Lang.MSG("HERO_RANK")}+{grown.new_rank - grown.rank}({grown.new_rank}) {Lang.MSG("HERO_TECH")}+{grown.new_tech - grown.tech}({grown.new_tech})");
                break;
        }

        void Show(Sprite? picture, string name, string detail)
        {
            Picture.Sprite = picture;
            // The count is added only from two on; for an upgraded hero it is the number of
            // upgrades.
            Name.Text = UIColor.OnDark(line.Count > 1 ? UIDefine.TEXT_WITH_COUNT(name, line.Count) : name);
            Detail.Text = detail;
        }
    }

    static string RankOf(SkinScript skin) => skin.Rank switch
    {
        UIDefine.RANK.RARE => Lang.MSG("RARE"),
        UIDefine.RANK.LEGENDARY => Lang.MSG("LEGENDARY"),
        _ => "",
    };
}
