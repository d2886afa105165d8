namespace Fablemarch.Battle;

/// <summary>
/// Shows the winners of a battle, the last hero of a lost one, or the picture of the defeat. Follows the heroes while
/// they run together, and turns those who have arrived towards the camera.
/// </summary>
sealed class FinalCloseUp : CloseUp
{
    /// <summary>
    /// Least field of view, if the heroes are far away, as a share of the narrowest one in a fight.
    /// </summary>
    public const float Narrowest = 0.3f;

    readonly BattleEnding ending = BattleContext.Controller!.Ending;
    readonly List<SceneObject> heroes;
    readonly Vector3[] places; // Of the heroes, in the last frame.
    readonly CloseUpText text;
    readonly GroupPicture picture;
    bool isCut;
    float standing; // Seconds for which the heroes haven't moved.

    /// <param name="centre">Those at whose sides the heroes stand. May be empty.</param>
    /// <param name="isCut">Whether the picture changes at once. Otherwise the camera moves.</param>
    public FinalCloseUp(CameraCloseUps closeUps, List<SceneObject> heroes, IEnumerable<SceneObject> centre,
        CloseUpText text, bool isCut) : base(closeUps)
    {
        const float Cheering = 1.3f; // Factor for the size of the heroes, who jump and raise their arms.
        // Share of half the picture's width that the units fill under the banner, when nothing else is at the edges.
        const float BesideNothing = 0.93f;
        this.heroes = heroes;
        places = [.. heroes.Select(static hero => hero.Transform.Position)];
        this.text = text;
        this.isCut = isCut;
        // A super monster that has won stands beside the banner.
        bool isColossal = StageAnimationHandler.IsSuperMonster(ending.Victor);
        bool isBelowBanner = text == CloseUpText.Banner && !isColossal;
        // In matches, a plate at the upper edge shows who has struck the last blow.
        float belowPlate = BattleMode.Current.IsDuel ? CameraFraming.BelowLastDeath : CameraFraming.BelowEdge;
        picture = new(closeUps)
        {
            Liveliness = Cheering,
            IsLow = isColossal || StageAnimationHandler.IsSuperMonster(ending.Boss),
            IsAside = isColossal && text == CloseUpText.Banner,
            Narrowest = Narrowest,
            HalfWidth = text == CloseUpText.Banner ? BesideNothing : CameraFraming.UsableHalfWidth,
            HighestHead = isBelowBanner ? CameraFraming.BelowBanner : belowPlate,
            LowestFeet = text switch
            {
                CloseUpText.Talk => CameraFraming.AboveSpeaker,
                CloseUpText.Line => CameraFraming.AboveHeroes,
                _ => CameraFraming.AboveEdge,
            },
        };
        picture.Centre.AddRange(centre.Select(static unit => unit.Get<Figure>()!));
    }

    public IEnumerator<Wait> Play()
    {
        using var hold = Rig.Hold();
        CloseUps.ShowAlone(true); // The last hero falls in slow motion, and effects would hide the hero.
        try
        {
            while (true) // The camera stays until a story scene is over, or until the result page covers the picture.
            {
                MoveCamera();
                bool isOnTheWay = TurnHeroes();
                foreach (var guest in ending.Guests) Turn(guest, 0.1f);
                // The camera draws back as soon as the heroes run together.
                standing = isOnTheWay || CloseUps.IsWatchingFall ? 0 : standing + Clock.Delta;
                isCut = false;
                yield return Wait.Frame;
            }
        }
        finally
        {
            CloseUps.ShowAlone(false);
        }
    }

    void MoveCamera()
    {
        const float FinalTime = 0.8f; // Seconds for which the camera still moves after all heroes have stopped.
        picture.Centre.DropDestroyed();
        picture.Units.Clear();
        picture.Units.AddRange(heroes.Where(IsShown));
        if (CloseUps.IsWatchingFall) return;
        bool isComplete = picture.Units.Count > 0 && heroes.TrueForAll(static hero => hero != null);
        if (isComplete && standing < FinalTime)
            picture.Approach(isCut ? 1 : CloseUps.StepBack, catchesUp: isCut || !CloseUps.IsDrawingBack);
        else if (text != CloseUpText.Talk && ending.HaveGathered) CloseUps.ApproachSlowly();
    }

    /// <summary>Whether a hero is visible, or will get up at a place of the row.</summary>
    bool IsShown(SceneObject hero) => hero != null && (hero.ActiveInScene || ending.Places.ContainsKey(hero));

    /// <summary>Turns all heroes who stand towards the camera. Returns whether some of them still run.</summary>
    bool TurnHeroes()
    {
        bool isOnTheWay = false;
        for (int i = 0; i < places.Length; i++)
        {
            if (heroes[i] == null || IsLying(heroes[i])) continue;
            var place = heroes[i].Transform.Position;
            if (place == places[i]) Turn(heroes[i], 0.3f);
            else isOnTheWay = true;
            places[i] = place;
        }
        return isOnTheWay;
    }

    /// <summary>Whether a hero has fallen. Those heroes get up only after a victory.</summary>
    bool IsLying(SceneObject hero) =>
        ending.Phase < EndingPhase.Cheering && hero.Get<StageUnitStatus>()?.isDie() == true;

    void Turn(SceneObject unit, float step) =>
        unit.Transform.Rotation = Quaternion.Slerp(unit.Transform.Rotation, Angles.Yaw(180), Rig.Glide(step));
}
