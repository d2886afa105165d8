using Fablemarch.Game.Net.Http;
using Scene = Fablemarch.Lobby.HeroScreenLayout.Scene;

namespace Fablemarch.Lobby;

/// <summary>
/// Repeats overclocks (upgrades that can fail) until the planned number has succeeded. The series ends early if the
/// player selects another hero or leaves the screen. The back key ends it after the present try, also while clicks are
/// blocked.
/// </summary>
public sealed class OverclockSeries : Widget
{
    const float AttemptInterval = 1; // Seconds between two attempts.

    /// <summary>
    /// Position of the level display: horizontal (LevelDisplayX), vertical for a single attempt (LevelDisplayY), and
    /// vertical for a series, above the list of heroes (LevelDisplayYInSeries).
    /// </summary>
    const float LevelDisplayX = -36, LevelDisplayY = 46, LevelDisplayYInSeries = 136;

    Coroutine run;
    bool isLastTry;

    public required Label Odds { get; set; }

    /// <summary>Display that names what is overclocked, rank or tech, and shows the resulting level.</summary>
    public required SceneObject Try { get; set; }

    /// <summary>The hero who is being overclocked; null if there is none.</summary>
    [NotCopied]
    public HeroData? Hero { get; private set; }

    [NotCopied]
    public Scene Scene { get; private set; }

    /// <summary>Starts the series, unless one is running.</summary>
    /// <param name="ended">Called at the end, also if the series was stopped.</param>
    public void Begin(UpgradePlan plan, Hero3DViewer viewer, Action ended)
    {
        if (Hero == null) run = Start(Run(plan, viewer, ended));
    }

    public void End() => run.Stop();

    IEnumerator<Wait> Run(UpgradePlan plan, Hero3DViewer viewer, Action ended)
    {
        Hero = plan.Hero;
        isLastTry = false;
        Interface.BackInterceptor = () => plan.Repeats > 0 && StopAfterTry();
        bool ofRank = plan.ChangesRank;
        Odds.Rect.Offset =
            Try.Get<Rect>()!.Offset = new(LevelDisplayX, plan.Repeats > 0 ? LevelDisplayYInSeries : LevelDisplayY);
        try
        {
            // The player may have ended another series before its last reply came, which changes the gold or this hero.
            bool isKnown = false;
            HttpTransport.Instance.WhenAnswered(() => isKnown = true);
            if (!isKnown)
            {
                var before = (Hero.Rank, Hero.Tech);
                Scene = Scene.Breath;
                yield return Wait.Until(() => isKnown);
                if ((Hero.Rank, Hero.Tech) != before) yield break;
            }

            while (plan.IsChange && HeroUpgradePanel.CanPay(plan))
            {
                (bool hasAnswered, bool? took) = (false, null);
                Odds.Text = Lang.Format("HERO_OVERCLOCK_CHANCE",
                    UpgradePlan.ChanceOf(ofRank ? plan.Rank : plan.Tech)
                        .Replace(Lang.PERCENT, "", StringComparison.Ordinal));
                Scene = Scene.Breath;
                Hero.RequestOverclock(plan.Rank, plan.Tech,
                    WhileAlive((bool? answer) => (hasAnswered, took) = (true, answer)));
                yield return Wait.Seconds(AttemptInterval);
                yield return Wait.Until(() => hasAnswered);
                if (took == null) break; // The reason for the refusal would stop the next attempt, too.

                yield return Wait.For(Tell(viewer, ofRank, took.Value));
                if (took.Value) plan.Succeeded();
                plan.Aim(ofRank);
                if (plan.Repeats == 0 || isLastTry) break;
                yield return Wait.Until(() => HeroOverclock.IsReady);
            }
        }
        finally
        {
            Interface.BackInterceptor = null;
            (Hero, Scene) = (null, default);
            ended();
        }
    }

    /// <summary>
    /// Lets the series end after the present try. If the back key is pressed again until then, it only closes popups:
    /// the player may press it several times, because he still sees the try.
    /// </summary>
    /// <returns>Whether the key does nothing else.</returns>
    bool StopAfterTry()
    {
        if (isLastTry) return !PopupManager.Instance.IsAnyOpen;
        isLastTry = true;
        Odds.Text = Lang.MSG("HERO_OVERCLOCK_LAST");
        return true;
    }

    /// <summary>Shows the hero's current level, in gold if it has risen.</summary>
    internal IEnumerator<Wait> Tell(Hero3DViewer viewer, bool ofRank, bool hasRisen)
    {
        Hero = viewer.LastUpdateHeroData!;
        Try.Part<Label>("Name").Text = Lang.MSG(ofRank ? "HERO_RANK" : "HERO_TECH");
        var number = Try.Part<Label>("Level");
        number.Show(ofRank ? Hero.Rank : Hero.Tech);
        number.Color = Interface.Palette[hasRisen ? "legendary" : "tan"];
        Try.Part<Label>("Outcome").Text = hasRisen ? "" : Lang.MSG("HERO_OVERCLOCK_FAILED");
        Scene = hasRisen ? Scene.Won : Scene.Lost;
        return viewer.ShowOverclock(hasRisen);
    }
}
