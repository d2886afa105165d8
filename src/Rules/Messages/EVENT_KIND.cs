namespace Fablemarch.Rules;

/// <summary>Kinds of limited-time events. Schedules, messages and keys of texts contain these numbers.</summary>
public enum EVENT_KIND
{
    NONE = 0,
    REVIEW = 1,
    PUSH = 2,
    WORD = 3,
    APRIL_FOOL = 4,
    STRATEGY = 5,
    JOE_TRADE = 6,
    TRESURE_HUNT = 7,
    JPN_WORD = 8,
    JPN_WORLD_CLEAR = 9,
    JPN_DAZO_PRESENT = 10,
    BINGO = 12,
    MONITORING_ROBOT = 13,
}
