using System.Globalization;

namespace Fablemarch.Battle;

public sealed partial class ConquestGameManager
{
    /// <summary>State of one place (battle location) on the conquest map.</summary>
    public sealed class Stage
    {
        const int FullHealth = 100; // Percent.
        // Number of health values of a super monster: one for its core, and one for each part.
        const int HealthValues = 1 + SummonScript.PARTS_MAX;

        /// <summary>Health of the super monster's core and parts. Empty while the monster is undamaged.</summary>
        int[] body = [];

        public int id { get; init; }

        /// <summary>
        /// Progress towards the completion of the place. For a single enemy, the health it has lost, in percent.
        /// </summary>
        public int progress { get; private set; }

        public SignalKind signal { get; set; }

        /// <summary>Coroutine that ends <see cref="signal"/>.</summary>
        public Coroutine Fading { get; set; }

        /// <summary>Number of the mission, the party's task at this place, from 1.</summary>
        public int mission { get; init; }

        public int buff { get; init; }

        /// <summary>Unit ID of the super monster at this place.</summary>
        public int named_id { get; init; }

        /// <summary>Whether the place has a single boss, whose damage remains after a battle.</summary>
        public bool IsOneFoe =>
            Kind is ConquestScript.StageKind.NAMED or ConquestScript.StageKind.BOSS or ConquestScript.StageKind.HIDDEN;

        /// <summary>Value of <see cref="progress"/> at which the place is complete.</summary>
        public int Steps
        {
            get
            {
                if (IsOneFoe) return FullHealth;
                return Kind == ConquestScript.StageKind.CONTROL ? 10 : 5;
            }
        }

        /// <summary>Remaining health of the place's boss, in percent.</summary>
        public int Health => FullHealth - progress;

        public bool IsComplete => progress >= Steps;

        ConquestScript.StageKind Kind => ConquestScript.GET(id)?.stage_kind ?? ConquestScript.StageKind.None;

        /// <summary>Number of victories needed to complete the place.</summary>
        public int Wins => ConquestRanks.WinsFor((int)Kind);

        /// <summary>Number of victories so far.</summary>
        public int Won => progress * Wins / Steps;

        public int NextFight => Math.Min(Wins, Won + 1);

        /// <summary>
        /// Adds the result of a battle to the progress. A defeat counts only if the place has a single boss: by the
        /// health that the boss has lost.
        /// </summary>
        /// <param name="left">Health of the enemy, then of a super monster's parts.</param>
        public void Fight(bool isWin, IReadOnlyList<(int Now, int Whole)> left)
        {
            if (isWin) progress = Math.Min(Steps, progress + Steps / Wins);
            else if (IsOneFoe && left is [var master, ..])
            {
                if (Kind == ConquestScript.StageKind.NAMED) body = [.. left.Select(one => one.Now)];
                int before = Kind == ConquestScript.StageKind.NAMED ? FullHealth : Health;
                int health = (int)Math.Ceiling(before * (double)master.Now / master.Whole);
                progress = Math.Max(progress, FullHealth - Math.Max(1, health));
            }
        }

        /// <summary>
        /// State of the place as stored by the server: progress, then the health of a super monster's core and parts.
        /// </summary>
        public string Left => string.Join(',', body.Prepend(progress));

        /// <summary>Restores the state of the place from the server's data.</summary>
        /// <param name="left">See <see cref="Left"/>. Empty if nothing was reported.</param>
        public void Restore(int wins, int[] left)
        {
            (progress, body) = (Math.Min(Steps, wins * Steps / Wins), []);
            if (IsOneFoe && !IsComplete && left is [var gone, .. var now]) (progress, body) = (gone, now);
        }

        /// <summary>Restores the state of the place after a fight that the server doesn't know yet.</summary>
        /// <param name="left">See <see cref="Left"/>.</param>
        public void Restore(string left)
        {
            int[] numbers = [.. left.Split(',').Select(static one => int.Parse(one, CultureInfo.InvariantCulture))];
            (progress, body) = (numbers[0], numbers[1..]);
        }

        /// <summary>
        /// Returns the weather of the place, and the number by which it multiplies an ability of the heroes.
        /// </summary>
        /// <param name="rank">Rank of the party.</param>
        public (StageDataScript.ENV Kind, float Value) GetWeather(int rank)
        {
            var place = ConquestScript.GET(id)!;
            // A super monster brings its own kind of weather.
            bool isOwn = Kind == ConquestScript.StageKind.NAMED;
            return (isOwn ? SummonScript.GET(named_id)!.envKind : place.env_kind, place.env_value[rank]);
        }

        /// <summary>
        /// Returns the data of the place's super monster. It contains the remaining health if the monster is damaged.
        /// </summary>
        /// <param name="rank">Rank of the party.</param>
        public SummonTarget GetSummonTarget(int rank) =>
            new(named_id, rank + 1,
                body.Length > 0 ? [.. body, .. new int[Math.Max(0, HealthValues - body.Length)]] : [])
            {
                UnitRank = ConquestScript.GET_RANK(id, rank),
            };
    }
}
