using Scene = Fablemarch.Lobby.HeroScreenLayout.Scene;

namespace Fablemarch.Lobby;

/// <summary>
/// Tries to wind one hero up, until so many tries have succeeded. It belongs to him alone: whoever looks at another, or leaves, ends it.
/// What the server has answered by then holds.
/// </summary>
public sealed class OverclockSeries : Widget
{
    const float Breath = 1;

    /// <summary>Where the numbers stand. While it goes on by itself the list stays below them: whoever picks somebody else ends it.</summary>
    const float Middle = -36, AtFoot = 30, OverList = 112;

    Coroutine run;

    public required Label Odds { get; set; }

    /// <summary>What is tried, and beside it the level that he has then.</summary>
    public required SceneObject Try { get; set; }

    /// <summary>Whose it is; nobody's while nothing runs.</summary>
    [NotCopied]
    public HeroData? Hero { get; private set; }

    [NotCopied]
    public Scene Scene { get; private set; }

    /// <param name="ended">Also when somebody has ended it.</param>
    public void Begin(UpgradePlan plan, Hero3DViewer viewer, Action ended)
    {
        if (Hero == null) run = Start(Run(plan, viewer, ended));
    }

    public void End() => run.Stop();

    IEnumerator<Wait> Run(UpgradePlan plan, Hero3DViewer viewer, Action ended)
    {
        Hero = plan.Hero;
        bool ofRank = plan.ChangesRank;
        Odds.Rect.Offset = Try.Get<Rect>()!.Offset = new(Middle, plan.Repeats > 0 ? OverList : AtFoot);
        try
        {
            while (plan.IsChange && HeroUpgradePanel.CanPay(plan))
            {
                (bool hasAnswered, bool? took) = (false, null);
                Odds.Text = Lang.FORMAT("HERO_OVERCLOCK_CHANCE", UpgradePlan.ChanceOf(ofRank ? plan.Rank : plan.Tech).TrimEnd('%'));
                Scene = Scene.Breath;
                Hero.RequestOverclock(plan.Rank, plan.Tech, WhileAlive((bool? answer) => (hasAnswered, took) = (true, answer)));
                yield return Wait.Seconds(Breath);
                yield return Wait.Until(() => hasAnswered);
                if (took == null) break; // Whatever stands against it would do so again.

                yield return Wait.For(Tell(viewer, ofRank, took.Value));
                if (took.Value) plan.Succeeded();
                plan.Aim(ofRank);
                if (plan.Repeats == 0) break;
            }
        }
        finally
        {
            (Hero, Scene) = (null, default);
            ended();
        }
    }

    /// <summary>The level that he has now, in gold if it is a new one.</summary>
    internal IEnumerator<Wait> Tell(Hero3DViewer viewer, bool ofRank, bool hasRisen)
    {
        Hero = viewer.LastUpdateHeroData!;
        Try.Part<Label>("Name").Text = Lang.MSG(ofRank ? "HERO_RANK" : "HERO_TECH");
        var number = Try.Part<Label>("Level");
        number.Show(ofRank ? Hero.Rank : Hero.Tech);
        number.Color = Interface.Palette[hasRisen ? "legendary" : "tan"];
        Scene = hasRisen ? Scene.Won : Scene.Lost;
        return viewer.ShowOverclock(hasRisen);
    }
}
