/*
 * Places five heroes, brings about deaths and measures on the screen what the picture at the end
 * of a battle shows. A test can place the heroes with Gather, bring down a unit with Strike or
 * Kill, and let AwaitWords run the battle until the result popup is there. AssertPicture and
 * AssertApart then check the picture. They measure the camera and the poses as they are at that
 * moment and let no time pass themselves, so the frames must have run before.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Helpers for tests of the pictures at the end of a battle.</summary>
public abstract class LastPictureBed : BattleBed
{
    /// <summary>
    /// The entries aren't sorted by X, so Gather doesn't return the heroes from left to right.
    /// AssertApart therefore sorts them itself.
    /// </summary>
    protected static IReadOnlyList<(int Hero, float X, float Z)> Lineup { get; } =
        [(3, 11, 5), (2, 14, 8), (58, 8, 4), (53, 19, 7), (42, 7, 10)];

    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    /// <summary>
    /// Another call places all five once more, so keep the returned list for the later checks.
    /// </summary>
    protected List<SceneObject> Gather() => [.. Lineup.Select(one => Place(one.Hero, isBlue: true, one.X, one.Z))];

    protected static void ShowDeathsInSlowMotion()
    {
        var mode = FactoryManager.Instance!;
        // Subscribes the method once more with each call, so call this once for a battle.
        mode.OnPlaySlowDeathEvent += mode.PlaySlowDeath;
    }

    /// <summary>Lets a hero defeat a boss.</summary>
    protected static void Strike(SceneObject hero, SceneObject boss)
    {
        // With 1 point left, the blow is deadly whatever health the boss had. Unlike in Kill, the
        // death comes about through a damage command, which carries the id of the hero.
        boss.Get<StageUnitStatus>()!.SetHP(1);
        Command.send(boss, Command.Type.commandDoDamageEvent, new DamageCommand(CommandName.IdOf(hero), 99_999));
    }

    /// <summary>
    /// For a death that nobody caused: checkDie gets null as the killer.
    /// </summary>
    protected static void Kill(SceneObject unit) => Kill(unit, null);

    protected static void Kill(SceneObject unit, SceneObject? killer)
    {
        // Health must be at zero before checkDie runs, as no damage command lowers it here.
        unit.Get<StageUnitStatus>()!.SetHP(0);
        unit.Get<StageAnimationHandler>()!.checkDie(killer);
    }

    /// <summary>
    /// Returns the lower left and the upper right corner of a unit on the screen, with everything that it holds.
    /// </summary>
    protected static (Vector3 Low, Vector3 High) FindOnScreen(SceneObject unit)
    {
        var camera = BattleContext.Camera;
        var (low, high) = camera.MeasureSeen(unit.Get<Figure>()!);
        // Both corners are projected at the mean depth: with depths of 10 and 12, both use 11. At
        // their own depths, perspective would scale them differently.
        float depth = (low.Z + high.Z) / 2;
        return (Project(low), Project(high));

        Vector3 Project(Vector3 corner) => camera.getUICameraPos(camera.FromSeen(corner with { Z = depth }));
    }

    protected void AwaitWords(bool isWon = true)
    {
        // Stops at the first frame with the popup, or after 600 frames. The check below is needed
        // to tell these two ends apart.
        for (int i = 0; i < 600 && !Field.GetResultPopup(isWon)!.ActiveInScene; i++) Seconds(FrameTime);
        Assert.That(Field.GetResultPopup(isWon)!.ActiveInScene);
        Seconds(0.7f);
    }

    /// <summary>Whether a hero cheers, or waves to the player in between.</summary>
    protected static bool IsCheering(SceneObject hero) =>
        hero.Get<ClipPlayer>() is { } player && (player.IsPlaying("cheer") || player.IsPlaying("skill6"));

    /// <summary>
    /// Checks that neighbours hardly cover each other on the screen, with everything that they wear and hold.
    /// </summary>
    protected static void AssertApart(List<SceneObject> heroes)
    {
        const float Covered = 0.35f; // Largest covered share of the narrower one.
        var drawn = heroes.ConvertAll(static hero =>
        {
            // Both corners are moved to the depth of the hero, so that perspective doesn't distort
            // the width.
            var (low, high) = hero.Get<Figure>()!.MeasurePose();
            (low.Z, high.Z) = (hero.Transform.Position.Z, hero.Transform.Position.Z);
            // The sum of both edges is twice the middle, so sorting by it puts the heroes in order
            // from left to right.
            return (hero.Name, Left: BattleContext.Camera.getUICameraPos(low).X,
                Right: BattleContext.Camera.getUICameraPos(high).X);
        }).OrderBy(static one => one.Left + one.Right).ToList();
        // Compares each hero with the next one to the right. Edges of 100 to 200 and 180 to 300
        // overlap by 20; the narrower one is 100 wide, which gives 0.2 and passes. A gap gives a
        // negative share and passes too. With fewer than two heroes nothing is compared.
        foreach (var (left, right) in drawn.Zip(drawn.Skip(1)))
            Assert.That((left.Right - right.Left) / MathF.Min(left.Right - left.Left, right.Right - right.Left),
                Is.LessThan(Covered), $"{left.Name}, {right.Name}");
    }

    protected void AssertPicture(SceneObject boss, List<SceneObject> heroes)
    {
        // Largest Y that AssertInside accepts, in the units that getUICameraPos returns.
        const float Ribbon = 540;
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        Assert.That((boss.Get<Figure>()!.Enabled, high.Y > 0.2f), Is.EqualTo((true, true)), "it isn't folded up");
        var (lowest, highest) = FindOnScreen(boss);
        AssertInside(lowest, boss);
        AssertInside(highest, boss);
        foreach (var hero in heroes)
        {
            // For a hero only the position counts, while the boss must be inside with both
            // corners.
            AssertSeen(hero.Transform.Position, hero);
            // Compares places in the arena, not on the screen. If the boss reaches from X 10 to
            // 14, no hero may stand between 9.5 and 14.5.
            Assert.That(hero.Transform.Position.X, Is.Not.InRange(low.X - 0.5f, high.X + 0.5f), hero.Name);
        }

        void AssertSeen(Vector3 point, SceneObject who) =>
            AssertInside(BattleContext.Camera.getUICameraPos(point), who);

        void AssertInside(Vector3 place, SceneObject who)
        {
            Assert.That(place.X, Is.InRange(0, Ui.Size.X), who.Name);
            Assert.That(place.Y, Is.InRange(0, Ribbon), who.Name);
        }
    }
}
