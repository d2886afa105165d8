namespace Fablemarch.Game;

public sealed partial class ConquestGameManager
{
    /// <summary>A place on the map, as far as one has come there.</summary>
    public sealed class Stage
    {
        const int Whole = 100, Parts = 1 + SummonScript.PARTS_MAX;

        /// <summary>What a colossal has left, core and parts; empty as long as it is whole.</summary>
        int[] body = [];

        public int id { get; init; }

        /// <summary>Steps, or how much of its master is gone, in percent.</summary>
        public int progress { get; private set; }

        public SignalKind signal { get; set; }

        /// <summary>Which errand waits there, from 1.</summary>
        public int mission { get; init; }

        public int buff { get; init; }

        /// <summary>Who is famous there.</summary>
        public int named_id { get; init; }

        /// <summary>It is about one enemy, who keeps his wounds.</summary>
        public bool IsOneFoe => Kind is ConquestScript.StageKind.NAMED or ConquestScript.StageKind.BOSS or ConquestScript.StageKind.HIDDEN;

        /// <summary>How far it goes there.</summary>
        public int Steps => IsOneFoe ? Whole : Kind == ConquestScript.StageKind.CONTROL ? 10 : 5;

        /// <summary>What its master has left, in percent.</summary>
        public int Health => Whole - progress;

        public bool IsComplete => progress >= Steps;

        ConquestScript.StageKind Kind => ConquestScript.GET(id)?.stage_kind ?? ConquestScript.StageKind.None;

        /// <summary>How many it takes there.</summary>
        public int Wins => MarchClasses.WinsFor((int)Kind);

        public int NextFight => Math.Min(Wins, progress * Wins / Steps + 1);

        /// <summary>Victories open a road. A single master keeps his wounds, and is beaten once.</summary>
        /// <param name="left">Of him, and of a colossal's parts.</param>
        public void Fight(bool isWin, IReadOnlyList<(int Now, int Whole)> left)
        {
            if (isWin) progress = Math.Min(Steps, progress + Steps / Wins);
            else if (IsOneFoe && left is [var master, ..])
            {
                if (Kind == ConquestScript.StageKind.NAMED) body = [.. left.Select(one => one.Now)];
                int health = (int)Math.Ceiling((Kind == ConquestScript.StageKind.NAMED ? Whole : Health) * (double)master.Now / master.Whole);
                progress = Math.Max(progress, Whole - Math.Max(1, health));
            }
        }

        /// <summary>For whoever is cut off: how far its master is beaten, and what a colossal has left.</summary>
        public string Left => string.Join(',', body.Prepend(progress));

        /// <summary>As the server remembers it.</summary>
        /// <param name="left">See <see cref="Left"/>; empty as long as nobody has hurt anyone.</param>
        public void Restore(int wins, int[] left)
        {
            progress = Math.Max(progress, Math.Min(Steps, wins * Steps / Wins));
            if (IsOneFoe && !IsComplete && left is [var gone, .. var now]) (progress, body) = (gone, now);
        }

        /// <summary>Who is famous there, as strong as the class, with what he has left: core and parts.</summary>
        /// <param name="rank">The party's.</param>
        public Colossal Colossal(int rank)
        {
            int unitRank = ConquestScript.GET_RANK(id, rank);
            if (body.Length > 0) return new(named_id, rank + 1, [.. body, .. new int[Math.Max(0, Parts - body.Length)]]) { UnitRank = unitRank };
            var parts = SummonScript.GET(named_id)?.partsInfos.Where(part => part.partId > 0).Select(part => part.partId) ?? [];
            int[] health = [.. parts.Prepend(named_id).Select(unit => (int)StageUnitScript.GET(unit)!.GetSuperMonsterHPByRank(unitRank))];
            return new(named_id, rank + 1, [.. health, .. new int[Math.Max(0, Parts - health.Length)]]) { UnitRank = unitRank };
        }
    }
}
