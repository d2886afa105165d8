using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// The account of a player for whom each battle, box and draw brings the average. Its amounts are therefore fractions.
/// Mods, items and sprays aren't counted: every research finds as many as it needs.
/// </summary>
sealed class AverageAccount : IPlayerInventory, IPlayerRecords
{
    public const int StageCount = 15, PagesOfStage = 3, Pages = PagesOfStage * StageCount;

    /// <summary>Challenges up to level 3, which are as many battles as the story has.</summary>
    public const int Challenges = Pages;

    readonly HashSet<int> lessons = [];

    public double Gold { get; set; }

    public double Chip { get; set; }

    public double Ball { get; set; }

    public double BallSuper { get; set; }

    public double Exp { get; set; }

    public int HeroCount { get; set; } = LineupManager.MEMBEM_MAX;

    /// <summary>Rank of each hero in the lineup.</summary>
    public int[] Ranks { get; } = [1, 1, 1, 1, 1];

    public int[] Techs { get; } = new int[LineupManager.MEMBEM_MAX];

    /// <summary>Number of sub-stages that the player has won.</summary>
    public int ClearedPages { get; set; }

    public int ClearedChallenges { get; set; }

    /// <summary>Challenge level at which the player plays, from 0.</summary>
    public int ChallengeLevel => ClearedChallenges / StageCount;

    /// <summary>Stage that the player plays, from 0.</summary>
    public int Stage => Math.Min(ClearedPages / PagesOfStage, StageCount - 1);

    public RecordInfo Records { get; } = new();

    public SchoolInfo School { get; } = new();

    int IPlayerInventory.Gold => (int)Gold;

    int IPlayerInventory.Chip => (int)Chip;

    int IPlayerInventory.BallSuper => (int)BallSuper;

    int IPlayerInventory.Exp => (int)Exp;

    /// <summary>Gives the reward of a lesson of the Lantern School, once.</summary>
    public void Finish(int lesson, GameContent content)
    {
        if (!content.ClickSchool.TryGetValue(lesson, out var row) || !lessons.Add(lesson)) return;
        Gold += row.Gold;
        Chip += row.Chip;
        Ball += row.Ball;
        BallSuper += row.BallSuper;
    }

    public bool HasHero(int id) => true;

    public bool HasHeroForSkin(int skin) => true;

    public bool HasCleared(int stage) => ClearedPages >= stage * PagesOfStage;

    public bool HasClearedChallenge(int level) => ChallengeLevel >= level;

    public int CountMod(int id) => int.MaxValue;

    public int CountItem(int id) => int.MaxValue;

    public int CountSpray(int id) => int.MaxValue;

    public int GetModRankCount(int rank) => int.MaxValue;

    public int GetSprayRankCount(int rank) => int.MaxValue;

    public int GetSkinRankCount(int rank) => int.MaxValue;

    public int GetItemRankGradeCount(int rank, int grade) => int.MaxValue;

    public bool IsAllClickSchoolSortClear(int sort) => true;
}
