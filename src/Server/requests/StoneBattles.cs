/*
 * Runs duels against stored lineups. TombstoneUserList keeps the chosen day, grade and level in
 * account.Stones, and Shown rebuilds the list from them, so TombstoneStart accepts only an
 * opponent from that list. TombstoneEnd judges the log, pays the winner and draws a bookmark.
 * Bookmarks from Legendary up go into the lamp of their rank with a time at which they are read,
 * and the others are given at once. TombstoneDetoxMod empties a lamp for a price in chips.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Battles against old lineups of others, at the Quiet Stones. Whoever wins gets a bookmark, and the better ones have to be read first.</summary>
[Answers("Game")]
static class StoneBattles
{
    /// <summary>There is writing under the writing of some.</summary>
    const double Annotated = 0.1;

    public static object TombstoneUserList(Call call)
    {
        int grade = call.Int("stageLevel"), level = call.Int("level");
        if (grade is < 0 or >= QuietStones.Grades || level is < 0 or >= QuietStones.Levels) throw new Refusal(ErrorCode.Unclear);
        if (Bond.RateOf(call.Account.Exp) < Bond.ForStones) throw new Refusal(ErrorCode.Locked);
        Battles.Leave(call);
        // Only the choice is kept, not the list. The day is part of it, so a list asked for
        // shortly before midnight is still rebuilt under its own day when the battle starts after
        // midnight.
        call.Account.Stones = new(DateOnly.FromDateTime(call.Now), grade, level);
        return new { list = Shown(call) };
    }

    public static object TombstoneStart(Call call)
    {
        var (account, tombstone, wish) = (call.Account, call.Account.Tombstone, call.Parameters<Wish>());
        // Without an earlier TombstoneUserList the list is empty and march stays null. The && in
        // the next line then stops before Stones! is read, and the request ends in NobodyFound.
        var march = Array.Find(Shown(call), one => one.nickname == wish.target_nickname);
        bool isShown = march != null && (wish.stageLevel, wish.level, wish.stageId) == (account.Stones!.Grade, account.Stones.Level, march.stage_id);
        // The lineup sent by the game only has to agree with the stored one, and a missing lineup
        // counts as an empty one. The battle itself is begun with march.hero_info, not with what
        // was sent.
        if (!isShown || BattleLog.TeamOf(wish.line_up_info ?? []) != BattleLog.TeamOf(march!.hero_info)) throw new Refusal(ErrorCode.NobodyFound);
        // Grade 0 is open to whoever may see the stones. A higher grade asks for tales told again,
        // with the grade itself as the measure.
        if (wish.stageLevel > 0 && !call.Facts.HasToldAgain(wish.stageLevel)) throw new Refusal(ErrorCode.Locked);
        if (tombstone.DailyTombstone >= Tries.Most(account.Records, tombstone.DailyTombstonePlayCharge)) throw new Refusal(ErrorCode.TooFast);
        // The price is reckoned from the tries made so far, so it must be paid before the count
        // goes up. With TombstoneTry at 3, this battle is priced for 3 and leaves 4 behind.
        account.PayBattle(BattlePrices.Tombstone(tombstone.TombstoneTry, 1, Companies.Effects(call).PriceOf(MarchKind.Stones)), call.Now);
        tombstone.TombstoneTry++;
        var battle = Battles.Begin(call, OpenBattle.Kind.Tombstone, LineupKind.World, wish.stageLevel, wish.level, march.nickname, march.hero_info);
        return call.WithTotals(new { seed = battle.Seed, user_banner = Banners.Of(call, account),
            enemy_banner = Banners.Of(call, call.Find(march.nickname)!) });
    }

    public static object TombstoneEnd(Call call) => Battles.End(call, OpenBattle.Kind.Tombstone, (battle, log) =>
    {
        var (account, pay, isWon) = (call.Account, call.World.Economy.tombstone, Battles.IsDuelWon(log));
        Battles.Tell(call, Fought.Of(battle, log, isWon));
        // After a lost battle, default makes all three rewards 0, so the sums below leave the
        // account as it was and the answer still has its fields.
        var (r_gold, r_chip, r_ball) = isWon ? (pay.gold, pay.chip, Companies.Effects(call).Yarn(MarchKind.Stones, pay.balls)) : default;
        (account.Gold, account.Chip, account.Ball) = (account.Gold + r_gold, account.Chip + r_chip, account.Ball + r_ball);

        // A found of 0 means no bookmark. ModRanks is read only for a real id, because its indexer
        // throws on an unknown key.
        int found = isWon ? FindOn(call, battle, log) : 0, rank = found > 0 ? call.World.ModRanks[found] : 0;
        var (r_mod_id, detox_mod_id, detox_mod_time) = (found, 0, 0L);
        if (rank >= Rarity.Legendary)
        {
            var lamps = new Lamps(account.Tombstone);
            // The lamp must be read before it is overwritten below. If it holds 7 and 9 is found,
            // 9 goes into the lamp and the player receives 7 or its annotated form. If the lamp
            // was empty, r_mod_id becomes 0 and nothing is given yet.
            r_mod_id = lamps[rank].Mod is > 0 and var older ? Read(call, older) : 0; // It makes room, and counts as read.
            (detox_mod_id, detox_mod_time) = lamps[rank] = (found, new DateTimeOffset(call.Now).ToUnixTimeSeconds() + Reading.Time(rank));
        }
        return new
        {
            r_gold, r_chip, r_ball, r_mod_id, mod_message = r_mod_id > 0 && call.Give("mod", r_mod_id, new(Origin.Place.Tombstone)),
            detox_mod_id, detox_mod_time, d_t_p = account.Tombstone.DailyTombstone,
        };
    });

    public static object TombstoneDetoxMod(Call call)
    {
        var (lamps, rank) = (new Lamps(call.Account.Tombstone), call.Int("rank"));
        if (rank is not (Rarity.Legendary or Rarity.Super) || lamps[rank].Mod == 0) throw new Refusal(ErrorCode.Missing);
        // Ready and now are both Unix seconds, so the difference is the reading time that is left,
        // and it turns negative once that has passed. With Ready at 1000, Price gets 100 at second
        // 900 and -100 at second 1100.
        int u_chip = Reading.Price(rank, (int)(lamps[rank].Ready - new DateTimeOffset(call.Now).ToUnixTimeSeconds()));
        call.Account.Pay(chip: u_chip);
        int r_mod_id = Read(call, lamps[rank].Mod);
        // A Mod of 0 marks an empty lamp. The check above refuses it, so the same bookmark cannot
        // be fetched twice. Read has to come before this, as it needs the id.
        lamps[rank] = (0, 0);
        return call.WithTotals(new { u_chip, r_mod_id, mod_message = call.Give("mod", r_mod_id, new(Origin.Place.TombstoneDecryption)) });
    }

    static TombstoneUser[] Shown(Call call) => call.Account.Stones is { } shown ? QuietStones.Of(call, shown.Day, shown.Grade, shown.Level) : [];

    /// <summary>One of the bookmarks that the old march carried, by the odds that the game shows.</summary>
    static int FindOn(Call call, OpenBattle battle, BattleLog log)
    {
        // Ids that the world has no rank for are left out first, since looking them up would
        // throw.
        var ranks = call.World.ModRanks;
        (int, int)[] worn = [.. log.FoesMods.Where(ranks.ContainsKey).Select(id => (id, ranks[id]))];
        return FindOdds.Pick(FindOdds.Tombstone(worn, battle.Place, battle.Step, call.Account.Tombstone.TombstoneSuperUP), call.Dice.NextDouble()).Id;
    }

    /// <summary>
    /// The dice are thrown only for a bookmark that has an annotated form. A throw below 0.1, one
    /// in ten, gives that form, and otherwise the bookmark stays what it was.
    /// </summary>
    static int Read(Call call, int mod) => call.World.Annotated.TryGetValue(mod, out int better) && call.Dice.NextDouble() < Annotated ? better : mod;

    sealed record Wish(string target_nickname, int stageLevel, int stageId, int level, HeroInfo[]? line_up_info);
}
