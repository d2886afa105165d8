using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>The player's choice of which balls (reward containers) to open, and how many.</summary>
public sealed class BallChoice
{
    /// <summary>Highest number of balls that can be chosen one by one.</summary>
    public const int AUTO_OPEN_COUNT_MAX = 99;

    public enum BallKind { None = -1, Normal, Super }

    /// <summary>
    /// Kind of balls that is selected when the player enters: normal ones if he has any, otherwise super balls.
    /// </summary>
    public static BallKind First => UserData.Instance switch
    {
        { Ball: > 0 } => BallKind.Normal,
        { BallSuper: > 0 } => BallKind.Super,
        _ => BallKind.None,
    };

    public BallKind Kind { get; private set; } = BallKind.None;

    public int Count { get; private set; } = 1;

    /// <summary>
    /// Whether to open a chosen number of balls, all of them, or <see cref="Game.Net.Http.BallOpen.MANY"/> at once.
    /// </summary>
    public OpenType Way { get; private set; } = OpenType.NormalOpen;

    /// <summary>Number of balls of this kind that the player has.</summary>
    public int Held => Kind switch
    {
        BallKind.Normal => UserData.Instance.Ball,
        BallKind.Super => UserData.Instance.BallSuper,
        _ => 0,
    };

    public void Choose(BallKind kind)
    {
        Kind = kind;
        Reset();
    }

    public void Reset() => (Count, Way) = (1, OpenType.NormalOpen);

    /// <summary>
    /// Adds one ball. Like <see cref="Decrease"/> and <see cref="Turn"/>, returns whether the choice has changed.
    /// </summary>
    public bool Increase() => ChangeCount(Count < Math.Min(AUTO_OPEN_COUNT_MAX, Held) ? 1 : 0);

    public bool Decrease() => ChangeCount(Count > 1 ? -1 : 0);

    /// <summary>Changes between a chosen number of balls, all of them, and many at once.</summary>
    public bool Turn()
    {
        if (Kind == BallKind.None) return false;
        Way = Way switch
        {
            OpenType.NormalOpen => OpenType.AutoOpen,
            OpenType.AutoOpen when Kind == BallKind.Normal => OpenType.SpeedOpen,
            _ => OpenType.NormalOpen,
        };
        Count = Way == OpenType.NormalOpen ? 1 : Held;
        return true;
    }

    bool ChangeCount(int by)
    {
        if (Kind == BallKind.None) return false;
        if (Way != OpenType.NormalOpen)
        {
            Reset();
            return true;
        }
        Count += by;
        return by != 0;
    }
}
