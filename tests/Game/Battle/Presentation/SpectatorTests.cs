/*
 * Plays battles frame by frame and checks what is in the picture. The first test counts faults
 * over a whole battle and compares their shares with small limits, since single frames may be
 * wrong. The others check the last speaker, the health bar of the boss and the room for a long
 * name. Their loops end at a result, a state that they wait for or a time limit, so a battle that
 * hangs can't block them.
 */
using System.Globalization;

namespace Fablemarch.Game.Tests;

/// <summary>Checks every frame of whole battles as the player sees them.</summary>
public sealed class SpectatorTests : GameBed
{
    /// <summary>
    /// Margins in units of the interface, whose Y grows upwards: Row is kept free below the feet,
    /// Title above the heads and Edge at both sides.
    /// </summary>
    const float Row = 136, Title = 80, Edge = 30;

    [TestCase("1-3", 12)]
    [TestCase("6-1", 40)]
    [TestCase("2-c1", 30)]
    public void Fighters_and_texts_are_visible_during_a_battle(string stage, int rank)
    {
        Loop.View.HasWindow = true;
        var battle = WorldBattleTests.Open(Loop, stage, "1", $"rank={rank}");
        // The number of units seen, stood, is the base for cut, outside and backs; calls is the
        // base for piled and onFaces.
        int stood = 0, cut = 0, outside = 0, backs = 0, calls = 0, piled = 0, onFaces = 0;
        double backAt = 0;
        // The header has no step, because the body advances the loop first. The continue
        // statements can't stall it.
        for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null && Loop.Clock.Now < end;)
        {
            Loop.Advance(FrameTime);
            if (BattleContext.Controller is not { isStart: true, isOver: false }) continue;
            // Moves the moment on in each frame of a close-up, so that checks resume one second
            // after its last frame.
            if (BattleContext.Camera.cameraNotUpdate || BattleContext.Field.chainAttackManager.isPlayingChainAttack)
                backAt = Loop.Clock.Now + 1; // The camera returns from a close-up.
            if (Loop.Clock.Now < backAt) continue;
            var heads = new List<Vector2>();
            foreach (var unit in BattleContext.Units.getAll(isIncludeSummon: false, []))
            {
                var (mind, status) = (unit.Get<StageAIHandler>()!, unit.Get<StageUnitStatus>()!);
                // Leaves out units that have ended, objects, and enemies that are paused or
                // haven't started to act. Heroes are counted even when they pause.
                if (status.isEnd() || Unit.isObject(status.getUnit().kind)
                    || !mind.IsBlueTeam() && (mind.isPause || !mind.isAIStart))
                {
                    continue;
                }
                Vector2 feet = BattleContext.Camera.getUICameraPos(unit.Transform.Position).AsVector2(),
                    top = BattleContext.Camera.OverHead(unit);
                // A point at 70 percent of the way from feet to top stands for the face: with feet
                // at 200 and top at 300 it is at 270.
                heads.Add(Vector2.Lerp(feet, top, 0.7f));
                stood++;
                // Applies to both teams, while outside counts only heroes whose feet have left the
                // picture. A hero at X = 20 is cut, one at -5 is both.
                if (feet.X < Edge || feet.X > Ui.Size.X - Edge || feet.Y < Row || top.Y > Ui.Size.Y - Title) cut++;
                if (TurnsHisBack(unit.Get<Figure>()!)) backs++;
                if (mind.IsBlueTeam() && (feet.X < 0 || feet.X > Ui.Size.X)) outside++;
            }
            var signs = BattleContext.Field.Object.Get<BattleLabelLayout>()!.Shown.Where(sign => sign.IsRead).ToList();
            foreach (var call in signs.Where(sign => sign.Kind == Sign.Kinds.Call))
            {
                calls++;
                // The other label is made smaller by 5 at its edges first, so labels that barely
                // touch don't count as overlapping.
                var under = signs.Where(other => other != call && !other.Covers.Inset(5).Cut(call.Covers).Empty)
                    .ToList();
                Assert.That(under.Select(sign => sign.Kind), Has.None.EqualTo(Sign.Kinds.Speech),
                    "a speech bubble under a label");
                if (under.Exists(other => other.Kind == Sign.Kinds.Call)) piled++;
                if (heads.Exists(call.Covers.Contains)) onFaces++;
            }
        }

        // Small tolerances, because camera and labels follow the units with a delay.
        Assert.That((float)cut / stood, Is.LessThan(0.015f), "share of units cut by an edge");
        // The cast comes before the division, which would otherwise be one of integers and give 0
        // for any share below one.
        Assert.That((float)outside / stood, Is.LessThan(0.002f), "share of heroes outside the picture");
        Assert.That((float)backs / stood, Is.LessThan(0.02f), "share of units seen from behind");
        Assert.That((float)piled / calls, Is.LessThan(0.06f), "share of labels above each other");
        Assert.That((float)onFaces / calls, Is.LessThan(0.06f), "share of labels above a face");

        // Z points away from the camera. The hips count as turned away if they point within about
        // 34 degrees of straight into the picture: (1, 0, 2) does, (1, 0, 1) doesn't.
        static bool TurnsHisBack(Figure figure)
        {
            var ahead = figure.At("hips", Vector3.UnitZ) - figure.At("hips");
            return ahead.Z > 1.5f * MathF.Abs(ahead.X);
        }
    }

    [Test]
    public void Last_speaker_of_a_battle_is_completely_visible()
    {
        Loop.View.HasWindow = true;
        var battle = WorldBattleTests.Open(Loop, "3-3", "1", "rank=40");
        var speaking = new List<SceneObject>();
        // Seconds in which somebody spoke after the fight. It grows only in frames that pass the
        // conditions before it, and positions are checked once it has reached 1.
        float spoken = 0;
        for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null
            && Loop.Clock.Now < end; Loop.Advance(FrameTime))
        {
            if (!BattleContext.IsOver || BattleContext.Field.stageEvent is not { } tale) continue;
            speaking.Clear();
            tale.AddActors(speaking);
            // The camera is still moving.
            if (speaking.Count == 0 || !tale.SpeaksDuringFight || (spoken += FrameTime) < 1) continue;
            Vector2 feet = BattleContext.Camera.getUICameraPos(speaking[0].Transform.Position).AsVector2(),
                top = BattleContext.Camera.OverHead(speaking[0]);
            // A pattern takes only constants, hence 1280 instead of the width of the interface.
            // The message gives both points, as the tuple only tells which condition failed.
            Assert.That((feet.X is > Edge and < 1280 - Edge, feet.Y > Row, top.Y < Ui.Size.Y - Edge),
                Is.EqualTo((true, true, true)), $"{feet}, {top}");
        }
        // Without this the test would pass if nobody spoke and no position was ever checked.
        Assert.That(spoken, Is.GreaterThan(2));
    }

    [Test]
    public void Title_shows_the_challenge_and_the_health_of_the_boss_until_its_death()
    {
        var battle = WorldBattleTests.Open(Loop, "2-c1", "1", "rank=40");
        BattleTitle? title = null;
        var shares = new List<int>();
        for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null
            && Loop.Clock.Now < end; Loop.Advance(FrameTime))
        {
            // The title is missing until the battle's scene is there, so it is looked up in each
            // frame until it is found.
            if (title == null) title = Loop.Scenes.Get<BattleTitle>();
            else if (title.bossBar.Object.Active)
                shares.Add(int.Parse(title.bossBar.Share.Text.TrimEnd('%'), CultureInfo.InvariantCulture));
        }
        Assert.That((title!.pageText.Text, title.bossMark.Object.Active),
            Is.EqualTo((Lang.Format("NIGHT_NUMBER", 1), true)));
        // The bar starts full, was last seen below 30 percent, and is hidden at the end.
        Assert.That((shares[0], shares[^1] < 30, title.bossBar.Object.Active), Is.EqualTo((100, true, false)));
    }

    [Test]
    public void Title_has_room_for_the_longest_name_even_if_a_story_hides_it_at_first()
    {
        const float Margin = 28, Clock = 170;
        InterfaceLanguage.Get(Loop).SetLanguage("es");
        WorldBattleTests.Open(Loop, "13-2", "1", "rank=20");
        for (double end = Loop.Clock.Now + 30; (!BattleContext.IsOpen || !BattleContext.Field.BattleUICanvas.Enabled)
            && Loop.Clock.Now < end;) Loop.Advance(FrameTime);
        Seconds(0.5f);
        var title = Loop.Scenes.Get<BattleTitle>()!;
        // With 28 for the margin and 170 for the clock, the name must get at least 443, and the
        // three together must not be wider than the title.
        Assert.That(Margin + title.FlexibleTitleRect.Size.X + Clock,
            Is.InRange(641, title.PVETitle.Get<Rect>()!.Size.X));
    }
}
