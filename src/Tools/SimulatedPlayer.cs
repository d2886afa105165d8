namespace Fablemarch.Tools;

/// <summary>
/// Simulated player for automatic battles. He chooses which button to press from what a real player could see.
/// </summary>
public sealed class SimulatedPlayer
{
    /// <summary>When the player starts a chain attack.</summary>
    public enum ChainAttackTiming
    {
        Never,

        /// <summary>As soon as the button appears.</summary>
        Once,

        /// <summary>When the boss lies on the ground. Before that, only if a hero is about to fall.</summary>
        Well,

        /// <summary>Against the boss, when the heroes are in trouble or the boss is nearly defeated.</summary>
        Late,
    }

    /// <summary>
    /// AboutToDie: share of health below which a hero counts as about to die. InTrouble: the same for a fighter in
    /// trouble. Worn: average share below which the heroes count as worn out.
    /// </summary>
    const float AboutToDie = 0.3f, InTrouble = 0.35f, Worn = 0.55f;

    const int HealingEffect = 0; // Value of InteractionHandler.Effect for objects that heal the heroes.

    /// <summary>
    /// HealBelowAverage: average share of health below which heroes are sent to a healing object. HealBelow: share of
    /// health of a single hero below which he is sent.
    /// </summary>
    const float HealBelowAverage = 0.7f, HealBelow = 0.5f;

    /// <summary>
    /// Seconds for which the player reads the words with which a story asks for a chain attack, if there is a picture.
    /// </summary>
    const float ReadingSeconds = 1.5f;

    double? askedAt;

    public ChainAttackTiming ChainAttackUse { get; init; }

    public PickupUse Things { get; init; }

    /// <summary>
    /// Creates a player from the options <c>endings</c> (use of chain attacks: never, once, well or late) and
    /// <c>things</c> (use of objects on the field: never, first, kept or all).
    /// </summary>
    public static SimulatedPlayer Of(Settings settings) =>
        new() { ChainAttackUse = Read<ChainAttackTiming>(settings, "endings"),
            Things = Read<PickupUse>(settings, "things") };

    /// <summary>Returns the button that the player presses now; null if he presses none.</summary>
    public Button? Reach() => !BattleContext.IsOpen || BattleContext.IsOver ? null : FindChainAttackButton() ?? Send();

    Button? FindChainAttackButton()
    {
        if (ChainAttackUse == ChainAttackTiming.Never
            || BattleContext.Display!.RaisedChainButton.OrNull() is not { } button)
        {
            return null;
        }
        var endings = BattleContext.Field.chainAttackManager;
        bool isAsked = endings.isPlayingChainAttack; // A story has started it and waits for the player.
        if (!isAsked) askedAt = null;
        else if (Loop.Current.View.HasWindow)
            return Loop.Current.Clock.RealNow - (askedAt ??= Loop.Current.Clock.RealNow) > ReadingSeconds
                ? button
                : null;
        return isAsked || endings.IsOffered && IsTime(endings.blueChainAttackTargetStatus) ? button : null;
    }

    internal static float LifeOf(StageUnitStatus one) => Math.Clamp((float)one.GetCurrentHP() / one.GetBaseHP(), 0, 1);

    bool IsTime(List<StageUnitStatus> lying)
    {
        var heroes = BattleContext.Heroes.heroStatus;
        bool isWorthIt = !BattleContext.Display!.IsBossMarked
            || lying.Exists(static status => status.getUnit().kind == Unit.KIND.BOSS);
        switch (ChainAttackUse)
        {
            case ChainAttackTiming.Once:
                return true;
            case ChainAttackTiming.Well:
                return isWorthIt || heroes.Exists(static hero => !hero.isDie() && LifeOf(hero) < AboutToDie);
            default:
                if (!isWorthIt) return false;
                bool isInTrouble = heroes.Exists(static hero => LifeOf(hero) < InTrouble);
                return isInTrouble
                    || heroes.Average(LifeOf) < Worn
                    || lying.Exists(static status => LifeOf(status) < InTrouble);
        }
    }

    static T Read<T>(Settings settings, string option) where T : struct, Enum
    {
        string text = settings.Text(option);
        if (text == "") return default;
        if (Enum.TryParse(text, ignoreCase: true, out T item) && Enum.IsDefined(item)) return item;
        string names = string.Join(", ", Enum.GetNames<T>()).ToLowerInvariant();
        throw new FormatException($"{option}={text}: it should be one of {names}");
    }

    // Sending heroes to objects on the field: the flag, the object, then a hero, as with a finger.
    /// <summary>How the player uses objects on the field.</summary>
    public enum PickupUse
    {
        Never,

        /// <summary>One hero at a time goes to an object: first to the one that heals, then to the others.</summary>
        First,

        /// <summary>One hero at a time goes to an object. The one that heals is kept until it is needed.</summary>
        Kept,

        /// <summary>All heroes go to all objects at once.</summary>
        All,
    }

    static bool IsCureNeeded
    {
        get
        {
            var heroes = BattleContext.Heroes.heroStatus;
            if (heroes.Average(LifeOf) < HealBelowAverage) return true;
            return heroes.Exists(static hero => !hero.isDie() && LifeOf(hero) < HealBelow);
        }
    }

    Button? Send()
    {
        if (Things == PickupUse.Never || BattleContext.Field.interactionManager is not { } things) return null;
        var display = BattleContext.Display!.Object;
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

    /// <summary>
    /// Returns the next object to use, and the slot of the hero who goes there. Null if no object should be used.
    /// </summary>
    (InteractionHandler Goal, int Slot)? Choose(InteractionManager things)
    {
        List<InteractionHandler> left = [.. from place in Enumerable.Range(0, 4)
            let pickup = things.GetInteractionHandler(place)
            where pickup != null && !pickup.IsDie() && InteractionManager.IsHere(pickup)
            orderby pickup.Effect
            select pickup];
        if (Things == PickupUse.Kept && !IsCureNeeded) left.RemoveAll(static pickup => pickup.Effect == HealingEffect);
        if (left.Count == 0) return null;
        var goal = Things == PickupUse.All ? left.MinBy(static pickup => pickup.GetAttackers().Count)! : left[0];
        if (Things != PickupUse.All && left.Exists(static pickup => pickup.GetAttackers().Count > 0)) return null;
        var free = BattleContext.Heroes.heroStatus.Index().Where(static hero => IsFree(hero.Item));
        var nearest = free
            .OrderBy(hero => Vector3.DistanceSquared(hero.Item.Transform.Position, goal.Transform.Position))
            .Select(static hero => (int?)hero.Index)
            .FirstOrDefault();
        return nearest is { } slot ? (goal, slot) : null;

        static bool IsFree(StageUnitStatus? hero) =>
            hero != null && !hero.isDie() && !hero.Object.Get<StageAIHandler>()!.isInteractionMode;
    }
}
