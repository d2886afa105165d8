namespace Fablemarch.Lobby;

/// <summary>A thousand balls unroll at once, and only a gauge can follow.</summary>
public sealed class PopupRewardSpeed : Component
{
    const int All = 1000;

    /// <summary>Balls in a real second.</summary>
    const float Pace = 300;

    /// <summary>A ball turns so far while it unrolls, in degrees, and this much of it is left.</summary>
    const float Turns = 2160, Core = 0.45f;

    /// <summary>A moment to read that it is done, in real seconds.</summary>
    const float Done = 0.4f;

    public required Image Gague { get; set; }

    public required Label GaugeText { get; set; }

    /// <summary>It shrinks, and the yarn on it turns.</summary>
    public required SceneObject Ball { get; set; }

    public required SceneObject Yarn { get; set; }

    public IEnumerator<Wait> Count()
    {
        yield return Wait.Over(All / Pace, share =>
        {
            Gague.Amount = share;
            Yarn.Transform.LocalEuler = new(0, 0, -Turns * share);
            Ball.Transform.LocalScale = new(1 - (1 - Core) * share, 1 - (1 - Core) * share, 1);
            GaugeText.Text = string.Create(Lang.Notation, $"{Lang.MSG("REWARD_POPUP_SPEED_PROGRESS")}({(int)(share * All)}/{All:#,##0})");
        }, isReal: true);
        string all = All.ToString("#,##0", Lang.Notation);
        GaugeText.Text = Lang.FORMAT("REWARD_POPUP_SPEED_COMPLETE", all, all);
        yield return Wait.RealSeconds(Done);
    }
}
