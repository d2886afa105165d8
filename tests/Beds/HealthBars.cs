namespace Fablemarch.Tests;

/// <summary>All health bars that a battle shows: above the units, on the cards of the heroes, and of bosses.</summary>
static class HealthBars
{
    /// <summary>Checks that each visible bar is filled by the share of health that its unit has.</summary>
    public static void Check(Loop loop)
    {
        var slots = new List<BattleSlot>();
        var bosses = new List<BossBar>();
        loop.Scenes.Root.CollectBelow(slots);
        loop.Scenes.Root.CollectBelow(bosses);
        foreach (var unit in BattleContext.Units.Placed)
        {
            if (unit.Destroyed || unit.Get<StageUnitStatus>() is not { } status) continue;
            var gauge = unit.Get<HeroStateManager>()?.Gauge;
            if (gauge != null && gauge.hpBar != null) Compare(gauge.hpBar.lifeImage, status);
            Compare(slots.Find(slot => slot.IsOf(unit))?.hpBar.lifeImage, status);
            Compare(bosses.Find(bar => bar.Title.Text == status.getUnit().name)?.Bar.lifeImage, status);
        }
        if (loop.Scenes.Get<DefenceManager>() is not { warDefenceBuffSelect: { Destroyed: false } cards }) return;
        foreach (var card in cards.BuffList)
            if (BattleContext.Heroes.heroStatus.Find(hero =>
                PlacementManager.getTemplateName(hero.GetHeroData()) == card.SelectHeroFace.Figure) is { } hero)
                Compare(card.Fill, hero);
    }

    /// <summary>The end of a buff changes the full health a little. The bar shows it with the next hit.</summary>
    static void Compare(Image? bar, StageUnitStatus status)
    {
        if (bar is not { Destroyed: false, Object.ActiveInScene: true }) return;
        Rect filled = bar.Rect, track = bar.Object.Parent!.Get<Rect>()!;
        // Both ends of the track have an edge of the same width.
        float edge = filled.Transform.LocalPosition.X + filled.LocalBox().Left - track.LocalBox().Left,
            share = filled.Size.X / (track.Size.X - 2 * edge);
        Assert.That(share, Is.EqualTo((float)status.GetCurrentHP() / status.GetBaseHP()).Within(0.12f),
            $"health of {status.getUnit().name} on the bar {bar}");
    }
}
