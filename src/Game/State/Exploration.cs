namespace Fablemarch.Game;

/// <summary>Slots for explorations, in which heroes are away for some hours to find rewards.</summary>
sealed class Exploration
{
    readonly Place[] places = new Place[HeroData.EXPLORATION_MAX];

    public Exploration() { }

    public Exploration(HeroWorkInfo info)
    {
        for (int i = 0; i < places.Length; i++)
            this[i] = new(info.exploration_hero.ElementAtOrDefault(i),
                ServerNumbers.Seconds(info.exploration_time.ElementAtOrDefault(i)),
                info.exploration_hour.ElementAtOrDefault(i));
    }

    /// <summary>Slots that contain a hero, in their order.</summary>
    public IEnumerable<Place> Taken => places.Where(place => place.Hero > 0);

    public Place this[int index] { get => places[index]; set => places[index] = value; }

    /// <summary>A hero who is on an exploration.</summary>
    /// <param name="Hero">Id of the hero; 0 for none.</param>
    /// <param name="End">End of the exploration, in Unix seconds.</param>
    public readonly record struct Place(int Hero, long End, int Hours)
    {
        /// <summary>
        /// Seconds until the hero comes back. The result never exceeds the total duration, even if the player's clock
        /// is slow.
        /// </summary>
        public double Remaining(double now) => Math.Min(End - now, Hours * 3600.0);
    }
}
