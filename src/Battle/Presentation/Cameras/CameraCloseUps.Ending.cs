namespace Fablemarch.Battle;

/// <summary>Text for which a close-up at the end of a battle leaves room.</summary>
public enum CloseUpText
{
    None,
    Banner,

    /// <summary>A single line at the lower edge, which tells why the battle is lost.</summary>
    Line,

    /// <summary>The text of a story scene, in the lower part of the picture.</summary>
    Talk
}

// Shows the winners of a battle, the last hero of a lost one, and the picture of the defeat.
public sealed partial class CameraCloseUps
{
    /// <summary>Real seconds for which the camera has drawn back.</summary>
    float SinceLeaving => (float)(Clock.RealNow - leaving);

    /// <summary>
    /// Share of the distance that the camera draws back in this frame, see <see cref="CameraManager.Glide"/>. It starts
    /// slowly.
    /// </summary>
    float StepBack => 0.18f * MathF.Min(1, SinceLeaving / 0.4f);

    /// <summary>
    /// Shows a close-up at the end of a battle, after any close-up of a fall has ended. It shows the winners, or the
    /// defeated heroes on their knees.
    /// </summary>
    /// <param name="centre">Those at whose sides they stand, such as the boss that they have fought. The camera also
    /// shows them. May be empty.</param>
    /// <param name="isCut">Whether the picture changes at once. Otherwise the camera moves.</param>
    public void ShowWinners(List<SceneObject> winners, IReadOnlyList<SceneObject> centre,
        CloseUpText text = CloseUpText.Banner, bool isCut = false)
    {
        var heroes = winners.FindAll(static winner => winner is { Destroyed: false });
        finalCloseUp?.Stop();
        if (SinceLeaving > LeavingSeconds) leaving = Clock.RealNow;
        if (heroes.Count > 0)
            finalCloseUp =
                Start(FollowVictoryCheer(heroes, [.. centre.Select(static one => one.Get<Figure>()!)], text, isCut));
    }

    /// <summary>
    /// Follows the heroes with the camera while they run together, and turns those who have arrived towards it.
    /// </summary>
    IEnumerator<Wait> FollowVictoryCheer(List<SceneObject> heroes, List<Figure> centre, CloseUpText text, bool isCut)
    {
        var ending = BattleContext.Controller!.Ending;
        Vector3[] stood = [.. heroes.Select(hero => hero.Transform.Position)];
        float? below = text switch
        {
            CloseUpText.Talk => CameraFraming.AboveSpeaker,
            CloseUpText.Line => CameraFraming.AboveHeroes,
            _ => null,
        };
        using var hold = Rig.Hold();
        ShowAlone(true); // The last hero falls in slow motion, and effects would hide the hero.
        float stand = 0; // Seconds for which the heroes haven't moved.
        try
        {
            while (true) // The camera stays until a story scene is over, or until the result page covers the picture.
            {
                bool isOnTheWay = false;
                centre.RemoveAll(static one => one.Destroyed);
                shown.Clear();
                foreach (var hero in heroes)
                    // Those who have fallen appear later.
                    if (hero != null && (hero.ActiveInScene || ending.Places.ContainsKey(hero))) shown.Add(hero);
                if (!Rig.isFix && !IsWatchingFall && stand < FinalTime && AreHere() && shown.Count > 0)
                    ComeClose(shown, FinalView, FarFinalView, isCut ? 1 : StepBack, Cheering, centre,
                        text == CloseUpText.Banner ? CameraFraming.BelowBanner : CameraFraming.BelowEdge,
                        below, catchesUp: SinceLeaving > LeavingSeconds || isCut);
                else if (!Rig.isFix && !IsWatchingFall && text != CloseUpText.Talk && ending.HaveGathered)
                    Rig.MoveView(goal.Place, goal.FieldOfView * Nearest, Rig.Glide(ApproachStep));
                for (int i = 0; i < stood.Length; i++)
                {
                    // Heroes who have fallen get up only after a victory.
                    if (heroes[i] == null
                        || ending.Phase < EndingPhase.Cheering && heroes[i].Get<StageUnitStatus>()?.isDie() == true)
                    {
                        continue;
                    }
                    var hero = heroes[i].Transform;
                    if (hero.Position == stood[i])
                        hero.Rotation = Quaternion.Slerp(hero.Rotation, Angles.Yaw(180), Rig.Glide(0.3f));
                    else isOnTheWay = true;
                    stood[i] = hero.Position;
                }
                foreach (var guest in ending.Guests)
                    guest.Transform.Rotation =
                        Quaternion.Slerp(guest.Transform.Rotation, Angles.Yaw(180), Rig.Glide(0.1f));
                // The camera draws back as soon as the heroes run together.
                stand = isOnTheWay || IsWatchingFall ? 0 : stand + Clock.Delta;
                isCut = false;
                yield return Wait.Frame;
            }
        }
        finally
        {
            ShowAlone(false);
        }

        bool AreHere() => heroes.TrueForAll(static hero => hero != null);
    }
}
