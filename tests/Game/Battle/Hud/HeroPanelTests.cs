/*
 * Tests how the hero info panel lists the buffs and debuffs of a hero in battle. A test places a
 * hero, adds BattleHeroInfo to a copy of the panel's template, gives the hero buff rows and hands
 * its buff list to ShowHeroInfo. The labels in the buff and debuff columns are then measured or
 * compared with text that BuffString builds.
 */
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

public sealed class HeroPanelTests : BuffBed
{
    [Test]
    public void Panel_of_a_hero_has_room_for_many_good_effects()
    {
        var hero = Place(Joan, true, 5, 5);
        var sheet =
            Resources.Load<SceneObject>("templates/battle/hud/slots/hero_info")!.Copy(Field.battleManager!.Object);
        var info = sheet.Add<BattleHeroInfo>();
        sheet.Active = info.isActive = true;
        // Rows of one kind share a line, so the kinds must differ to fill the panel with many
        // lines.
        foreach (var kind in Enum.GetValues<Unit.BUFF_KIND>()
            .Where(kind => BuffString.GET(kind) is { type: BuffString.TYPE.PERCENT, output: not 2 }).Take(14))
            Give(hero, Row(kind, 10, timer: 8));
        info.ShowHeroInfo(hero.Get<StageUnitStatus>()!.GetHeroData(), Buffs(hero).buffList);
        Seconds(0.2f);
        // The screen boxes compared below depend on the layout, so it is brought up to date first.
        Ui.LayOutNow();
        List<Label> rows = [];
        sheet.Part("BuffScrollView/Content").CollectBelow(rows);
        Assert.That(rows, Has.Count.GreaterThan(10));
        // The smallest Bottom belongs to the lowest row, which must not end below the scroll view.
        Assert.That(rows.Min(row => row.Rect.ScreenBox().Bottom),
            Is.GreaterThanOrEqualTo(sheet.Part<Rect>("BuffScrollView").ScreenBox().Bottom));
    }

    [Test]
    public void Buffs_of_one_kind_share_a_line_with_their_sum_and_the_shorter_time()
    {
        var hero = Place(Joan, true, 5, 5);
        var sheet =
            Resources.Load<SceneObject>("templates/battle/hud/slots/hero_info")!.Copy(Field.battleManager!.Object);
        var info = sheet.Add<BattleHeroInfo>();
        sheet.Active = info.isActive = true;
        Give(hero, Row(BUFF_RATE_ATK, 10, timer: 8));
        // The second row of this kind joins the first: 10 + 15 = 25, and the shorter of 8 and 5 is
        // the time shown.
        Give(hero, Row(BUFF_RATE_ATK, 15, timer: 5));
        Give(hero, Debuff(BUFF_STUN, timer: 3));
        info.ShowHeroInfo(hero.Get<StageUnitStatus>()!.GetHeroData(), Buffs(hero).buffList);
        Assert.That(Lines("BuffContents"), Is.EqualTo(new[] { BuffString.GET(BUFF_RATE_ATK)!.BuffToString(25, 5, 0) }));
        Assert.That(Lines("DebuffContents"), Has.Length.EqualTo(1));

        // The ticks take the shown time from 5 to 4, and the other row's from 8 to 7, which shows
        // once it stands alone.
        Tick(hero, 12);
        info.RefreshBuff();
        Assert.That(Lines("BuffContents"), Is.EqualTo(new[] { BuffString.GET(BUFF_RATE_ATK)!.BuffToString(25, 4, 0) }),
            "the remaining time decreases");
        // Index 1 is the row with 15, given second, so 10 remains.
        info.RemoveBuff(Buffs(hero).buffList[1]);
        info.RefreshBuff();
        Assert.That(Lines("BuffContents"), Is.EqualTo(new[] { BuffString.GET(BUFF_RATE_ATK)!.BuffToString(10, 7, 0) }));

        // 10 - 40 = -30, so the attack line moves to the debuff column beside the stun. Of the two
        // passive rows added next, one gets a line.
        Give(hero, Debuff(BUFF_RATE_ATK, -40));
        Give(hero, Row(BUFF_HISTORY_PASSIVE_DEL));
        Give(hero, Row(BUFF_MYTH_PASSIVE_DEL));
        info.ShowHeroInfo(hero.Get<StageUnitStatus>()!.GetHeroData(), Buffs(hero).buffList);
        Assert.That((Lines("BuffContents").Length, Lines("DebuffContents").Length), Is.EqualTo((1, 2)),
            "the sum is negative now, and Joan belongs to history");

        // Inactive rows are skipped, so leftover rows do not count as lines.
        string[] Lines(string column)
        {
            var rows = sheet.Find($"BuffScrollView/Content/{column}")!.Children;
            return [.. Enumerable.Range(0, rows.Count).Select(i => rows[i]).Where(row => row.Active)
                .Select(row => row.Get<Label>()!.Text)];
        }
    }
}
