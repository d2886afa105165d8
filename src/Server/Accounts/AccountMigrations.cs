using System.Globalization;
using System.Security.Cryptography;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Upgrades the accounts file to the current version. Add a step when a stored member of <see cref="Account"/> is
/// renamed or changes its form. A new member with a default value needs none.
/// </summary>
static class AccountMigrations
{
    /// <summary>
    /// Each step upgrades the file by one version. Never change or remove a step, because older files still need it.
    /// </summary>
    static readonly Action<SqliteConnection>[] steps =
    [
        CreateAccountTable, MoveItemsOutOfLetters, AddPlaceToBattles, CreateChatTable, ResetSummonFormations,
        CreateClanTable, CreateReviewTables, CreatePartyTable, AddLineupReviews, AddChecksums, ConvertHeroLevels,
        CreateLineupTable, CreateSessionTable, CreateReplyTable, MarkOwnLineups, CreateIdentityTable, CreateEntryTables,
        IndexSessions, IndexVotes, IndexChat,
    ];

    public static void Upgrade(SqliteConnection file)
    {
        long version = (long)file.Ask("PRAGMA user_version")!;
        if (version > steps.Length)
            throw new InvalidDataException(
                "A newer Fablemarch has kept these accounts: this one would lose some of it.");
        if (version == steps.Length) return;
        using var all = file.BeginTransaction();
        foreach (var step in steps.AsSpan((int)version)) step(file);
        // The version is written twice, so that <see cref="BackedUpDatabaseFile"/> notices when a failing disk has
        // changed one of them.
        file.Run(
            string.Create(CultureInfo.InvariantCulture,
                $"PRAGMA user_version = {steps.Length}; PRAGMA application_id = {steps.Length}"));
        all.Commit();
    }

    /// <summary>Names of all columns in the file, as "table.column".</summary>
    public static HashSet<string> Columns(SqliteConnection file)
    {
        using var command = file.Command(
            "SELECT part.name || '.' || column.name FROM sqlite_master AS part, pragma_table_info(part.name) AS column");
        using var rows = command.ExecuteReader();
        var all = new HashSet<string>();
        while (rows.Read()) all.Add(rows.GetString(0));
        return all;
    }

    /// <summary>
    /// Creates the first tables. They may already exist, because the first versions of the game didn't count versions.
    /// </summary>
    static void CreateAccountTable(SqliteConnection file) => file.Run("""
        CREATE TABLE IF NOT EXISTS account (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            nickname TEXT NOT NULL UNIQUE COLLATE NOCASE,
            guest TEXT NOT NULL UNIQUE,
            machine TEXT NOT NULL,
            state TEXT NOT NULL);
        CREATE INDEX IF NOT EXISTS account_machine ON account (machine);
        """);

    /// <summary>
    /// Moves items from letters that had no sender into the player's inventory, even beyond its limit. Earlier versions
    /// used such letters for items without room.
    /// </summary>
    static void MoveItemsOutOfLetters(SqliteConnection file) => ChangeAccounts(file, account =>
    {
        foreach (var parcel in account["Mail"]!.AsArray())
        {
            var counts = account[(string)parcel!["Kind"]! switch { "mod" => "Mods", "item" => "Items", _ => "Sprays" }]!;
            string id = parcel["Value"]!.ToString();
            counts[id] = 1 + ((int?)counts[id] ?? 0);
        }
        account["Mail"] = new JsonArray();
    });

    /// <summary>Adds place and step to stored battles. Older versions had only battles in stages.</summary>
    static void AddPlaceToBattles(SqliteConnection file) => ChangeAccounts(file, account =>
    {
        if (account["Battle"] is JsonObject battle)
            (battle["Place"], battle["Step"]) = ((int)battle["Stage"]!, (int)battle["Page"]!);
    });

    static void CreateChatTable(SqliteConnection file) =>
        file.Run(
            "CREATE TABLE IF NOT EXISTS saying (time INTEGER NOT NULL, company INTEGER NOT NULL, nickname TEXT NOT NULL, kind INTEGER NOT NULL, body TEXT NOT NULL)");

    /// <summary>
    /// Resets formations for battles against SuperMonsters if a hero stands on the SuperMonster's cell.
    /// </summary>
    static void ResetSummonFormations(SqliteConnection file) => ChangeAccounts(file, account =>
    {
        var formations = account["Lineups"]!.AsArray().ElementAtOrDefault(4)?["formation"]!.AsArray();
        for (int i = 0; i < formations?.Count; i++) formations[i] = "8,13,18,23,28";
    });

    static void CreateClanTable(SqliteConnection file) =>
        file.Run("CREATE TABLE IF NOT EXISTS company (id INTEGER PRIMARY KEY AUTOINCREMENT, state TEXT NOT NULL)");

    /// <summary>
    /// Creates the tables for hero reviews and votes. Numbers up to <see cref="ReviewStore.LastBotReview"/> are
    /// reserved for the bots' reviews.
    /// </summary>
    static void CreateReviewTables(SqliteConnection file) => file.Run("""
        CREATE TABLE IF NOT EXISTS note (seq INTEGER PRIMARY KEY AUTOINCREMENT, account INTEGER NOT NULL,
            about TEXT NOT NULL, time INTEGER NOT NULL, text TEXT NOT NULL, heroes TEXT NOT NULL);
        CREATE INDEX IF NOT EXISTS note_about ON note (about);
        CREATE INDEX IF NOT EXISTS note_account ON note (account);
        CREATE TABLE IF NOT EXISTS vote (seq INTEGER NOT NULL, account INTEGER NOT NULL, time INTEGER NOT NULL,
            vote INTEGER NOT NULL, PRIMARY KEY (seq, account));
        INSERT INTO sqlite_sequence (name, seq) SELECT 'note', 10000
            WHERE NOT EXISTS (SELECT * FROM sqlite_sequence WHERE name = 'note');
        """);

    static void CreatePartyTable(SqliteConnection file) =>
        file.Run("CREATE TABLE IF NOT EXISTS party (id INTEGER PRIMARY KEY AUTOINCREMENT, state TEXT NOT NULL)");

    /// <summary>
    /// Adds columns for formation and chain attack to the reviews, so that they can be about lineups, too.
    /// </summary>
    static void AddLineupReviews(SqliteConnection file)
    {
        if (Columns(file).Contains("note.formation")) return;
        file.Run(
            "ALTER TABLE note ADD COLUMN formation INTEGER NOT NULL DEFAULT 0; ALTER TABLE note ADD COLUMN chain TEXT NOT NULL DEFAULT ''");
    }

    /// <summary>Adds a column for checksums. <see cref="RowChecksums.Set"/> fills it when the file is opened.</summary>
    static void AddChecksums(SqliteConnection file)
    {
        foreach (string table in (string[])["account", "company", "party"])
            if (!Columns(file).Contains($"{table}.mark"))
                file.Run($"ALTER TABLE {table} ADD COLUMN mark TEXT NOT NULL DEFAULT ''");
    }

    /// <summary>
    /// Raises each hero to the level that the gold and chips spent on the hero would buy at today's lower prices.
    /// </summary>
    static void ConvertHeroLevels(SqliteConnection file)
    {
        ResetChecksums(file);
        ChangeAccounts(file, account =>
        {
            foreach (var hero in account["Heroes"] as JsonArray ?? [])
            {
                ConvertLevel(hero, "r",
                    [(1, 1), (6, 12), (9, 20), (14, 31), (17, 39), (20, 44), (22, 46), (27, 50), (32, 57), (41, 64),
                        (50, 69), (60, 74), (99, 99)]);
                ConvertLevel(hero, "t",
                    [(1, 1), (5, 7), (8, 14), (13, 26), (15, 31), (18, 38), (20, 42), (24, 50), (30, 57), (38, 64),
                        (50, 69), (60, 74), (99, 99)]);
            }
        });
    }

    /// <summary>Converts a level to the new scale.</summary>
    static void ConvertLevel(JsonNode? hero, string what, (int Old, int New)[] marks)
    {
        if ((int?)hero?[what] is not { } level || level is < 1 or > UpgradeCosts.HighestLevel) return;
        int next = Math.Max(1, Array.FindIndex(marks, mark => mark.Old >= level));
        var (from, to) = (marks[next - 1], marks[next]);
        hero![what] = from.New
            + (int)Math.Round((double)(level - from.Old) * (to.New - from.New) / (to.Old - from.Old));
    }

    /// <summary>Creates the table with statistics of used lineups.</summary>
    static void CreateLineupTable(SqliteConnection file) => file.Run("""
        CREATE TABLE IF NOT EXISTS march (
            day INTEGER NOT NULL, mode INTEGER NOT NULL, place INTEGER NOT NULL, step INTEGER NOT NULL,
            heroes TEXT NOT NULL,
            chain TEXT NOT NULL, battles INTEGER NOT NULL, wins INTEGER NOT NULL,
            PRIMARY KEY (day, mode, place, step, heroes));
        """);

    static void CreateSessionTable(SqliteConnection file) => file.Run("""
        CREATE TABLE IF NOT EXISTS session (
            account INTEGER PRIMARY KEY, mark TEXT NOT NULL, sealed TEXT NOT NULL, asked TEXT NOT NULL DEFAULT '',
            reply TEXT NOT NULL DEFAULT '')
        """);

    /// <summary>
    /// Creates a table for the last replies of each session. Older versions stored only one, in the session's own row.
    /// </summary>
    static void CreateReplyTable(SqliteConnection file) => file.Run("""
        CREATE TABLE IF NOT EXISTS answer (id INTEGER PRIMARY KEY AUTOINCREMENT, session TEXT NOT NULL,
            asked TEXT NOT NULL, reply TEXT NOT NULL);
        CREATE INDEX IF NOT EXISTS answer_session ON answer (session);
        """);

    /// <summary>
    /// Fills <see cref="Account.OwnLineups"/>: a player has changed the lineups that differ from those of
    /// <see cref="LineupKind.Plug"/>, which no screen can change.
    /// </summary>
    static void MarkOwnLineups(SqliteConnection file)
    {
        ResetChecksums(file);
        ChangeAccounts(file, account =>
        {
            if (account["Lineups"] is not JsonArray { Count: > LineupKind.Plug } lineups) return;
            var own = new JsonArray();
            for (int kind = 0; kind < LineupKind.Plug; kind++)
                for (int slot = 0; slot < ((lineups[kind]?["line_up"] as JsonArray)?.Count ?? 0); slot++)
                    if (!IsUntouched(lineups, kind, slot)) own.Add(JsonValue.Create(Account.LineupNumber(kind, slot)));
            account["OwnLineups"] = own;
        });

        static bool IsUntouched(JsonArray lineups, int kind, int slot)
        {
            // The formation for SuperMonsters always differs.
            string[] parts = kind == LineupKind.Summon ? ["line_up"] : ["line_up", "formation"];
            return Array.TrueForAll(parts, part => Text(kind, part) == Text(LineupKind.Plug, part));

            string? Text(int of, string part) => (string?)(lineups[of]?[part] as JsonArray)?.ElementAtOrDefault(slot);
        }
    }

    /// <summary>
    /// Creates the table with <see cref="AccountStore.Id"/>. It contains the ID three times, so that a failing disk
    /// can't change it: players would not find their accounts any more.
    /// </summary>
    static void CreateIdentityTable(SqliteConnection file) => file.Run("""
        CREATE TABLE IF NOT EXISTS identity (id TEXT NOT NULL);
        INSERT INTO identity SELECT value FROM json_each(json_array($id, $id, $id))
            WHERE NOT EXISTS (SELECT * FROM identity);
        """, ("id", RandomNumberGenerator.GetHexString(32, lowercase: true)));

    /// <summary>
    /// Creates the tables for letters and questions, and moves those of the accounts there. Older versions stored them
    /// with everything else, so that each request of a player read and wrote all of them.
    /// </summary>
    static void CreateEntryTables(SqliteConnection file)
    {
        ResetChecksums(file);
        foreach (var (table, member) in new[] { ("letter", "Mail"), ("question", "Questions") })
            file.Run($"""
                CREATE TABLE IF NOT EXISTS {table} (
                    id INTEGER PRIMARY KEY AUTOINCREMENT,
                    account INTEGER NOT NULL,
                    seq INTEGER NOT NULL,
                    state TEXT NOT NULL,
                    mark TEXT NOT NULL DEFAULT '');
                CREATE INDEX IF NOT EXISTS {table}_account ON {table} (account, seq);
                -- Damaged entries are left out. The backup contains them.
                INSERT OR IGNORE INTO {table} (account, seq, state)
                    SELECT account.id, json_extract(entry.value, '$.seq'), entry.value
                        FROM account, json_each(account.state, '$.{member}') AS entry WHERE json_valid(account.state);
                UPDATE account SET state = json_remove(state, '$.{member}') WHERE json_valid(state);
                """);
    }

    /// <summary>
    /// Lets the server find sessions and old replies without reading all of them, and deletes the replies of deleted
    /// accounts. Replies that exist already count as new, because games may still repeat their requests.
    /// </summary>
    static void IndexSessions(SqliteConnection file)
    {
        if (!Columns(file).Contains("answer.time"))
            file.Run("ALTER TABLE answer ADD COLUMN time INTEGER NOT NULL DEFAULT 0");
        file.Run("""
            CREATE INDEX IF NOT EXISTS session_mark ON session (mark);
            DELETE FROM answer WHERE session NOT IN (SELECT mark FROM session WHERE account > 0);
            UPDATE answer SET time = strftime('%s', 'now');
            CREATE INDEX IF NOT EXISTS answer_time ON answer (time);
            """);
    }

    /// <summary>
    /// Lets the server count the votes on a review, and find those of a deleted account, without reading the votes
    /// themselves.
    /// </summary>
    static void IndexVotes(SqliteConnection file) => file.Run("""
        CREATE INDEX IF NOT EXISTS vote_count ON vote (seq, vote, time);
        CREATE INDEX IF NOT EXISTS vote_account ON vote (account);
        """);

    /// <summary>Lets the server find old chat entries, and those of one chat, without reading all.</summary>
    static void IndexChat(SqliteConnection file) => file.Run("""
        CREATE INDEX IF NOT EXISTS saying_time ON saying (time);
        CREATE INDEX IF NOT EXISTS saying_company ON saying (company, time, nickname, kind);
        """);

    /// <summary>
    /// Removes the checksums of all accounts before they are changed. Damaged rows keep their wrong one, so that they
    /// are still found.
    /// </summary>
    static void ResetChecksums(SqliteConnection file) =>
        file.Run("UPDATE account SET mark = '' WHERE mark = mark(id, nickname, guest, machine, state)");

    static void ChangeAccounts(SqliteConnection file, Action<JsonObject> change)
    {
        var all = new Dictionary<long, JsonObject>();
        using (var command = file.Command("SELECT id, state FROM account WHERE json_valid(state)"))
        using (var rows = command.ExecuteReader())
            while (rows.Read()) all.Add(rows.GetInt64(0), JsonNode.Parse(rows.GetString(1))!.AsObject());
        foreach (var (id, account) in all)
        {
            change(account);
            file.Run("UPDATE account SET state = $state WHERE id = $id", ("id", id), ("state", account.ToJsonString()));
        }
    }
}
