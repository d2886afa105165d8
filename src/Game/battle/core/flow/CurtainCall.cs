/*
 * Stages the heroes after a battle in coroutines that share one cast and do their work only while
 * somebody steps them. Gather and Bow serve those who have won: they run into a row and cheer.
 * SitUp and GetUp serve the beaten, who are put in place without a run and later fade back to
 * idle. All but GetUp need a PlayController.
 */
namespace Fablemarch.Game;

/// <summary>The survivors run together, cheer each in his way, and stay for as long as the ribbon hangs.</summary>
sealed class CurtainCall(FactoryManager battle, List<SceneObject> cast)
{
    const float Apart = 2.1f, Speed = 7, LongestRun = 1.1f, Behind = 0.9f, Front = 6.5f;

    /// <summary>Where nobody stands before them, and how long nothing else happens.</summary>
    const float FrontOfAll = 2.6f, Breath = 1.2f, Rising = 0.35f;

    /// <summary>So far from the edges of the section nobody stands.</summary>
    const float Edge = 5;

    /// <summary>They do not all begin in the same breath.</summary>
    const float Later = 0.13f;

    public IEnumerator<Wait> Gather()
    {
        // A single hero stays where he is. An empty cast must end here, too, as Average and Max
        // throw on an empty list.
        if (cast.Count < 2) yield break;
        // Sorted by X, so that the heroes keep their order from left to right and needn't change
        // sides.
        var row = cast.OrderBy(hero => hero.Transform.Position.X).ToList();
        // Range for the middle of the row that keeps its outer heroes 5 from the edges. Five
        // heroes reach 4.2 to each side, so the section must be at least 18.4 long; Math.Clamp
        // throws if start is beyond end.
        float start = battle.PlayController!.GetWaveStartPosX() + Edge + Apart * (row.Count - 1) / 2, end = start + battle.PlayController.waveLength - 2 * Edge - Apart * (row.Count - 1);
        float middle = Math.Clamp(row.Average(hero => hero.Transform.Position.X), start, end);
        var ways = row.Select((hero, i) => (Hero: hero, From: hero.Transform.Position, To: new Vector3(middle + Apart * (i - (row.Count - 1) / 2f), 0, Front + i % 2 * Behind))).ToList();
        // The longest way sets the time, up to 1.1 seconds. Whoever has more than 7.7 to go runs
        // faster than Speed to arrive in time.
        float longest = MathF.Min(LongestRun, ways.Max(way => Vector3.Distance(way.From, way.To)) / Speed);
        for (float t = 0; t < longest;)
        {
            t += battle.PlayController.Clock.Delta;
            foreach (var (hero, from, to) in ways)
            {
                if (hero == null) continue;
                var (place, actor) = (hero.Transform, hero.Get<StageAnimationHandler>()!);
                // Each hero has his own duration: a way of 3.5 takes half a second, then he idles
                // while others still run. The lower bound avoids dividing by zero for one who
                // already stands in his place.
                float share = MathF.Min(1, t / MathF.Max(0.01f, MathF.Min(longest, Vector3.Distance(from, to) / Speed)));
                if (share < 1)
                {
                    place.Rotation = Angles.Yaw(MathF.Atan2(to.X - from.X, to.Z - from.Z) * 180 / MathF.PI);
                    actor.playDoMove(actor.getMovingSpeed(Speed));
                }
                else actor.playIdle();
                place.Position = Vector3.Lerp(from, to, share);
                hero.Get<Agent>()?.Warp(place.Position);
            }
            yield return Wait.Frame;
        }
    }

    /// <summary>Back on their knees, in front of those who have beaten them.</summary>
    public IEnumerator<Wait> SitUp()
    {
        var controller = battle.PlayController!;
        float middle = controller.GetWaveStartPosX() + controller.waveLength / 2, wide = Apart * 0.8f;
        for (int i = 0; i < cast.Count; i++)
        {
            var hero = cast[i];
            hero.Transform.Position = new(middle + wide * (i - (cast.Count - 1) / 2f), 0, i % 2 * Behind + FrontOfAll);
            hero.Transform.Rotation = Angles.Yaw(180);
            battle.HeroManager.PlayHeroAppear(hero);
            hero.Get<Agent>()?.Warp(hero.Transform.Position);
            if (hero.Get<StageAnimationHandler>() is not { aniFail: { } fail } actor) continue;
            fail.Wrap = Wrap.Hold;
            actor.PlayAnew(fail, 1);
            // Each starts 0.26 seconds further into the clip than the one before, so they don't
            // move in step.
            fail.Time = i * Later * 2;
        }
        battle.CameraManager.ShowWinners(cast);
        yield return Wait.Seconds(Breath);
    }

    /// <summary>One after the other: that was not the end.</summary>
    public IEnumerator<Wait> GetUp()
    {
        yield return Wait.Seconds(Breath / 3);
        foreach (var hero in cast)
        {
            if (hero != null && hero.Get<ClipPlayer>() is { } clips) clips.CrossFade("idle", Rising, GiveWay.All);
            yield return Wait.Seconds(Later);
        }
    }

    /// <summary>Whoever has seen enough taps.</summary>
    public IEnumerator<Wait> Bow(float seconds)
    {
        var (clock, pointer) = (battle.PlayController!.Clock, Interface.Of(battle.PlayController.Loop).Pointer);
        int cheering = 0;
        for (float t = 0; t < seconds && !pointer.Pressed; t += clock.Delta)
        {
            // Starts everyone whose turn has come, several at once after a long frame: at 0.3
            // seconds the first three are cheering.
            for (; cheering < cast.Count && t >= cheering * Later; cheering++)
                if (cast[cheering] != null && cast[cheering].Get<StageAnimationHandler>() is { aniCheer: { } cheer } actor)
                {
                    cheer.Wrap = Wrap.Loop;
                    actor.PlayAnew(cheer, 1);
                }
            yield return Wait.Frame;
        }
    }
}
