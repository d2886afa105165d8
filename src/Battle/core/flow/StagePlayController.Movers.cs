/*
 * Walks the units to the next section. setMoveUnits refills moveHeros with a mover and a target
 * for each unit it sends, and playMoveDirection then turns and walks one such mover. arriveCount
 * rises when a walk begins and falls when it ends, and isFirstArrive is set by the first one to
 * end.
 */
namespace Fablemarch.Game;

public partial class StagePlayController
{
    /// <summary>In formation: each hero takes the place of his number in the next section, summons its middle.</summary>
    void setMoveUnits()
    {
        moveHeros.Clear();
        int place = 0;
        Battle.Units.GetMoveUnits(moveUnits);
        // The places are kept from section to section, so a second call for the same way would
        // send the heroes one section too far.
        for (int i = 0; i < heroVecs.Length; i++) heroVecs[i].X += waveLength;
        // Heroes beyond the length of heroVecs get no mover.
        foreach (var unit in moveUnits)
            if (!unit.Get<StageAIHandler>()!.isBlueSummon && place < heroVecs.Length) Send(unit, heroVecs[place++].X);
        if (linkunit != null)
        {
            var placement = Battle.Field.placementmanager;
            placement.linkVec += new Vector3(waveLength, 0, 0);
            Send(linkunit, placement.linkVec.X);
        }
        foreach (var unit in moveUnits)
            if (unit.Get<StageAIHandler>()!.isBlueSummon) Send(unit, GetWaveStartPosX() + waveLength * 1.5f);

        void Send(SceneObject unit, float x)
        {
            var mover = new SectionMoveHero();
            mover.SetData(unit, new(x, 0, unit.Transform.Position.Z));
            moveHeros.Add(mover);
        }
    }

    /// <summary>Turns, walks up to the line where the fight begins, and from there on by itself.</summary>
    IEnumerator<Wait> playMoveDirection(SectionMoveHero mover, float startLine)
    {
        arriveCount++;
        var place = mover.hero.Transform;
        var start = place.Position;
        float angle = place.Euler.Y;
        Walk();
        for (float t = 0; t < 1 && !mover.IsDie();)
        {
            yield return Wait.Frame;
            // The turn lasts 0.2 seconds, at 900 degrees a second for a rotate of 1.
            t += Clock.Delta * 5;
            angle += Clock.Delta * mover.rotate * 90 * 10;
            if (MathF.Abs(angle - 90) < 10) angle = 90;
            Walk();
            Face(angle);
        }

        // Share of the way per second: with speed 4 and 20 to go it is 0.2, so the whole way would
        // take 5 seconds.
        float rate = mover.speed / (mover.heroPos.X - start.X);
        for (float t = 0; t < 1 && !mover.IsDie() && place.Position.X < startLine;)
        {
            Face(90);
            Walk();
            t += Clock.Delta * rate;
            place.Position = Vector3.Lerp(start, mover.heroPos, MathF.Min(t, 1));
            yield return Wait.Frame;
        }

        isFirstArrive = true;
        // Reached after a death, too, so that a fallen unit doesn't keep the count up.
        arriveCount--;
        mover.isArriveBeforeStart = true;
        if (mover.hero != null) mover.aihandler.Start(mover.aihandler.DirectMoveBeforeAttack(mover.speed, mover.heroPos.X - startLine));

        void Walk()
        {
            if (!mover.IsDie()) mover.anihandler.playDoMove(mover.anihandler.getMovingSpeed(mover.speed));
        }

        void Face(float degrees)
        {
            if (!mover.IsDie()) place.Euler = new(0, degrees, 0);
        }
    }
}
