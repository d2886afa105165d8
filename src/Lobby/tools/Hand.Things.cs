namespace Fablemarch.Lobby;

// Whom he sends to what stands on the field: the flag, the thing, a hero, as with a finger.
public sealed partial class Hand
{
    /// <summary>What he makes of the things on the field.</summary>
    public enum Thing
    {
        Never,

        /// <summary>One hero at once to the one that heals, then to the others.</summary>
        First,

        /// <summary>One hero at once to the others; the one that heals is kept until it is needed.</summary>
        Kept,

        /// <summary>Everybody to everything, at once.</summary>
        All,
    }

    const int Heals = 0;

    /// <summary>Below this share of all their lives, or of one hero's, he has them healed.</summary>
    const float Needy = 0.7f, Hurt = 0.5f;

    public Thing Things { get; init; }

    static bool IsCureNeeded =>
        Battle.Heroes.heroStatus.Average(LifeOf) < Needy || Battle.Heroes.heroStatus.Exists(static hero => !hero.isDie() && LifeOf(hero) < Hurt);

    Button? Send()
    {
        if (Things == Thing.Never || Battle.Field.interactionManager.OrNull() is not { } things) return null;
        var display = Battle.Display.Object;
        var flag = display.GetBelow<BattleMenu>(hiddenToo: true)!.InteractionButton!;
        if (!flag.Object.ActiveInScene) return null;
        var panel = display.GetBelow<InteractionUIManager>(hiddenToo: true)!;
        bool isOpen = panel.Object.ActiveInScene;
        if (Choose(things) is not var (goal, slot)) return isOpen ? panel.Object.Part<Button>("Close") : null;
        if (!isOpen) return flag;
        return panel.selectedIndex != goal.interactionUIIndex
            ? panel.ButtonOf(goal.interactionUIIndex)
            : display.FindInChildrenWithName<Button>($"BattleSlot{slot}");
    }

    /// <summary>The next errand, and the place of the hero who is to run it; null while nobody should.</summary>
    (InteractionHandler Goal, int Slot)? Choose(InteractionManager things)
    {
        List<InteractionHandler> left = [.. from place in Enumerable.Range(0, 4)
            let thing = things.GetInteractionHandler(place)
            where thing != null && !thing.IsDie() && InteractionManager.IsHere(thing)
            orderby thing.Effect
            select thing];
        if (Things == Thing.Kept && !IsCureNeeded) left.RemoveAll(static thing => thing.Effect == Heals);
        if (left.Count == 0) return null;
        var goal = Things == Thing.All ? left.MinBy(static thing => thing.GetAttackers().Count)! : left[0];
        if (Things != Thing.All && left.Exists(static thing => thing.GetAttackers().Count > 0)) return null;
        var nearest = Battle.Heroes.heroStatus.Index()
            .Where(static hero => hero.Item != null && !hero.Item.isDie() && !hero.Item.Object.Get<StageAIHandler>()!.isInteractionMode)
            .OrderBy(hero => Vector3.DistanceSquared(hero.Item.Transform.Position, goal.Transform.Position))
            .Select(static hero => (int?)hero.Index)
            .FirstOrDefault();
        return nearest is { } slot ? (goal, slot) : null;
    }
}
