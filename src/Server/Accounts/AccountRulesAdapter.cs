/*
 * Answers the shared rules' questions about one account by joining the IDs and counts it stores
 * with the properties that the game content holds for those IDs. Nothing is cached, so a later
 * call sees changes made to the account in between.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>
/// Implements the interfaces by which the rules shared with the game read an account:
/// <c>lesson.Requirements.AreMet(context.RulesAdapter, context.RulesAdapter)</c>
/// </summary>
sealed class AccountRulesAdapter(Account account, GameContent content) : IPlayerInventory, IPlayerRecords
{
    public int Gold => account.Gold;
    public int Chip => account.Chip;
    public int BallSuper => account.BallSuper;
    public int Exp => account.Exp;

    public RecordInfo Records => account.Records;
    public SchoolInfo School => account.School;

    public bool HasHero(int id) => account.Heroes.Exists(hero => hero.id == id);

    public bool HasHeroForSkin(int skin) => HasHero(content.Skins[skin].Hero);

    /// <summary>
    /// A stage without an entry in the account counts as not cleared, and its content is then not
    /// looked up.
    /// </summary>
    public bool HasCleared(int stage) =>
        account.Stages.Find(one => one.id == stage) is { } progress
        && content.Stages[stage].IsCleared(progress.stage_now);

    /// <summary>
    /// Levels start at 1: level 2 reads s_f[1]. Stages whose list is too short don't count.
    /// </summary>
    public bool HasClearedChallenge(int level) =>
        account.Stages.Count(stage => stage.s_f.ElementAtOrDefault(level - 1) == 1) >= IPlayerInventory.StagesForLevel;

    public int CountMod(int id) => account.Mods.GetValueOrDefault(id);

    public int CountItem(int id) => account.Items.GetValueOrDefault(id);

    public int CountSpray(int id) => account.Sprays.GetValueOrDefault(id);

    /// <summary>
    /// Counts different IDs, not copies: five of one mod add 1.
    /// </summary>
    public int GetModRankCount(int rank) => account.Mods.Keys.Count(id => content.ModRanks[id] == rank);

    public int GetSprayRankCount(int rank) => account.Sprays.Keys.Count(id => content.SprayRanks[id] == rank);

    public int GetSkinRankCount(int rank) => account.Skins.Count(id => content.Skins[id].Rank == rank);

    public int GetItemRankGradeCount(int rank, int grade)
    {
        // Grade matters only from Legendary upwards, where 0 accepts all grades.
        bool isAnyGrade = rank < Legendary || grade == 0;
        return account.Items.Keys.Select(id => content.Items[id])
            .Count(item => item.Rank == rank && (isAnyGrade || item.Grade == grade));
    }

    /// <summary>
    /// Also true if no lesson has this sort.
    /// </summary>
    public bool IsAllClickSchoolSortClear(int sort) =>
        content.ClickSchool.Where(lesson => lesson.Value.Sort == sort)
            .All(lesson => account.ClickSchool.Contains(lesson.Key));
}
