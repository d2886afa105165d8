/*
 * Compares how client and server count the conditions of lessons and studies. The account is
 * filled with uneven numbers through Change, and the client loads it by SignInAnew. Each need is
 * then counted once from UserData and UserRecord and once from Facts, built on that same account.
 * Differences are gathered as readable lines, and the test passes if there are none.
 */
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Who just misses something must not be told that he has it, and who just has it must not be refused.</summary>
public sealed class NeedsTests : KeptBed
{
    [Test]
    public async Task Game_and_server_count_the_same_for_each_condition_of_every_study_and_lesson()
    {
        await Begin();
        var world = World.Find();
        var account = Change(known =>
        {
            int next = 1; // No two counts are alike, so that none can stand for another.
            // Reflection reaches the int counters by type, so a newly added one is filled without
            // a change here; names that begin with d_ are left alone.
            foreach (object counts in (object[])[known.Records, known.School])
                foreach (var count in counts.GetType().GetProperties())
                    if (count.PropertyType == typeof(int) && !count.Name.StartsWith("d_", StringComparison.Ordinal)) count.SetValue(counts, next++);
            (known.Gold, known.Chip, known.Ball, known.BallSuper, known.Exp) = (1001, 1002, 1003, 1004, 1005);
            // IDs divisible by 3 are left out, so that missing things are compared too. The rest
            // get 1 to 90 pieces: ID 92 gets 3, ID 93 none.
            foreach (int id in world.ModRanks.Keys.Where(id => id % 3 > 0)) known.Mods[id] = 1 + id % 90;
            foreach (int id in world.Items.Keys.Where(id => id % 3 > 0)) known.Items[id] = 1 + id % 90;
            foreach (int id in world.SprayRanks.Keys.Where(id => id % 3 > 0)) known.Sprays[id] = 1 + id % 90;
            foreach (int id in world.Heroes.Keys.Where(id => id % 3 > 0)) known.Join(id, world);
            known.Skins = [.. world.Skins.Keys.Where(id => id % 3 > 0 && SkinScript.GET(id) != null)]; // Some are still being sewn.
            // Tale 4 stands at its number of pages and tale 5 one beyond it, which tries both
            // sides of that border; tale 3 is missing.
            known.Stages = [.. world.Stages.Where(tale => tale.Key % 3 > 0).Select(tale => new Fablemarch.Rules.StageInfo { id = tale.Key, stage_now = tale.Value.Pages + tale.Key % 2, s_f = [1, tale.Key % 2, 0, 0, 0, 0, 0, 0, 0, 0] })];
        });
        SignInAnew();
        // Facts takes both places in Count below, where the client needs two objects.
        var facts = new Facts(account, world);
        var all = ClickSchoolScript.CLICK_SCHOOL_ID.Values.Select(lesson => ($"lesson {lesson.id}", lesson.Needs)).Concat(ResearchScript.GET_DICTIONARY().Values.Select(study => ($"study {study.ID}", study.Needs)));
        var differ = from one in all
                     from need in one.Needs.All
                     let seen = need.Count(UserData.Instance, UserRecord.Instance)
                     let known = need.Count(facts, facts)
                     where seen != known
                     select $"{one.Item1} {need.Column}: the game counts {seen}, the server {known}";
        Assert.That(differ, Is.Empty);
    }

    static Account Change(Action<Account> change)
    {
        using var store = new AccountStore(Accounts);
        // Handing the account back lets the test count from the very values that it wrote.
        return store.Together(() =>
        {
            var account = store.ByNickname("ada")!;
            change(account);
            return account;
        });
    }
}
