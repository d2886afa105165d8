namespace Fablemarch.Battle;

// Shows the last blow against a super monster.
sealed partial class ShotPicture
{
    float girth, tall; // Half width and height of the super monster in its pose.

    /// <summary>Place in the air at which the weapon of a leaping hero touches the enemy.</summary>
    Vector3 PlaceOfBlow
    {
        get
        {
            const float Aside = 0.25f, Height = 0.45f; // Shares of the enemy's half width and height.
            var figure = shooter.Get<Figure>()!;
            var arm = figure.FindTip(new(side, 0, 0)) - figure.Transform.Position - figure.PoseOffset.Shift;
            var blow = Target + new Vector3(-side * girth * Aside, tall * Height, -girth);
            return blow - arm with { Z = 0 };
        }
    }

    void BeginBeforeColossal()
    {
        var (low, high) = fallen.Get<Figure>()!.MeasurePose();
        (girth, tall) = ((high.X - low.X) / 2, high.Y - Target.Y);
        BattleContext.Field.interactionManager?.BurstAll(hasEffect: false);
    }

    /// <summary>
    /// Updates the places in front of a super monster: the camera is near the ground, and shows it from feet to head.
    /// </summary>
    void UpdatePlacesBeforeColossal()
    {
        const float Eye = 0.3f; // Height of the camera, as a share of the hero's height.
        const float HeroHeight = 0.5f; // Share of the picture.
        // Distances from the middle to the side (1: edge). Nearer to it, the plate would cover the head.
        const float HeroAside = 0.45f, ColossalAside = 0.33f;
        const float ColossalWidth = 0.75f; // Largest width, as a share of the picture.
        const float Remaining = 0.78f; // Usual share of its height without the parts that it has lost.
        float half = MathF.Tan(FieldOfView * (MathF.PI / 360)), slope = MathF.Tan(TiltToColossal * (MathF.PI / 180));
        var screen = Interface.Get(rig.Loop).Size;
        float halfWidth = half * screen.X / screen.Y;
        float height = VisualSize.Of(shooter).Height, near = height / (2 * half * HeroHeight), eye = height * Eye;
        float far = MathF.Max((tall * Remaining - eye) / (HighestHead * half - slope),
            girth / (halfWidth * ColossalWidth));
        var camera = Target + new Vector3(-side * ColossalAside * halfWidth * far, eye, -far);
        place = camera + new Vector3(-side * HeroAside * halfWidth * near, -eye, near);
        view = new(camera - rig.Transform.Position, FieldOfView);
    }

    /// <summary>Returns by how much the blow against a super monster shakes the camera upwards in this frame.</summary>
    float FindShake()
    {
        const float Seconds = 0.35f, Shakes = 5, Height = 0.25f;
        float share = (shown - Way) / Seconds;
        if (!IsOfColossal || share is < 0 or > 1) return 0;
        return Height * (1 - share) * MathF.Abs(MathF.Sin(share * Shakes * MathF.PI));
    }

    /// <summary>Enlarges the effect of the hit, and lets scraps of paper fly.</summary>
    void ShowHitOfColossal(LastShotEffect effect)
    {
        if (isLeap) effect.From = shooter.Get<Figure>();
        effect.Force = 1.9f;
        var scraps = new SceneObject("Scraps").Add<ScrapsEffect>();
        scraps.Transform.Position = Target + new Vector3(0, tall * 0.3f, -girth);
        (scraps.Size, scraps.Real) = (1.6f, true);
    }
}
