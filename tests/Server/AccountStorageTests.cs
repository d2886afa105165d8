/*
 * Checks how the account database is opened, changed, backed up, repaired and migrated. Tests
 * reach the file at Path through the server of ServerBed, their own AccountStore or plain SQL.
 * Many take the same steps: the clock moves on ten seconds, so that the copy beside the database
 * is written, the server is disposed to release the file, files are damaged or changed, and the
 * database is opened again. Aladdin starts with 3000 gold. Where a test then sets 1, the amount
 * tells whether the backup or the later database was read.
 */
using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server.Tests;

/// <summary>Stored accounts survive full disks, damaged files and updates.</summary>
public sealed class AccountStorageTests : ServerBed
{
    [Test]
    public void Account_from_before_the_tutorial_does_not_count_as_unused()
    {
        // The mark is changed along with the state. Tests that want a damaged row change the state
        // alone, and the row is then refused.
        Sql("UPDATE account SET state = json_remove(state, '$.DueStep'), mark = ''");
        using var store = new AccountStore(Path);
        Assert.That(store.RunTransaction(() => store.FindUnused(0, 10, DateTime.MaxValue, DateTime.MaxValue, 0)),
            Is.EqualTo((Array.Empty<long>(), 0L)));
    }

    [Test]
    public void Changes_to_several_accounts_are_stored_together_or_not_at_all()
    {
        using var other = new Player(Server, "there");
        other.Register("Sindbad");
        // RAISE(FAIL) ends the statement but leaves the transaction open. If RunTransaction didn't
        // roll back, a change to Aladdin that was already written could be stored without the one
        // to Sindbad.
        Assert.That(() =>
            Trade(gold: 100,
                () =>
                    Sql(
                        "CREATE TRIGGER full BEFORE UPDATE ON account WHEN new.nickname = 'Sindbad' BEGIN SELECT RAISE(FAIL, 'disk full'); END")),
            Throws.TypeOf<SqliteException>());
        Assert.That(Gold(), Is.EqualTo((3000, 3000)));
        // The amounts after this trade also show that nothing is left of the failed one, which
        // would have made them 2850 and 3150.
        Trade(gold: 50, () => Sql("DROP TRIGGER full"));
        Assert.That(Gold(), Is.EqualTo((2950, 3050)));

        void Trade(int gold, Action before)
        {
            before();
            using var store = new AccountStore(Path);
            store.RunTransaction(() =>
                (store.ByNickname("Aladdin")!.Gold -= gold, store.ByNickname("Sindbad")!.Gold += gold));
        }

        (int, int) Gold()
        {
            // A new store has no accounts in memory, so the amounts come from the file.
            using var store = new AccountStore(Path);
            return store.RunTransaction(() => (store.ByNickname("Aladdin")!.Gold, store.ByNickname("Sindbad")!.Gold));
        }
    }

    [Test]
    public void Account_whose_deletion_was_undone_can_still_be_found_by_others()
    {
        using var store = new AccountStore(Path);
        long id = 0;
        Assert.That(() => store.RunTransaction<bool>(() =>
        {
            store.Delete(id = store.ByNickname("Aladdin")!.Id);
            // Looking for the deleted account within the transaction lets the store remember that
            // it is gone. The exception must undo this memory together with the deletion, or the
            // search below would find nobody.
            store.Summaries.Find(id);
            throw new IOException();
        }), Throws.TypeOf<IOException>());
        Assert.That(store.RunTransaction(() => store.FindSummary("Aladdin")?.Id), Is.EqualTo(id));
    }

    [Test]
    public void Clan_and_party_that_change_in_one_transaction_are_both_stored()
    {
        // The party is stored in a transaction of its own, so that the next one changes an
        // existing row. Each step opens a new store and thereby reads what is in the file.
        using (var store = new AccountStore(Path)) store.RunTransaction(() =>
        {
            store.Parties.Add(new());
            return true;
        });
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                store.ByNickname("Aladdin")!.Gold = 7;
                store.Clans.Find(_ => true)!.Notice = "seven";
                store.Parties.Find(_ => true)!.Rank = 7;
                return true;
            });
        using var again = new AccountStore(Path);
        Assert.That(
            again.RunTransaction(() =>
                (again.ByNickname("Aladdin")!.Gold, again.Clans.Find(_ => true)!.Notice,
                    again.Parties.Find(_ => true)!.Rank)), Is.EqualTo((7, "seven", 7)));
    }

    [Test]
    public async Task Damaged_database_is_set_aside_and_replaced_by_its_backup()
    {
        // The copy is made now, with 3000 gold. The change to 1 that follows is only in the
        // database.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
        Change(account => account.Gold = 1);
        await Server.DisposeAsync();
        byte[] whole = await File.ReadAllBytesAsync(Path);
        // The file is cut to each percentage of its length, from empty to whole. Whatever remains,
        // the store must give either the latest state or that of the backup, and the amount must
        // agree with RestoredFrom.
        for (int cut = 0; cut <= 100; cut++)
        {
            await File.WriteAllBytesAsync(Path, whole[..(whole.Length * cut / 100)]);
            using var store = new AccountStore(Path);
            int gold = store.RunTransaction(() => store.ByNickname("Aladdin")!.Gold);
            Assert.That(gold, Is.EqualTo(store.RestoredFrom.HasValue ? 3000 : 1), $"after a cut at {cut} %");
            // The damaged file is set aside as it was, so its length is that of the cut.
            if (store.RestoredFrom.HasValue)
                Assert.That(new FileInfo(Path + ".spoilt").Length, Is.EqualTo(whole.Length * cut / 100));
        }
        // Here there is no file at all instead of a damaged one. The server has to treat a missing
        // database beside a backup as a loss and not as a first start.
        File.Delete(Path);
        await StartServer();
        Assert.That((Server.RestoredFrom.HasValue, ReadAccount().Gold), Is.EqualTo((true, 3000)),
            "without the database its backup is used");
    }

    /// <summary>Damaged files are kept, so that the operator can still repair them.</summary>
    [Test]
    public async Task Accounts_that_cannot_be_restored_are_kept([Values] bool isRowDamaged, [Values] bool canBeginAnew)
    {
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
        await Server.DisposeAsync();
        string copy = Path + ".copy";
        // The second round shows that files set aside earlier are not overwritten: their names end
        // in 1 and then in 2.
        for (int time = 1; time <= 2; time++)
        {
            // The row stays valid JSON, as 3000 merely becomes 13000, and is recognised as damaged
            // by its mark. The other case replaces the whole file with a text.
            if (isRowDamaged) Sql("UPDATE account SET state = replace(state, '\"Gold\":', '\"Gold\":1')");
            else await File.WriteAllTextAsync(Path, $"damaged {time}");
            // The copy is cut to 2000 bytes in the first round and 4000 in the second, so the
            // files set aside can be told apart by their contents.
            byte[] damagedCopy = (await File.ReadAllBytesAsync(copy))[..(2000 * time)],
                damaged = await File.ReadAllBytesAsync(Path);
            await File.WriteAllBytesAsync(copy, damagedCopy);
            // Without permission to begin anew, the start fails and both files must keep every
            // byte. One round is enough, since nothing changes.
            if (!canBeginAnew)
            {
                var refusal = await Assert.ThrowsAsync<AccountsUnavailableException>(() =>
                    GameServer.Start(accounts: Path, canBeginAnew: false));
                Assert.That((refusal!.Why, File.ReadAllBytes(Path), File.ReadAllBytes(copy)),
                    Is.EqualTo((AccountsUnavailableException.Reason.Damaged, damaged, damagedCopy)));
                return;
            }
            await StartServer();
            // RestoredFrom is set to the Unix epoch when nothing could be restored and the server
            // began with an empty database.
            Assert.That((Server.RestoredFrom, File.ReadAllBytes($"{Path}.unreadable{time}"),
                File.ReadAllBytes($"{copy}.unreadable{time}")),
                Is.EqualTo(((DateTime?)DateTime.UnixEpoch, damaged, damagedCopy)));
            // The earlier account is gone, so the name is free again. The new account gives the
            // second round a row to damage.
            Player.Register("Aladdin");
            await Server.DisposeAsync();
        }
    }

    /// <summary>After a crash, the latest changes are only in the log that SQLite keeps beside the database.</summary>
    [Test]
    public async Task Log_of_a_damaged_database_is_not_applied_to_its_backup()
    {
        const int Format = 18; // Place of the first byte that tells the file's format. The second one follows.
        const string Kept = ".kept";
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
        Change(account => account.Gold = 1);
        string[] parts = ["", "-wal", ".copy"];
        // The files are copied while the server runs, because closing the database would bring the
        // log into it and remove the log. Moving them back afterwards gives the state after a
        // crash.
        foreach (string part in parts) File.Copy(Path + part, Path + part + Kept);
        await Server.DisposeAsync();
        foreach (string part in parts) File.Move(Path + part + Kept, Path + part, overwrite: true);
        byte[] damaged = await File.ReadAllBytesAsync(Path);
        // One changed byte makes the database unusable but leaves its log intact. The log holds
        // the change to 1 gold, so 3000 shows that it wasn't applied to the backup.
        damaged[Format]++;
        await File.WriteAllBytesAsync(Path, damaged);
        await StartServer();
        Assert.That((Server.RestoredFrom.HasValue, ReadAccount().Gold), Is.EqualTo((true, 3000)));
    }

    /// <summary>The version is stored twice. Older games wrote it once.</summary>
    [TestCase(0, false)]
    [TestCase(1, true)]
    public async Task Database_with_a_damaged_version_is_replaced_by_its_backup(int again, bool isReplaced)
    {
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
        await Server.DisposeAsync();
        // A 0 is read as a database that stored its version once and is accepted. A 1 contradicts
        // the other place and counts as damage. The gold is 3000 either way, so RestoredFrom alone
        // tells the cases apart.
        Sql($"PRAGMA application_id = {again}");
        await StartServer();
        Assert.That((Server.RestoredFrom.HasValue, ReadAccount().Gold), Is.EqualTo((isReplaced, 3000)));
        ServerLog.Clear();
    }

    [Test]
    [Platform(Exclude = "Win")]
    [System.Runtime.Versioning.UnsupportedOSPlatform("windows")]
    public void Only_the_user_who_runs_the_server_can_read_the_accounts()
    {
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10)); // Now there is a copy, too.
        string folder = System.IO.Path.Combine(System.IO.Path.GetDirectoryName(Path)!, "new");
        // The lock creates the missing folder, which is checked along with the database and the
        // files beside it. Any permission beyond those of the owner fails the test.
        using (new AccountFileLock(System.IO.Path.Combine(folder, "accounts.db")).Store)
            Assert.That(
                Directory.GetFiles(System.IO.Path.GetDirectoryName(Path)!, "accounts.db*")
                    .Where(file => !file.EndsWith(".lock", StringComparison.Ordinal)).Append(folder)
                    .Where(path =>
                        (File.GetUnixFileMode(path)
                            & ~(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute)) != 0),
                            Is.Empty);
    }

    [Test]
    [Platform(Exclude = "Win,MacOsX")]
    [System.Runtime.Versioning.UnsupportedOSPlatform("windows")]
    public void Folder_with_the_settings_becomes_private_also_without_a_server()
    {
        const string setting = "XDG_CONFIG_HOME";
        string? before = Environment.GetEnvironmentVariable(setting);
        string home = System.IO.Path.GetDirectoryName(Path)!, folder = System.IO.Path.Combine(home, "fablemarch");
        // The folder starts readable for everybody (755) and must end with permissions for its
        // owner alone (700).
        Directory.CreateDirectory(folder, (UnixFileMode)0b111_101_101);
        Environment.SetEnvironmentVariable(setting, home);
        try
        {
            GameServer.ProtectHome();
            Assert.That(File.GetUnixFileMode(folder), Is.EqualTo((UnixFileMode)0b111_000_000));
        }
        finally
        {
            // The variable belongs to the whole process, so it has to be put back even when the
            // test fails.
            Environment.SetEnvironmentVariable(setting, before);
        }
    }

    [Test]
    public async Task A_changed_number_in_the_session_table_opens_no_other_account()
    {
        // The restarted server takes the same port, because the second player goes on with the
        // address he knows.
        int port = Server.Address.Port;
        using var forger = new Player(Server, "there");
        forger.Register("Sindbad");
        // The session of Sindbad now claims to belong to account 1. The own session of that
        // account is deleted first, so that a single one is left with this number.
        Sql("DELETE FROM session WHERE account = 1; UPDATE session SET account = 1");
        Player.Dispose();
        await Server.DisposeAsync();
        await StartServer(port);
        // The server has to notice that the number doesn't fit the rest of the session, and
        // refuses the request instead of opening the account.
        Assert.That(forger.Error("Game/SessionCheck"), Is.EqualTo("6"));
    }

    [Test]
    public void Sessions_and_passwords_of_strangers_expire()
    {
        // Without a path, the store needs no database file.
        using var store = new AccountStore(null);
        var all = new ActiveSessions(store);
        var player = all.Open();
        var stranger = all.Open();
        var earlier = all.Open();
        var active = all.Open();
        store.RunTransaction(() =>
        {
            all.Enter(player, 7);
            foreach (var session in (Session[])[earlier, active]) all.Enter(session, 9);
            string old = all.NewPassword(7, "here");
            // The loop fills the sessions and passwords up to their capacity with those of
            // strangers. Looking for the active session each time keeps it in use, while the other
            // three are left alone.
            for (int i = 0; i < ActiveSessions.Capacity; i++)
                (_, _, _) = (all.Open(), all.NewPassword(8, "there"), all.Find(active.Id, out _));
            Assert.That(() => all.CheckPlays(active), Throws.Nothing,
                "only the earlier session of this player has expired");
            // A session that has entered an account is found again with its account, however many
            // came later. One that never entered an account is forgotten.
            Assert.That((all.Find(player.Id, out var known), known?.Account, all.Find(stranger.Id, out _)),
                Is.EqualTo((true, 7L, false)));
            Assert.That(() => all.CheckPlays(known!), Throws.Nothing);
            // The password was given out before the many others and has been pushed out by them,
            // even though its session is still known.
            Assert.That(() => all.SignIn(known!, old, "here"), Throws.TypeOf<RequestRefusedException>());
            return true;
        });
    }

    /// <summary>Replies that were stored for repeated requests.</summary>
    [Test]
    public void Stored_replies_end_a_week_after_the_last_visit_or_with_their_account()
    {
        using var other = new Player(Server, "there");
        other.Register("Sindbad");
        foreach (var player in (Player[])[Player, other])
        {
            // A request with an order number has its reply stored, so that it can be repeated.
            // Each player leaves one.
            player.Order = 1;
            player.Ask("Game/PushChange", ("kind", "notice"), ("agree", "off"));
        }
        Assert.That(CountReplies(), Is.EqualTo(2));
        // Giving up the account removes its reply at once, without waiting for the week to pass.
        other.Ask("Game/InitAccount");
        Assert.That(CountReplies(), Is.EqualTo(1));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(6.9));
        Assert.That(CountReplies(), Is.EqualTo(1));
        // That makes 7.1 days since the last visit, just past the week, where 6.9 days were still
        // within it.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(0.2));
        Assert.That(CountReplies(), Is.EqualTo(0));

        long CountReplies()
        {
            using var file = BackedUpDatabaseFile.Connect(Path);
            return (long)file.Ask("SELECT count(*) FROM answer")!;
        }
    }

    [Test]
    public async Task Database_that_cannot_be_opened_stays_unchanged()
    {
        // The reasons differ because the user has to do something else about each. This one must
        // come from the lock and not from a damaged file.
        Assert.That(await Why(Path), Is.EqualTo(AccountsUnavailableException.Reason.InUse),
            "the first server still uses it");
        Assert.That(await Why(System.IO.Path.Combine(Path, "accounts.db")),
            Is.EqualTo(AccountsUnavailableException.Reason.Unwritable), "the parent is a file");
        await Server.DisposeAsync();
        // Both places of the version get the same number. If they differed, the database would
        // count as damaged instead of newer.
        Sql("PRAGMA user_version = 4711; PRAGMA application_id = 4711");
        Assert.That(await Why(Path), Is.EqualTo(AccountsUnavailableException.Reason.Newer));
        Assert.That(await Why(Path), Is.EqualTo(AccountsUnavailableException.Reason.Newer),
            "the first try has released the database");

        static async Task<AccountsUnavailableException.Reason> Why(string path) =>
            (await Assert.ThrowsAsync<AccountsUnavailableException>(() => GameServer.Start(accounts: path)))!.Why;
    }

    /// <summary>
    /// The start keeps trying for a while before it gives up with the reason InUse. Half a second
    /// is short enough to find it still waiting, and disposing the first server lets it go on.
    /// </summary>
    [Test]
    public async Task New_server_waits_until_the_old_one_has_closed_the_database()
    {
        var opening = Task.Run(() => GameServer.Start(accounts: Path));
        await Task.Delay(500);
        Assert.That(opening.IsCompleted, Is.False, "it waits for the first server");
        await Server.DisposeAsync();
        await using var next = await opening;
    }

    [Test]
    public async Task Old_accounts_are_migrated()
    {
        // The lists belong together by position and make thirteen heroes, whose id equals the old
        // rank. The expected values below stand in the same order.
        int[] ranks = [1, 6, 9, 14, 17, 20, 22, 27, 32, 41, 50, 60, 99],
            techs = [1, 5, 8, 13, 15, 18, 20, 24, 30, 38, 50, 60, 99];
        string heroes = JsonSerializer.Serialize(ranks.Zip(techs, (r, t) => new { id = r, r, t }));
        await Server.DisposeAsync();
        // This writes an account as the earliest version had it: with contents of mail in the
        // state, without the tables for letters and questions, and with version 0 in both places.
        Sql($$"""
            UPDATE account SET state = json_set(state, '$.Mods', json('{"7":99}'), '$.Heroes', json('{{heroes}}'),
                '$.Mail', json('[{"Kind":"mod","Value":7},{"Kind":"spray","Value":2}]'), '$.Lineups[1].line_up[0]', '2,1,3,4,5',
                '$.Lineups[3].line_up[0]', '5,4,3,2,1'), mark = '';
            DROP TABLE letter; DROP TABLE question;
            PRAGMA user_version = 0; PRAGMA application_id = 0
            """);
        await StartServer();
        var account = ReadAccount();
        // There were 99 mods of number 7 in the inventory and one more in the mail, which makes
        // 100. The mail itself is empty afterwards.
        Assert.That((account.Mods[7], account.Sprays[2], ReadMail().Count), Is.EqualTo((100, 1, 0)),
            "the contents of old mail are in the inventory");
        // An old rank of 6 becomes 12 and one of 27 becomes 50, while 1 and 99 stay as they are.
        Assert.That(account.Heroes.Select(hero => hero.r),
            Is.EqualTo(new[] { 1, 12, 20, 31, 39, 44, 46, 50, 57, 64, 69, 74, 99 }),
            "ranks are converted to the new prices");
        Assert.That(account.OwnLineups, Is.EqualTo(new[] { Account.LineupNumber(1, 0), Account.LineupNumber(3, 0) }),
            "the lineups that differ from all others were changed by the player");
        Assert.That(account.Heroes.Select(hero => hero.t),
            Is.EqualTo(new[] { 1, 7, 14, 26, 31, 38, 42, 50, 57, 64, 69, 74, 99 }));
    }

    [Test]
    public async Task Letters_and_questions_that_were_stored_with_the_account_are_still_there()
    {
        await Server.DisposeAsync();
        // In this version, letters and questions were still part of the state. The first letter
        // has no subject and the second no gold, so the move must also cope with missing members.
        Sql("""
            UPDATE account SET state = json_set(state, '$.Mail', json('[{"seq":7,"gold":5},{"seq":9,"subject":"tale1"}]'),
                '$.Questions', json('[{"seq":3,"subject":"Hare","contents":"It hops.","kind":2}]')), mark = '';
            DROP TABLE letter; DROP TABLE question;
            PRAGMA user_version = 16; PRAGMA application_id = 16
            """);
        await StartServer();
        Assert.That(
            (ReadMail().ConvertAll(letter => (letter.seq, letter.gold, letter.subject)),
                StoredEntries.ReadQuestions(Path, "aladdin")),
            Is.EqualTo((new[] { (7, 5, ""), (9, 0, "tale1") },
                new[] { new Question(3, "Hare", "It hops.", 2, null!, null!, null!, default) })));
        using var file = BackedUpDatabaseFile.Connect(Path);
        // The question must have been moved and not copied. Otherwise, the account would still
        // carry its text.
        Assert.That((string)file.Ask("SELECT state FROM account")!, Does.Not.Contain("hops"));
    }

    /// <summary>A reward is either in the account or in the mail, whatever is damaged.</summary>
    [TestCase("account", "Gold", 3000, 4)]
    [TestCase("letter", "gold", 3500, 3)]
    public async Task Damaged_account_comes_back_with_its_mail_and_a_damaged_letter_alone(string table, string member,
        int gold, int letters)
    {
        string copy = Path + ".copy", earlier = Path + ".earlier";
        Change(account =>
        {
            for (int i = 0; i < 3; i++)
                account.AddLetter(new(RewardPlace.TimeBox), Time.GetUtcNow().UtcDateTime).gold = 500;
        });
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10)); // Now the accounts are copied.
        // This copy still has the letter that is taken in the next step. It replaces the newer
        // backup below, so that backup and database disagree about the reward.
        File.Copy(copy, earlier);
        Player.Ask("Game/MessageRecv", ("seq", 2));
        await Server.DisposeAsync();
        File.Move(earlier, copy, overwrite: true);
        // The digit 1 is put before each amount without renewing the mark, which makes these rows
        // count as damaged.
        Sql($"""UPDATE {table} SET state = replace(state, '"{member}":', '"{member}":1') WHERE id <> 2""");
        await StartServer();
        Assert.That((ReadAccount().Gold, ReadMail().Count), Is.EqualTo((gold, letters)));
    }

    [Test]
    public void Additional_writes_are_only_made_with_a_change()
    {
        using var store = new AccountStore(Path);
        var written = new List<string>();
        // Adding 0 leaves the account as it was, so there is nothing to store and the action given
        // to OnCommit is dropped. Adding 5 runs it.
        foreach (int gold in (int[])[0, 5])
            store.RunTransaction(() =>
            {
                store.OnCommit(() => written.Add($"{gold}"));
                return store.ByNickname("aladdin")!.Gold += gold;
            });
        Assert.That(written, Is.EqualTo(new[] { "5" }));
    }

    [Test]
    public void Backup_contains_every_change_after_ten_seconds()
    {
        // A new player is registered in each round, and every name has to be in the copy ten
        // seconds later, not just the one from the first copy.
        foreach (string name in (string[])["Sindbad", "Morgiana", "Kasim"])
        {
            using var other = new Player(Server, name);
            other.Register(name);
            Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
            Assert.That(File.ReadAllText(Path + ".copy").Contains(name, StringComparison.Ordinal), $"{name} is missing");
        }
    }

    [Test]
    public async Task Nobody_waits_for_the_backup()
    {
        using var store = new AccountStore(Path);
        // Each of the 3000 rows holds 20,000 characters, which makes about 60 MB. Copying them
        // takes long enough for other transactions to run meanwhile.
        Sql(
            "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 3000) INSERT INTO saying SELECT i, 0, '', 0, hex(zeroblob(10000)) FROM n");
        store.RunTransaction(() => store.ByNickname("aladdin")!.Gold++);
        var copying = Task.Run(store.Backup!.Update);
        int changes = 0;
        // Each turn is a complete transaction on the same store. If the backup locked the store
        // while copying, hardly any would be finished before the loop ends.
        for (; !copying.IsCompleted; changes++) store.RunTransaction(() => store.ByNickname("aladdin")!.Gold++);
        await copying;
        Assert.That((changes, new FileInfo(Path + ".copy").Length), Is.GreaterThan((5, 50_000_000L)));
    }

    /// <summary>After the first time, only changed rows are copied.</summary>
    [Test]
    public async Task Backup_equals_the_database_after_any_change()
    {
        await Server.DisposeAsync();
        using var store = new AccountStore(Path);
        var sessions = new ActiveSessions(store);
        var review = new StoredReview(0, 1, new(2026, 5, 4), "Good", [new() { id = 1 }], 0, "");
        Session first = sessions.Open(), second = sessions.Open();
        // The first update writes the whole copy. Those in the loop then have to carry over single
        // changes.
        store.Backup!.Update();
        // The order matters: Sindbad must exist before he gets a letter and is deleted last, and
        // the votes need the number that Write has returned. Pairs of similar steps cover a row
        // that is new and one that already exists.
        Action[] changes =
        [
            () => store.ByNickname("Aladdin")!.Gold++,
            () => store.Add(AccountFactory.Of("Sindbad", "guest", new(2026, 5, 4), Content), "there"),
            () => store.ByNickname("Sindbad")!.AddLetter(new(RewardPlace.Summon), new(2026, 5, 4)).gold = 5,
            () => sessions.Enter(first, 1),
            () => sessions.Enter(second, 1), // Replaces the row of the first session.
            () => sessions.Enter(first, 1),
            () => store.Sessions.SaveReply(first, "1", "reply", new(2026, 5, 4)),
            () => review = review with { Seq = store.Reviews.Write(review) },
            () => store.Reviews.Vote(review, 1, 1, new(2026, 5, 4)),
            () => store.Reviews.Vote(review, 1, 2, new(2026, 5, 4)),
            () => store.LineupStatistics.Add(new(2026, 5, 4), new(default, 1, 1, "1", ""), isWon: true),
            () => store.LineupStatistics.Add(new(2026, 5, 4), new(default, 1, 1, "1", ""), isWon: true),
            () => store.Parties.Add(new()),
            () => store.DetachFromDevice(1),
            () => store.Delete(store.ByNickname("Sindbad")!.Id),
        ];
        // The copy is opened before the changes and stays open. If an update put a new file in its
        // place, this stream would still show the old contents, without the guest added by the
        // second change.
        using var copy = File.OpenRead(Path + ".copy");
        foreach (var (number, change) in changes.Index())
        {
            store.RunTransaction(() =>
            {
                change();
                return true;
            });
            store.Backup!.Update();
            // All rows of both files are compared after every change, so a failure names the
            // change whose rows were not copied.
            Assert.That(ReadAll(Path + ".copy"), Is.EqualTo(ReadAll(Path)), $"change {number}");
        }
        copy.Position = 0;
        Assert.That(new StreamReader(copy).ReadToEnd(), Does.Contain("guest"), "the same file was changed each time");
    }

    /// <summary>After a crash, SQLite's journal lies beside the backup. It must not change the next one.</summary>
    [Test]
    public async Task Backup_whose_update_was_interrupted_is_replaced_by_an_undamaged_one()
    {
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(10));
        await Server.DisposeAsync();
        string copy = Path + ".copy", journal = copy + "-journal";
        using (var file = BackedUpDatabaseFile.Connect(copy))
        {
            // With a small cache, SQLite writes to the file before the transaction ends.
            file.Run("PRAGMA cache_size = 1; BEGIN; UPDATE company SET state = state || ' '");
            // Both files are copied while the transaction is open. Closing the connection would
            // roll it back and remove the journal, so the half-finished state is moved back into
            // place afterwards.
            foreach (string half in (string[])[copy, journal]) File.Copy(half, half + ".half");
        }
        foreach (string half in (string[])[copy, journal]) File.Move(half + ".half", half, overwrite: true);
        using var store = new AccountStore(Path);
        // The first update meets the leftover journal, and the second works on what the first has
        // made of it. Both must give a copy equal to the database.
        foreach (string notice in (string[])["first", "second"])
        {
            store.RunTransaction(() =>
            {
                store.Clans.FindAll(_ => true).ForEach(clan => clan.Notice = notice);
                return true;
            });
            store.Backup!.Update();
            Assert.That(ReadAll(copy), Is.EqualTo(ReadAll(Path)));
        }
    }

    /// <summary>All rows of a database, each as a text.</summary>
    static List<string> ReadAll(string path)
    {
        using var file = BackedUpDatabaseFile.Connect(path);
        using var tables = file.Command("SELECT name FROM sqlite_master WHERE type = 'table'");
        return [.. tables.Rows(static row => row.GetString(0)).SelectMany(table =>
        {
            // The row number is read as well and sets the order, so two databases give the same
            // list only if their rows have the same numbers. The name of the table in front keeps
            // equal rows of different tables apart.
            using var rows = file.Command($"SELECT rowid, * FROM {table} ORDER BY rowid");
            return rows.Rows(row => string.Join('|', Enumerable.Range(0, row.FieldCount).Select(row.GetValue)
                .Prepend(table)));
        })];
    }

    [Test]
    public void Failed_backup_is_written_the_next_time_also_without_a_further_change()
    {
        string copy = Path + ".copy";
        using var store = new AccountStore(Path);
        // This change is the reason for a backup. The failed update must leave it marked as not
        // yet copied, because no other change follows.
        store.RunTransaction(() => store.ByNickname("aladdin")!.Gold++);
        File.Delete(copy);
        Directory.CreateDirectory(copy); // A file can't take its place.
        Assert.That(store.Backup!.Update, Throws.Exception);
        Directory.Delete(copy);
        store.Backup!.Update();
        Assert.That(File.Exists(copy));
    }

    [Test]
    public async Task Backups_go_on_although_the_machine_has_slept_for_days_during_one()
    {
        await Server.DisposeAsync();
        string copy = Path + ".copy", obstacle = copy + ".new";
        File.Delete(copy);
        // A folder with the name of the temporary file prevents the copy from being written.
        Directory.CreateDirectory(obstacle);
        var time = new ManualTimeProvider(new(2026, 5, 4, 12, 0, 0));
        // The first copy fails. The time passes before this has been logged.
        await using var server = await GameServer.Start(accounts: Path, time: time,
            log: _ => time.Reach(time.GetUtcNow().UtcDateTime.AddDays(3)));
        time.Reach(time.GetUtcNow().UtcDateTime.AddSeconds(10));
        Directory.Delete(obstacle);
        // With the obstacle gone, fifteen minutes have to be enough for another try.
        time.Reach(time.GetUtcNow().UtcDateTime.AddMinutes(15));
        Assert.That(File.Exists(copy));
    }

    /// <summary>Changes single bits of the file, as a failing disk does. <c>BITS=5000</c> tests more of them.</summary>
    [Test]
    public async Task Wrong_bit_anywhere_in_the_database_loses_nothing()
    {
        Player.Ask("Game/ClanCreate", ("name", "Sesame"), ("visible", true));
        await Server.DisposeAsync();
        string known = Kept();
        byte[] whole = await File.ReadAllBytesAsync(Path);
        // The fixed seed gives the same bits in each run, so a failure can be repeated. A higher
        // number of rounds begins with the same ones.
        var chance = new Random(1);
        for (int i = int.TryParse(Environment.GetEnvironmentVariable("BITS"), out int bits) ? bits : 100; i > 0; i--)
        {
            int bit = chance.Next(whole.Length * 8);
            // A single bit of the undamaged contents is inverted each time, so the damage doesn't
            // add up. Bit 19, for example, is bit 3 of byte 2, which is changed by 8.
            await File.WriteAllBytesAsync(Path,
                [.. whole[..(bit / 8)], (byte)(whole[bit / 8] ^ 1 << bit % 8), .. whole[(bit / 8 + 1)..]]);
            // It makes no difference whether the bit was unused, the damage was repaired or the
            // backup was taken: the contents must be the same.
            Assert.That(Kept(), Is.EqualTo(known), $"bit {bit}");
        }

        // Opening the store also repairs or replaces the file, so each round tests this and then
        // reads the account, the clans, the parties and the id as one text.
        string Kept()
        {
            using var store = new AccountStore(Path);
            return store.RunTransaction(() =>
                JsonSerializer.Serialize(
                    new { Player = store.ByMachine("here"), Companies = store.Clans.Read(clan => clan),
                        Parties = store.Parties.Read(party => party), store.Id }));
        }
    }

    [Test]
    public async Task Damaged_row_without_a_backup_is_reset_and_all_others_stay()
    {
        Player.Ask("Game/ClanCreate", ("name", "Sesame"), ("visible", true));
        await Server.DisposeAsync();
        File.Delete(Path + ".copy");
        // Semicolons instead of colons make the row invalid JSON. With the backup deleted, there
        // is nothing to restore it from.
        Sql("UPDATE company SET state = replace(state, ':', ';') WHERE id = 1");
        await StartServer();
        var reply = Player.SignIn();
        // RestoredFrom stays empty, since one damaged clan is no reason to replace the database.
        // The price of the founding is still paid, so the account wasn't reset either.
        Assert.That(((string?)reply["clan_name"], (int)reply["gold"]!, Server.RestoredFrom),
            Is.EqualTo(("Sesame", 3000 - Rules.ClanLimits.FoundingPrice, (DateTime?)null)),
            "the clan of the player has another row");
        await Server.DisposeAsync();

        File.Delete(Path + ".copy");
        // For a damaged account without a backup, the outcome is different: the server begins with
        // a new database, and the name can be registered again, without a clan.
        Sql("UPDATE account SET state = replace(state, '\"Gold\":', '\"Gold\":-')");
        await StartServer();
        Assert.That((Server.RestoredFrom, (string?)Player.Register("Aladdin")["clan_name"]),
            Is.EqualTo(((DateTime?)DateTime.UnixEpoch, "")));
    }
}
