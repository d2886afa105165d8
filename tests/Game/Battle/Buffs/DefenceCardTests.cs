/*
 * Checks the choice of a hero by a defence card, the look of the card and how long its buffs last.
 * The first test calls the static useBuffTarget with prepared heroes, and the second sets up the
 * popup and reads a single card. The third goes through the whole course: a target is set for slot
 * 1, the card is selected and used, and Earn then ends what lasts only for a round.
 */
using static Fablemarch.Game.DefenceBuffScript;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

/// <summary>Buffs that heroes get from the cards between two rounds of a defence.</summary>
public sealed class DefenceCardTests : BuffBed
{
    readonly DefenceBuffCards cards = new();

    [Test]
    public void Card_for_one_hero_chooses_the_best_or_the_weakest()
    {
        SceneObject usual = Place(Joan, true, 4, 5, rank: 20), best = Place(Joan, true, 4, 8, rank: 40),
            weakest = Place(Joan, true, 4, 11);
        // One hero gets the better value and one the worse in each of the three rates; the usual
        // hero lies between them and must never be chosen.
        foreach (var kind in (Unit.BUFF_KIND[])[BUFF_RATE_ATK_SPEED, BUFF_RATE_MOVE_SPEED, BUFF_RATE_CRITICAL])
        {
            Give(best, Row(kind, 30));
            Give(weakest, Debuff(kind, -30));
        }
        // The best hero keeps full health, so the order is 100, 70 and 40 percent.
        foreach (var (hero, share) in (ReadOnlySpan<(SceneObject, float)>)[(usual, 0.7f), (weakest, 0.4f)])
            hero.Get<StageUnitStatus>()!.SetHP((int)(hero.Get<StageUnitStatus>()!.GetBaseHP() * share));
        // A name that ends in HIGH must choose the best hero, any other the weakest. A new target
        // that compares nothing has to be left out here, like ALL and LAST_DEATH.
        foreach (var target in Enum.GetValues<Target>().Where(one => one is not (Target.ALL or Target.LAST_DEATH)))
            Assert.That(DefenceBuffCards.useBuffTarget(target, [usual, best, weakest]),
                Is.EqualTo($"{target}".EndsWith("HIGH") ? best : weakest), $"{target}");
    }

    [TestCase(0, 50, "good")]
    [TestCase(1, 25, "warn")]
    public void Card_shows_whether_it_is_affordable_and_the_health_of_the_hero(int price, int health, string bar)
    {
        Field.SetDefencePopup();
        var card = Loop.Scenes.Get<DefenceBuffCardSelect>(hiddenToo: true)!.BuffList[0];
        // The price doubles as the type, so one number decides both the colour of the points and
        // whether Lasts is shown.
        card.setBuff(new(Cells.Blank) { point = price, type = (DefenceBuffScript.Type)price, sort = Sort.DEFENCE });
        Assert.That((card.SelectPoint.Color, card.Lasts.Active),
            Is.EqualTo((Interface.Get(Loop).Palette[price > 0 ? "redD" : "ink"], price > 0)));
        Assert.That(card.Disc.Sprite, Is.EqualTo(Resources.Load<Sprite>("icons/green/disc_2")),
            "the colour of its kind");
        card.setHeroFace("hero_joan", health, 100);
        // The bar is 1.14 wide per percent of health: 50 gives 57 and 25 gives 28.5, the latter
        // with the warning sprite.
        Assert.That((card.hpBar.Active, card.Fill.Rect.Size.X, card.Fill.Sprite),
            Is.EqualTo((true, 1.14f * health, bar == "good" ? card.goodSprite : card.warnSprite)));
        card.setHeroFace("", 0, 0);
        Assert.That((card.hpBar.Active, card.SelectHeroFace.Object.Active), Is.EqualTo((false, false)),
            "the buff isn't for one hero");
    }

    [TestCase(Target.ALL, DefenceBuffScript.Type.ONCE, 10, 10)]
    [TestCase(Target.ALL, DefenceBuffScript.Type.UNTIL_NEXT_ROUND, 10, 0)]
    [TestCase(Target.HP_LOW, DefenceBuffScript.Type.UNTIL_NEXT_ROUND, 0, 0)]
    public void Buffs_of_a_card_last_for_a_round_unless_they_end_by_themselves(Target target,
        DefenceBuffScript.Type type, int others, int later)
    {
        SceneObject hero = Place(Joan, true, 4, 5), other = Place(Siegfried, true, 4, 8);
        var card = new DefenceBuffScript(Cells.Blank)
        {
            target = target, type = type, buff1 = Row(BUFF_RATE_ATK, 10, timer: -1),
            buff2 = Row(BUFF_RATE_DEF, 10, timer: -1),
            buff3 = Row(BUFF_RATE_CRITICAL, 10, timer: -1),
        };
        // The hero of the slot is set before the card is selected; a card for one hero then
        // reaches Joan only.
        cards.setBuffTarget(1, Joan);
        cards.Select(1, card);
        cards.useBuffCard(card);
        // Three buffs of 10 add up to 30 on the chosen hero, and the others get either all three
        // or none.
        Assert.That((Values(hero), Values(other)), Is.EqualTo((30f, 3f * others)));
        cards.Earn();
        Assert.That((Values(hero), Values(other)), Is.EqualTo((3f * later, 3f * later)));

        static float Values(SceneObject unit) =>
            Buffs(unit).getBuffValue(BUFF_RATE_ATK) + Buffs(unit).getBuffValue(BUFF_RATE_DEF)
            + Buffs(unit).getBuffValue(BUFF_RATE_CRITICAL);
    }
}
