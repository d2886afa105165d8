namespace Fablemarch.Lobby;

/// <summary>The player's hand in a battle: what he would touch at each moment, by what he sees.</summary>
public sealed partial class Hand
{
    /// <summary>When he has the ending told.</summary>
    public enum Ending
    {
        Never,

        /// <summary>At once, on whoever lies.</summary>
        Once,

        /// <summary>Kept for the boss, and told as soon as he lies; before that only when a hero is about to fall.</summary>
        Well,

        /// <summary>On the boss, but not before the five are in trouble or he himself is nearly done.</summary>
        Late,
    }

    /// <summary>Shares of a life, as the bars tell them.</summary>
    const float AboutToFall = 0.3f, InTrouble = 0.35f, Worn = 0.55f;

    public Ending Endings { get; init; }

    /// <summary>By the options <c>endings=never</c>, once, well or late, and <c>things=never</c>, first, kept or all.</summary>
    public static Hand Of(Settings settings) => new() { Endings = Read<Ending>(settings, "endings"), Things = Read<Thing>(settings, "things") };

    /// <summary>What he touches now; null while he only watches.</summary>
    public Button? Reach() => !Battle.IsOpen || Battle.IsOver ? null : Tell() ?? Send();

    Button? Tell()
    {
        if (Endings == Ending.Never || Battle.Display.RaisedChainButton.OrNull() is not { } button) return null;
        var endings = Battle.Field.chainAttackManager;
        bool isAsked = endings.isPlayingChainAttack; // By a story, which waits for him.
        return isAsked || endings.IsOffered && IsTime(endings.blueChainAttackTargetStatus) ? button : null;
    }

    internal static float LifeOf(StageUnitStatus one) => Math.Clamp((float)one.GetCurrentHP() / one.GetBaseHP(), 0, 1);

    bool IsTime(List<StageUnitStatus> lying)
    {
        var heroes = Battle.Heroes.heroStatus;
        bool isWorthIt = !Battle.Display.IsBossMarked || lying.Exists(static one => one.getUnit().kind == Unit.KIND.BOSS);
        return Endings switch
        {
            Ending.Once => true,
            Ending.Well => isWorthIt || heroes.Exists(static hero => !hero.isDie() && LifeOf(hero) < AboutToFall),
            _ => isWorthIt
                && (heroes.Exists(static hero => LifeOf(hero) < InTrouble)
                    || heroes.Average(LifeOf) < Worn
                    || lying.Exists(static one => LifeOf(one) < InTrouble)),
        };
    }

    static T Read<T>(Settings settings, string option) where T : struct, Enum
    {
        string said = settings.Text(option);
        return said == "" ? default
            : Enum.TryParse(said, ignoreCase: true, out T one) && Enum.IsDefined(one) ? one
            : throw new FormatException($"{option}={said}: it should be one of {string.Join(", ", Enum.GetNames<T>()).ToLowerInvariant()}");
    }
}
