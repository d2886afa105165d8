/*
 * Checks that table rows and dialog speakers lead to pictures that exist. All tables are loaded
 * before each test, and the pictures are then requested through the methods of the rows or, for
 * banners and speakers, by path. The results are collected as pairs of a name and a picture, so
 * that one failure lists everything that is missing.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Every picture that a table row refers to exists under the name that the game uses.</summary>
public sealed class PictureTests : GameBed
{
    /// <summary>
    /// Units of this kind are left out when faces, pictures and floors are checked.
    /// </summary>
    const int PartOfGiant = 9;

    /// <summary>Names of portraits in dialogs. 0, 1 and 2 aren't names: they close a portrait.</summary>
    static IEnumerable<string> Speakers =>
        StageEventScript.GET_LIST().SelectMany(scene => new[] { scene.character_left, scene.character_right })
            .Concat(
                TutorialScript.GET_LIST().SelectMany(lesson => new[] { lesson.character_left, lesson.character_right }))
            .Distinct().Except(["0", "1", "2", ""]);

    /// <summary>
    /// Has to come first, because the queries below read the static lists of the loaded tables.
    /// </summary>
    [SetUp]
    public void Load() => ScriptManager.LoadAllScripts(true);

    /// <summary>
    /// Units are asked for skin 0, and skins are checked through the unit of their hero, which has
    /// to exist. A banner id of 0 means that there is no such picture, so it isn't requested.
    /// </summary>
    [Test]
    public void Every_table_row_has_its_pictures()
    {
        (string Name, Sprite? Picture)[] asked =
        [
            .. from unit in StageUnitScript.GET_LIST()
               where (int)unit.kind != PartOfGiant
               from one in new[] { ("face", unit.GetFaceImage(0)), ("picture", unit.GetHeroImage(0)),
                   ("floor", unit.GetFloorImage()) }
               select ($"{unit.template}'s {one.Item1}", one.Item2),
            .. from skin in SkinScript.GET_LIST()
               let unit = StageUnitScript.GET(skin.HeroID)!
               from one in new[] { unit.GetFaceImage(skin.ID), unit.GetHeroImage(skin.ID) }
               select ($"skin {skin.ID}", one),
            .. from item in ItemScript.GET_LIST() select ($"item {item.ID}", item.GetImage()),
            .. from mod in ModScript.GET_LIST() select ($"mod {mod.ID}", mod.GetImage()),
            .. from spray in SprayScript.GET_LIST() select ($"spray {spray.ID}", spray.GetRankIcon()),
            .. from pattern in PatternScript.GET_LIST() select ($"pattern {pattern.id}", pattern.GetImage()),
            .. from monster in SummonScript.GET_LIST() select ($"summon {monster.id}", monster.GetButtonImage()),
            .. from research in ClanResearchScript.GET_LIST()
                select ($"clan research {research.ID}", research.GetSprite()),
            .. from banner in BannerScript.GET_LIST()
               from one in new[] { ("b_i", banner.ID), ("b_p", banner.b_p_id), ("b_p_c", banner.b_p_c_id),
                   ("b_i_p", banner.b_i_p_id) }
               where one.Item2 > 0
               select ($"banner {banner.ID}", Resources.Load<Sprite>($"banner/{one.Item1}_{one.Item2}")),
            .. from who in Speakers select ($"speaker {who}", Resources.Load<Sprite>($"hero/{who}")),
            .. from stage in StageDataScript.GET_LIST() select ($"weather of {stage.ID}", stage.GetEnvImage()),
        ];
        // Guards against a check that passes because no dialog names were found.
        Assert.That(Speakers.Count(), Is.GreaterThan(10));
        Assert.That(asked.Where(one => one.Picture == null).Select(one => one.Name), Is.Empty);
    }

    [Test]
    public void Skill_without_a_picture_has_a_default_one()
    {
        // The first comparison would also hold if all three pictures were null. The second one
        // rules that out.
        var plain = Resources.Load<Sprite>("skill_icon/icon_none");
        Assert.That((plain, SkillIconManager.getSkillIcon("never drawn"), SkillIconManager.getSkillIcon()),
            Is.EqualTo((plain, plain, plain)).And.Not.EqualTo(((Sprite?)null, (Sprite?)null, (Sprite?)null)));
    }
}
