using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>Which balls are to be unrolled, and how many.</summary>
public sealed class BallChoice
{
    /// <summary>One by one nobody counts further.</summary>
    public const int AUTO_OPEN_COUNT_MAX = 99;

    public enum BallKind { None = -1, Normal, Super }

    /// <summary>What lies on the table for whoever comes in: he only has to unroll it.</summary>
    public static BallKind First => UserData.Instance switch
    {
        { Ball: > 0 } => BallKind.Normal,
        { BallSuper: > 0 } => BallKind.Super,
        _ => BallKind.None,
    };

    public BallKind Kind { get; private set; } = BallKind.None;

    public int Count { get; private set; } = 1;

    /// <summary>A number of them, all that there are, or a thousand at once.</summary>
    public OpenType Way { get; private set; } = OpenType.NormalOpen;

    /// <summary>How many the player has of them.</summary>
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

    /// <summary>Answers whether that changed anything, as the other two.</summary>
    public bool More() => Step(Count < Math.Min(AUTO_OPEN_COUNT_MAX, Held) ? 1 : 0);

    public bool Less() => Step(Count > 1 ? -1 : 0);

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

    bool Step(int by)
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
