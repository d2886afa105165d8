/*
 * Plays lost battles to their end and examines the last picture and the way to it. The tests place
 * heroes and enemies, let one frame pass and kill the heroes; the ending then gathers the figures
 * and finally shows the result popup. What counts is where figures are drawn, which can differ
 * from their transforms, so places come from DrawnAt, MeasurePose or LastBlow.FindDrawnPlace.
 * Loops that wait for the ending stop after 600 frames at the latest.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The picture of a lost battle: an enemy cheers beside the defeated heroes.</summary>
public sealed class DefeatPictureTests : LastPictureBed
{
    [Test]
    public void Boss_that_has_won_stands_whole_in_the_picture()
    {
        var heroes = Gather();
        var boss = Place(8004, isBlue: false, 20, 12);
        Seconds(FrameTime);
        heroes.ForEach(Kill);
        AwaitWords(isWon: false);
        AssertPicture(boss, []);
        // The picture has to last: the same check is repeated after four seconds, in which the
        // boss goes on moving.
        Seconds(4);
        AssertPicture(boss, []);
    }

    [Test]
    public void Weapons_of_heroes_who_return_for_the_picture_have_no_flames()
    {
        var heroes = Gather();
        Place(8004, isBlue: false, 20, 12);
        var glow = new SceneObject("Glow", heroes[0]).Add<GlowEffect>();
        var quads = new Quads();
        Seconds(6);
        glow.Draw(quads);
        // Proves that the glow draws something while its hero lives. Otherwise the zero at the end
        // would mean nothing.
        Assert.That(quads.Count, Is.GreaterThan(0));
        heroes.ForEach(Kill);
        AwaitWords(isWon: false);
        // A fresh collection, because the old one still holds the flames drawn before the defeat.
        quads = new();
        glow.Draw(quads);
        Assert.That((glow.Running, quads.Count), Is.EqualTo((true, 0)));
    }

    [Test]
    public void Winner_of_a_lost_battle_stands_beside_the_only_hero()
    {
        SceneObject hero = Place(2, isBlue: true, 3, 4), boss = Place(8004, isBlue: false, 20, 9);
        Seconds(FrameTime);
        Kill(hero);
        // Waits until the figures have gathered. The boss begins about 17 units from the hero, so
        // the distance of 1 to 6 shows that they were brought together.
        for (int i = 0; i < 600 && !Controller.Ending.HaveGathered; i++) Seconds(FrameTime);
        Assert.That(Vector3.Distance(boss.Transform.Position, hero.Transform.Position), Is.InRange(1, 6));
    }

    [TestCase(1001, TestName = "Defeat by small monsters")]
    [TestCase(3004, TestName = "Defeat by a boss")]
    public void After_a_defeat_one_winner_stands_clear_of_the_heroes_and_nobody_runs_past_it(int winner)
    {
        var heroes = Gather();
        bool isBoss = winner == 3004;
        var victor = Place(winner, isBlue: false, 12, 7);
        // Three more small monsters at (6, 0), (9, 3) and (10, 6), so that they start on the left
        // of the winner at different depths.
        SceneObject[] others = [.. new[] { 6f, 9, 10 }.Select((x, i) => Place(1001, isBlue: false, x, i * 3))];
        var box = Place(301, isBlue: false, 10, 4);
        Seconds(FrameTime);
        heroes.ForEach(Kill);
        // Remembers for each visible enemy whether it was first seen on the left of the winner.
        Dictionary<SceneObject, bool> sides = [];
        for (int i = 0; i < 600 && !Field.GetResultPopup(false)!.ActiveInScene; i++, Seconds(FrameTime))
            foreach (var other in others)
            {
                // An enemy that is hidden or outside the picture is forgotten, so it may reappear
                // on the other side. One seen at 300 with the winner at 500 is noted as left; if
                // it is then seen at 600 without having vanished, the test fails.
                if (!other.Get<Figure>()!.Enabled || DrawnAt(other) is not (> 0 and var x) || x > Ui.Size.X)
                    sides.Remove(other);
                else
                    Assert.That(sides.TryAdd(other, x < DrawnAt(victor)) || sides[other] == x < DrawnAt(victor),
                        "nobody runs past the winner");
            }
        Seconds(1.8f);
        // The box belongs to the losing heroes' opponents as well, but it can't cheer and has to
        // be gone from the picture.
        Assert.That(box.Get<Figure>()!.Enabled, Is.False);
        var row = heroes.Append(victor).OrderBy(DrawnAt).ToList();
        // Index 2 in the row sorted from left to right means that exactly two heroes are drawn on
        // the left of the winner.
        Assert.That(row.IndexOf(victor), Is.EqualTo(2));
        var friends = others.Where(other => other.Get<Figure>()!.Enabled).ToList();
        Assert.That(friends, Has.Count.GreaterThan(1));
        Assert.That(friends.TrueForAll(friend => IsCheering(friend)
            && friend.Transform.Position.Z > heroes.Max(hero => hero.Transform.Position.Z)), "they cheer behind the row");
        // A small winner stands nearer to the viewer than each hero, as it would be hard to see
        // among them; a boss doesn't.
        Assert.That(victor.Transform.Position.Z < heroes.Min(hero => hero.Transform.Position.Z), Is.EqualTo(!isBoss));
        Assert.That(row.Zip(row.Skip(1), (left, right) => right.Transform.Position.X - left.Transform.Position.X),
            Is.All.InRange(0.9f, 4)); // The widest gap is that of a cheering enemy.
        // -1 would be straight towards the viewer, so -0.8 allows a turn of about 37 degrees to
        // either side.
        Assert.That(row.Select(unit => unit.Transform.Forward.Z), Is.All.LessThan(-0.8f), "they look at the player");

        // Adds the sideways offset of the pose, since the figure is drawn beside its transform by
        // that much.
        static float DrawnAt(SceneObject unit) =>
            BattleContext.Camera.getUICameraPos(
                unit.Transform.Position + new Vector3(unit.Get<ReactionPose>()!.SideOffset, 0, 0)).X;
    }

    /// <summary>
    /// The foe starts 10 or 17 units from the last hero, yet the blow has to look like a touch. The
    /// close-up therefore has to draw both side by side, and the ending mustn't move them apart
    /// again.
    /// </summary>
    [TestCase(1001, 12f, TestName = "Last hero is struck from the side")]
    [TestCase(1001, 19f, TestName = "Last hero is shot from afar")]
    [TestCase(3004, 19f, TestName = "Last hero falls far from a boss")]
    public void Last_hero_falls_beside_the_winner_and_both_stay_there_for_the_picture_of_the_defeat(int enemy, float x)
    {
        SceneObject first = Place(3, isBlue: true, 11, 7), last = Place(5, isBlue: true, 2, 7),
            foe = Place(enemy, isBlue: false, x, 7),
            other = Place(1002, isBlue: false, 10, 8); // Taller and nearer.
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Kill(first);
        Seconds(0.2f);
        Assert.That(other.Get<Figure>()!.Enabled);
        // The reaction to the decisive hit comes before the death, and Kill names the foe as well,
        // so that the close-up knows who struck.
        ReactionPose.ReactToHit(foe, last, HitStrength.Decisive);
        Kill(last, foe);
        Seconds(0.1f);
        Assert.That((BattleContext.IsOver, BattleContext.Camera.CloseUps.HasCast, other.Get<Figure>()!.Enabled),
            Is.EqualTo((false, true, false)));
        var hero = LastBlow.FindDrawnPlace(last);
        var (low, high) = foe.Get<Figure>()!.MeasurePose();
        float girth = VisualSize.Of(last).Girth;
        // Tests whether two ranges of X overlap. For a hero at 2 with a girth of 0.5, the foe's
        // figure has to begin left of 2.5 and end right of 1.5.
        Assert.That((low.X < hero.X + girth, high.X > hero.X - girth), Is.EqualTo((true, true)),
            "the blow touches the hero");
        while (BattleContext.Clock.isDeath) Seconds(FrameTime);
        // Measured when the clock has just left the death scene. A hop at the change to normal
        // time would lift the highest point of the figure above this value.
        float top = Top();
        for (int i = 0; i < 18; i++, Seconds(FrameTime)) // Meanwhile the winner steps back.
            Assert.That(Top(), Is.LessThan(top + 0.15f), "the hero falls without a hop");
        var winner = LastBlow.FindDrawnPlace(foe);
        Assert.That(MathF.Abs(winner.X - hero.X), Is.InRange(1, 4));
        for (int i = 0; i < 600 && !Field.GetResultPopup(false)!.ActiveInScene; i++, Seconds(FrameTime))
        {
            // From here to the popup the hero has to stay in the scene at the place where he fell,
            // as vanishing and reappearing for the picture would be seen.
            Assert.That(last.ActiveInScene);
            Assert.That(Vector3.Distance(LastBlow.FindDrawnPlace(last), hero), Is.LessThan(0.1f));
            // A small winner steps in front of the heroes.
            if (Controller.Ending.HaveGathered && enemy != 3004) continue;
            // Reached in each frame for a boss, but for a small winner only until the figures have
            // gathered.
            Assert.That(Vector3.Distance(LastBlow.FindDrawnPlace(foe), winner), Is.LessThan(0.1f));
        }
        // The hero who fell earlier has to be back in the scene when the popup appears.
        Assert.That(first.ActiveInScene, "the others appear beside them");

        float Top() => last.Get<Figure>()!.MeasurePose().High.Y;
    }
}
