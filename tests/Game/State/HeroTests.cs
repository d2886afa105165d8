/*
 * Checks hero values, skins, explorations and rankings. Some tests build a HeroData directly from
 * server fields, others fill the shared list with HeroData.INIT and read it through the static
 * methods. INIT has to come before GET, because it creates the entries for owned and unowned
 * heroes alike. Expected numbers are exact, so a change to the hero tables or formulas shows up
 * here.
 */
namespace Fablemarch.Game.Tests;

public sealed class HeroTests : StateBed
{
    [Test]
    public void Power_of_a_hero_is_calculated_exactly()
    {
        var hero = new HeroData(new() { id = 1, r = 3, t = 2, i = 20 }, true);
        Assert.That((hero.Hp, hero.Atk, hero.Def, hero.RandomDamage, hero.Regen, hero.BreakRegen, hero.Power),
            Is.EqualTo((1046.5f, 63f, 24.5f, 4f, 1f, 2f, 1695)));
        // Changes take effect on the same object at once: without the item the hero loses 15
        // health and 4 random damage, and the next rank adds 10.5 health and 18 power.
        hero.Item = null;
        Assert.That((hero.Hp, hero.RandomDamage, hero.Power), Is.EqualTo((1031.5f, 0f, 1618)));
        hero.Rank = 4;
        Assert.That((hero.Hp, hero.Power), Is.EqualTo((1042f, 1636)));
        // SetXOR is called between the two calculations, and a newly built hero must still reach
        // the same power of 1636.
        Mathfx.SetXOR();
        Assert.That(new HeroData(1, 4, 0).Power, Is.EqualTo(1636));
    }

    [Test]
    public void Every_hero_has_data_whether_owned_or_not()
    {
        HeroData.INIT([new() { id = 3, r = 12, t = 4, skin = 12, s = 3, m0 = 1, m4 = 4 }], new());
        var mine = HeroData.GET(3)!;
        // One hero was supplied, yet ten exist. Hero 3 sits at index 2, and an unknown id gives
        // null instead of an exception.
        Assert.That(
            (HeroData.COUNT(), HeroData.GET_HERO_DATAS()[2] == mine, mine.IsOwn, HeroData.GET(4)!.IsOwn,
                HeroData.GET(99)), Is.EqualTo((10, true, true, false, (HeroData?)null)));
        Assert.That((HeroData.CheckHeroRankTech(12, 4), HeroData.CheckHeroRankTech(12, 5)), Is.EqualTo((true, false)));
        Assert.That((mine.GetAdditionalSkillIndexWithDef(), mine.GetModCount(), mine.GetBuffCountValue()),
            Is.EqualTo((5, 2, 6)), "1.5 and 2 of the two mods are cut off to whole numbers");
    }

    [Test]
    public void Skin_changes_name_face_and_voice()
    {
        var hero = new HeroData(new() { id = 1, skin = 13 }, true);
        Assert.That((hero.GetFace(), hero.GetCastingSound(4), hero.GetCheerSound(), hero.GetDefenceKind()),
            Is.EqualTo(("hero_1_13", "casting_hero_1_13_4", "cheer_hero_1_13", 2)));
        // A preview affects the values for the user interface, while the worn skin stays 13 until
        // ApplySkin is called.
        hero.ApplyPreviewSkin(0);
        Assert.That((hero.GetSkinID(), hero.GetPreviewSkinID(), hero.GetModelForUI(), hero.GetCheerSoundForUI()),
            Is.EqualTo((13, 0, "hero_1_ui", "cheer_hero_1")));
        hero.ApplySkin(12);
        Assert.That((hero.GetFace(), hero.GetComeSound()), Is.EqualTo(("hero_1_12", "come_hero_1")),
            "a rare skin has the voice of the hero");
    }

    [Test]
    public void Hero_is_never_away_longer_than_the_chosen_hours()
    {
        Loop.Clock.Utc = DateTime.UnixEpoch.AddSeconds(100_000);
        // The three arrays are read by slot, and hero 0 marks an empty one. Slot 0 ends 36000
        // seconds from now but was booked for 8 hours, so the remaining time is cut to 28800.
        HeroData.INIT(null,
            new() { exploration_hero = [3, 0, 4], exploration_hour = [8, 0, 2],
                exploration_time = ["136000", "0", "99990"] });
        Assert.That((HeroData.GET_EXPLORATION_REMAIN_TIME(0), HeroData.GET_EXPLORATION_COUNT()),
            Is.EqualTo((28800.0, 2)));
        // Hero 4's time ran out ten seconds ago. Its work has ended, but it still occupies its
        // slot and is part of the count of 2.
        Assert.That((HeroData.GET(3)!.IsWorkEnd(), HeroData.GET(4)!.IsWorkEnd(), HeroData.GET(5)!.IsWork()),
            Is.EqualTo((false, true, false)));
        // A finished exploration gives 0, and -1 means that no hero of that race is away.
        Assert.That(new[] { 1, 2, 3 }.Select(HeroData.GET_EXPLORATION_REMAIN_TIME_AT_RACE),
            Is.EqualTo(new[] { 28800.0, 0, -1 }));
        HeroData.SET_EXPLORATION(0, 0, "0", 0);
        Assert.That((HeroData.GET(3)!.IsWork(), HeroData.GET_EXPLORATION_COUNT_AT_RACE(1)), Is.EqualTo((false, 0)));
    }

    [TestCase(2, 2, 100, "RECORD_LEAGUE")]
    [TestCase(3, 2, 100, "RECORD_SUMMON")]
    [TestCase(3, 2, 99, "RECORD_LEAGUE")]
    public void Hero_text_names_the_mode_with_the_best_rank(int league, int summon, long summons, string told)
    {
        var hero = new HeroData(1, 0, 0);
        hero.SetLeagueFromServer(100, 60);
        hero.SetLeagueRankFromServer(league);
        hero.SetSummonFromServer(summons, 40);
        hero.SetSummonRankFromServer(summon);
        Assert.That(hero.GetTopRankRecordText(), Does.Contain(Lang.Format("HERO_" + told, hero.UNIT_SCRIPT.name)));
        Assert.That(hero.GetRecordText(), Does.Contain(Lang.MSG("COLLECTING_DATA")));
    }

    [Test]
    public void Hero_ranking_follows_the_victories_and_an_incomplete_reply_changes_nothing()
    {
        HeroData.INIT(null, new());
        int[] ids = [.. HeroData.HEROES_LIST.Select(hero => hero.ID)];
        // The first three heroes get different victories and the rest zero, so 30, 10 and 20 must
        // give the ranks 1, 3 and 2.
        long[] wins = [30, 10, 20, .. ids[3..].Select(_ => 0L)], none = [.. ids.Select(_ => 0L)];
        Net.Http.HeroRecord Reply(long[] won) => new()
        {
            id = ids, w = wins, w_w = won, l = none, l_w = none, d = none, d_w = none, s = none, s_w = none, q = none,
            q_w = none, p = none, p_w = none
        };
        Reply(wins).Succeed();
        Assert.That(HeroData.HEROES_LIST.Take(3).Select(hero => (hero.WorldWinFromServer, hero.WorldRankFromServer)),
            Is.EqualTo(new[] { (30L, 1), (10L, 3), (20L, 2) }));
        // This array has one entry for ten ids, so the reply is ignored as a whole and the first
        // hero keeps 30 victories instead of 7.
        Reply([7]).Succeed();
        Assert.That(HeroData.HEROES_LIST[0].WorldWinFromServer, Is.EqualTo(30));
    }
}
