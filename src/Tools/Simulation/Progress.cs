namespace Fablemarch.Tools;

/// <summary>
/// Levels of rank, tech and equipment that a simulated player's heroes have when he reaches a stage for the first time.
/// </summary>
/// <param name="Gear">Level of their equipment from 0 to 6, see <see cref="Of"/>. With 4.4, the first two of five
/// heroes have level 5, the others 4.</param>
/// <param name="Raised">Number of heroes, from the first of the lineup on, that have one more rank.</param>
public readonly record struct Progress(int Rank, int Tech, float Gear = 0, int Raised = 0)
{
    static readonly IReadOnlyList<int> GearOfLevels = [3, 4, 4, 4, 5, 5, 6, 6, 6];

    static readonly IReadOnlyList<int> GearOfClasses = [3, 3, 4, 4, 5, 6];

    static readonly IReadOnlyList<int> GearOfStages = [0, 1, 1, 2, 2, 2, 3, 3, 3, 4];

    /// <summary>
    /// Equipment by the rank of the heroes. Between two entries they get the better one evenly. Up to rank 40 the
    /// entries are the middle ranks of the stages with this equipment. Later a player finds a super weapon in every
    /// twentieth super ball, so that all five have one after about two months.
    /// </summary>
    static readonly IReadOnlyList<(int Rank, int Gear)> GearOfRanks = [(1, 0), (9, 1), (20, 2), (31, 3), (40, 4),
        (60, 5), (84, 6)];

    static readonly IReadOnlyList<(UIDefine.RANK Rank, int Grade, int[] Mods)> Gears =
    [
        (UIDefine.RANK.RARE, 0, [1, 11]),
        (UIDefine.RANK.RARE, 0, [2, 12, 31]),
        (UIDefine.RANK.LEGENDARY, 3, [2, 12, 32, 41]),
        (UIDefine.RANK.LEGENDARY, 6, [3, 13, 32, 43, 22]),
        (UIDefine.RANK.SUPER, 4, [101, 3, 13, 33, 43]),
        (UIDefine.RANK.SUPER, 9, [101, 102, 203, 213, 243]),
    ];

    /// <summary>
    /// Progress of a player who just meets the requirements of a conquest with this rank of difficulty.
    /// </summary>
    /// <param name="rank">Rank of the conquest, from 0 for E.</param>
    public static Progress ForConquest(int rank) =>
        new(ConquestRanks.RequiredLevels[rank], ConquestRanks.RequiredLevels[rank], GearOfClasses[rank]);

    /// <summary>Returns what a player usually has when he reaches a stage.</summary>
    /// <param name="name">A stage such as "3-2", or "3-c1" for a challenge.</param>
    public static Progress At(string name)
    {
        var (stage, step, isChallenge) = OfflinePlayer.Find(name);
        var (rank, tech) = stage.AdvisedFor(isChallenge ? 1 : step, isChallenge ? step : 0);
        if (isChallenge) return new(rank, tech, GearOfLevels[step - 1]);
        // The first sub-stage pays for one upgrade of one hero.
        if (stage.ID == 1) return new(1, 1, Raised: Math.Min(1, step - 1));
        return new(rank, tech, GearOfStages[Math.Min(stage.ID, GearOfStages.Count) - 1]);
    }

    /// <summary>
    /// Returns what a player has who plays a challenge with heroes of a certain rank: the share of the advised tech
    /// that belongs to it, and the equipment of players with this rank, whatever the level of the challenge is.
    /// </summary>
    /// <param name="name">A challenge such as "3-c1".</param>
    public static Progress ForChallenge(string name, int rank)
    {
        var advised = At(name);
        int next = Math.Clamp(GearOfRanks.Count(entry => entry.Rank <= rank), 1, GearOfRanks.Count - 1);
        var (from, to) = (GearOfRanks[next - 1], GearOfRanks[next]);
        float share = Math.Min(1, (float)(rank - from.Rank) / (to.Rank - from.Rank));
        return new(rank, Math.Max(1, advised.Tech * rank / advised.Rank), float.Lerp(from.Gear, to.Gear, share));
    }

    /// <summary>
    /// A hero with this progress. Without gear he has the weapon he came with. Each level gives a better weapon and
    /// more mods.
    /// </summary>
    /// <param name="place">Position of the hero in the lineup, from 0.</param>
    public HeroData Of(int id, int place)
    {
        var hero = new HeroData(id, Rank, Tech);
        int gear = (int)(Gear + (LineupManager.MEMBEM_MAX - 0.5f - place) / LineupManager.MEMBEM_MAX);
        if (gear <= 0) return hero;
        var (rank, grade, mods) = Gears[Math.Min(gear, Gears.Count) - 1];
        hero.Item = ItemScript.GET_LIST().FirstOrDefault(IsRight) ?? hero.Item;
        mods.CopyTo(hero.ModID, 0);
        return hero;

        bool IsRight(ItemScript item)
        {
            if (item.Rank != rank || item.Grade != grade) return false;
            return item.KindID <= ItemKindScript.PUBLIC_ITEM_KIND_ID_MAX && item.Suits(id);
        }
    }
}
