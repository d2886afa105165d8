/*
 * Runs duels against listed bots, from the choice of opponents to the mod won. TombstoneUserList
 * stores day, grade and level, from which GetShownOpponents builds the list again. TombstoneStart
 * accepts only a rival from that list, takes the price and begins the battle; TombstoneEnd reads
 * the result from the log and pays. A mod of Legendary rank or above then waits in the slot of its
 * rank in account.Tombstone until TombstoneDetoxMod releases it or another find of that rank
 * pushes it out.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests of Tombstone battles against bots' lineups. A victory may bring one of their mods; legendary and super mods
/// must be decrypted first.
/// </summary>
static class TombstoneRequests
{
    /// <summary>Chance that decrypting reveals a better mod, see <see cref="GameContent.BetterMods"/>.</summary>
    const double BetterModChance = 0.1;

    public static object TombstoneUserList(RequestContext context)
    {
        int grade = context.Int("stageLevel"), level = context.Int("level");
        // All checks come before the first change, so a refused request neither gives up a running
        // duel nor replaces the stored choice.
        if (grade is < 0 or >= TombstoneOpponents.Grades || level is < 0 or >= TombstoneOpponents.Levels)
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (SyncLevels.RateOf(context.Account.Exp) < SyncLevels.TombstonePercent)
            throw new RequestRefusedException(ErrorCode.Locked);
        BattleLifecycle.GiveUpDuel(context);
        // Only the key of the list is kept, not the opponents. TombstoneStart compares its request
        // with this grade and level.
        context.Account.TombstoneOpponents = new(DateOnly.FromDateTime(context.Now), grade, level);
        return new { list = GetShownOpponents(context) };
    }

    public static object TombstoneStart(RequestContext context)
    {
        var account = context.Account;
        var tombstone = context.Account.Tombstone;
        BattleLifecycle.Leave(context); // The abandoned battle may have used the last try of the day.
        var parameters = context.Parameters<StartParameters>();
        var opponent = Array.Find(GetShownOpponents(context), one => one.nickname == parameters.target_nickname);
        // GetShownOpponents returns an empty array when no choice is stored, so finding an
        // opponent proves that account.TombstoneOpponents isn't null.
        bool isShown = opponent != null
            && (parameters.stageLevel, parameters.level, parameters.stageId) == (account.TombstoneOpponents!.Grade,
                account.TombstoneOpponents.Level, opponent.stage_id);
        // A missing lineup counts as empty, and null entries are dropped before the teams are
        // compared.
        var heroes = parameters.line_up_info?.OfType<HeroInfo>() ?? [];
        if (!isShown || BattleLog.TeamOf(heroes) != BattleLog.TeamOf(opponent!.hero_info))
            throw new RequestRefusedException(ErrorCode.NobodyFound);
        if (parameters.stageLevel > 0 && !context.RulesAdapter.HasClearedChallenge(parameters.stageLevel))
            throw new RequestRefusedException(ErrorCode.Locked);
        // Tries bought through ContentPlayCharge enter the limit. Reaching it is enough for a
        // refusal: with a limit of 5, a count of 5 is refused.
        if (tombstone.DailyTombstone >= DailyTryLimits.Most(account.Records, tombstone.DailyTombstonePlayCharge))
            throw new RequestRefusedException(ErrorCode.NoTriesLeft);
        // Noted before the payment so that Stake holds the gold really taken: 500 before and 440
        // after give 60.
        int goldBefore = account.Gold;
        account.PayBattle(
            BattlePrices.Tombstone(tombstone.TombstoneTry, 1,
                Clans.Effects(context).PriceOf(ClanBuffModes.Tombstone)), context.Now);
        // Raised only after the payment, because the price depends on it. The next start is priced
        // with the higher number.
        tombstone.TombstoneTry++;
        var battle = BattleLifecycle.Begin(context, LineupKind.World, new()
        {
            Mode = CurrentBattle.Kind.Tombstone,
            Rival = opponent.nickname,
            Grade = parameters.stageLevel,
            Level = parameters.level,
            Stake = goldBefore - account.Gold,
        }, opponent.hero_info);
        return context.WithTotals(new { seed = battle.Seed, user_banner = BannerRequests.TextOf(context, account),
            enemy_banner = BannerRequests.TextOf(context, context.Find(opponent.nickname)!) });
    }

    /// <summary>
    /// BattleLifecycle.End gets the settlement as a callback. After a defeat, the default tuple
    /// makes gold, chips and balls 0, and no mod is drawn.
    /// </summary>
    public static object TombstoneEnd(RequestContext context) =>
        BattleLifecycle.End(context, CurrentBattle.Kind.Tombstone, (battle, log) =>
        {
            var account = context.Account;
            var pay = context.Content.Economy.tombstone;
            var isWon = BattleLifecycle.IsDuelWon(log);
            BattleLifecycle.Publish(context,
                FinishedBattle.Of(battle, log, isWon) with { EnemyHealth = context.Content.HealthOf(battle.Foes) });
            var (r_gold, r_chip, r_ball) = isWon
                ? (pay.gold, pay.chip, Clans.Effects(context).Balls(ClanBuffModes.Tombstone, pay.balls))
                : default;
            account.Earn(r_gold, r_chip, r_ball);

            // Rank 0 stands for no mod and keeps the decryption branch below closed. DrawMod
            // offers only ids that ModRanks contains, so the lookup succeeds.
            int found = isWon ? DrawMod(context, battle, log) : 0,
                rank = found > 0 ? context.Content.ModRanks[found] : 0;
            var r_mod_id = found;
            var detox_mod_id = 0;
            var detox_mod_time = 0L;
            if (rank >= Rarity.Legendary)
            {
                // The slot must be read before it is overwritten. If it holds mod 12 and mod 30 is
                // found, r_mod_id becomes 12 or its better version, and detox_mod_id becomes 30.
                // If it is empty, r_mod_id is 0 and the player gets no mod yet.
                var slots = new ModDecryptionSlots(account.Tombstone);
                // The mod that was being decrypted makes room for the new one and is given to the player at once.
                r_mod_id = slots[rank].Mod is > 0 and var older ? Decrypt(context, older) : 0;
                detox_mod_id = found;
                // Unix time in seconds at which the decryption ends; TombstoneDetoxMod derives the
                // remaining time from it.
                detox_mod_time = new DateTimeOffset(context.Now).ToUnixTimeSeconds() + ModDecryption.Time(rank);
                slots[rank] = (detox_mod_id, detox_mod_time);
            }
            // Give runs only for a positive id, so a mod that has just entered a slot isn't handed
            // over here.
            return new
            {
                r_gold, r_chip, r_ball, r_mod_id,
                mod_message = r_mod_id > 0 && context.Give("mod", r_mod_id, new(RewardPlace.Tombstone)),
                detox_mod_id, detox_mod_time, d_t_p = account.Tombstone.DailyTombstone,
            };
        });

    public static object TombstoneDetoxMod(RequestContext context)
    {
        var (slots, rank) = (new ModDecryptionSlots(context.Account.Tombstone), context.Int("rank"));
        // The rank is tested first because it selects the slot. A Mod of 0 marks an empty slot.
        if (rank is not (Rarity.Legendary or Rarity.Super) || slots[rank].Mod == 0)
            throw new RequestRefusedException(ErrorCode.Missing);
        // The price follows from the rank and the seconds left: Ready at 1000 and a current time
        // of 400 give 600. Once Ready has passed, the difference is negative.
        int u_chip =
            ModDecryption.Price(rank, (int)(slots[rank].Ready - new DateTimeOffset(context.Now).ToUnixTimeSeconds()));
        context.Account.Pay(chip: u_chip);
        int r_mod_id = Decrypt(context, slots[rank].Mod);
        // Cleared only after the mod was read. A repeated request then finds Mod 0 and is refused.
        slots[rank] = (0, 0);
        return context.WithTotals(
            new { u_chip, r_mod_id,
                mod_message = context.Give("mod", r_mod_id, new(RewardPlace.TombstoneDecryption)) });
    }

    /// <summary>
    /// Returns the opponents that the player has seen. Those of the day before still count, because the page may have
    /// been open at midnight.
    /// </summary>
    static TombstoneUser[] GetShownOpponents(RequestContext context) =>
        context.Account.TombstoneOpponents is { } shown && shown.Day >= DateOnly.FromDateTime(context.Now).AddDays(-1)
            ? TombstoneOpponents.Of(context, shown.Day, shown.Grade, shown.Level)
            : [];

    /// <summary>
    /// Draws one of the mods that the opponents carry, with the chances that the game shows. Returns 0 for none.
    /// </summary>
    static int DrawMod(RequestContext context, CurrentBattle battle, BattleLog log)
    {
        // Ids without a rank are filtered out first, because the indexer would throw for them.
        var ranks = context.Content.ModRanks;
        (int, int)[] worn = [.. log.FoesMods.Where(ranks.ContainsKey).Select(id => (id, ranks[id]))];
        // Grade and level come from the battle itself, and ContentSuperDiceUp sets the flag
        // TombstoneSuperUP.
        return DropRates.Pick(
            DropRates.Tombstone(worn, battle.Grade, battle.Level, context.Account.Tombstone.TombstoneSuperUP),
            context.Dice.NextDouble()).Id;
    }

    /// <summary>
    /// Yields the better mod if one is listed and the draw is below the chance: 0.07 does, 0.1
    /// doesn't. Nothing is stored here, so the caller must give the returned mod to the player.
    /// </summary>
    static int Decrypt(RequestContext context, int mod) =>
        context.Content.BetterMods.TryGetValue(mod, out int better) && context.Dice.NextDouble() < BetterModChance
            ? better
            : mod;

    sealed record StartParameters(string target_nickname, int stageLevel, int stageId, int level,
        HeroInfo?[]? line_up_info);
}
