/*
 * Compares the two sides that judge research and lesson conditions, and checks that the game can
 * show each research and lesson. The first test fills an account with distinct values, signs in,
 * and counts each condition once through the game's UserData and UserRecord and once through an
 * adapter over the same account. The second test feeds all researches and lessons through one card
 * each and collects those with missing texts or pictures. Both gather their findings in a list
 * that must be empty, so a failure names all culprits at once.
 */
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Game and server must agree on whether a player meets the conditions of a research or lesson, or misses them by one.
/// </summary>
public sealed class RequirementsTests : InventoryBed
{
    [Test]
    public async Task Game_and_server_agree_on_each_condition_of_researches_and_lessons()
    {
        await Begin();
        var content = GameContent.Find();
        var account = Change(known =>
        {
            int next = 1; // All values differ, so that a condition can't pass by reading the wrong one.
            foreach (object counts in (object[])[known.Records, known.School])
                foreach (var count in counts.GetType().GetProperties())
                    if (count.PropertyType == typeof(int) && !count.Name.StartsWith("d_", StringComparison.Ordinal))
                        count.SetValue(counts, next++);
            // Starts at 1001 to stay apart from the counters, which holds as long as there are no
            // more than 1000 of them.
            known.Gold = 1001;
            known.Chip = 1002;
            known.Ball = 1003;
            known.BallSuper = 1004;
            known.Exp = 1005;
            // Leaves out ids divisible by 3, so owned and missing things both occur. The others
            // get 1 to 90 pieces: id 22 gets 23 and id 91 gets 2, while id 21 gets none.
            foreach (int id in content.ModRanks.Keys.Where(id => id % 3 > 0)) known.Mods[id] = 1 + id % 90;
            foreach (int id in content.Items.Keys.Where(id => id % 3 > 0)) known.Items[id] = 1 + id % 90;
            foreach (int id in content.SprayRanks.Keys.Where(id => id % 3 > 0)) known.Sprays[id] = 1 + id % 90;
            foreach (int id in content.Heroes.Keys.Where(id => id % 3 > 0)) known.AddHero(id, content);
            // Some skins aren't in the game yet.
            known.Skins = [.. content.Skins.Keys.Where(id => id % 3 > 0 && SkinScript.GET(id) != null)];
            // Stages divisible by 3 are missing. Of the rest, an even key such as 4 stands exactly
            // at its number of pages, and an odd one such as 5 is one beyond and has the second
            // flag set too.
            known.Stages = [.. content.Stages.Where(stage => stage.Key % 3 > 0)
                .Select(stage =>
                    new Fablemarch.Rules.StageInfo
                    {
                        id = stage.Key, stage_now = stage.Value.Pages + stage.Key % 2,
                        s_f = [1, stage.Key % 2, 0, 0, 0, 0, 0, 0, 0, 0]
                    })];
        });
        DiscardDataAndSignIn();
        // Serves as both arguments of Count below, in place of UserData and UserRecord, so the
        // same condition code reads the server's account.
        var adapter = new AccountRulesAdapter(account, content);
        var all =
            ClickSchoolScript.CLICK_SCHOOL_ID.Values.Select(lesson => ($"lesson {lesson.id}", lesson.Requirements))
                .Concat(
                    ResearchScript.GET_DICTIONARY().Values.Select(research =>
                        ($"study {research.ID}", research.Requirements)));
        // The query runs only when the assertion lists it. Each condition that is counted
        // differently yields one line with its owner, its column and both numbers.
        var differ = from one in all
                     from need in one.Requirements.All
                     let seen = need.Count(UserData.Instance, UserRecord.Instance)
                     let known = need.Count(adapter, adapter)
                     where seen != known
                     select $"{one.Item1} {need.Column}: the game counts {seen}, the server {known}";
        Assert.That(differ, Is.Empty);
    }

    [Test]
    public async Task Every_research_and_lesson_has_its_texts_and_pictures()
    {
        await Begin();
        EnterMainView();
        Lobby.GoView(View.research);
        WaitForView(View.research);
        // One card shows all researches in turn, so SetData must replace everything left from the
        // one before.
        var card = Loop.Scenes.Get<ResearchView>()!.HeroList.RowOf(0)!.Get<ResearchPanel>("Study")!;
        var bare = new List<string>();
        foreach (var research in ResearchScript.GET_DICTIONARY().Values)
        {
            card.SetData(research, isFirst: true);
            // A research is bare without a title, unless exactly one part of its stamp is shown,
            // or if that part has an image without a sprite. A part without any image passes,
            // because the property pattern doesn't match null.
            if (card.Title.Text == "" || ShownIn(card.Stamp) is not [var stamp]
                || stamp.Get<Image>() is { Destroyed: false, Sprite: null })
            {
                bare.Add($"study {research.ID}");
            }
            FindKeys(card.Object, $"study {research.ID}");
        }
        Lobby.GoView(View.click_school);
        WaitForView(View.click_school);
        var sheet = Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.GetBelow<ClickSchoolListData>()!;
        foreach (var lesson in ClickSchoolScript.CLICK_SCHOOL_ID.Values)
        {
            sheet.SetData(lesson, isNext: true);
            // And binds tighter than or: a lesson needs all three texts, and also either the
            // superpass picture or at least one visible reward.
            if (lesson.name == "" || lesson.desc == "" || lesson.endDesc == ""
                || !sheet.superpassImage.Active && ShownIn(sheet.Rewards) is [])
            {
                bare.Add($"lesson {lesson.id}");
            }
            FindKeys(sheet.Object, $"lesson {lesson.id}");
        }
        Assert.That(bare, Is.Empty);

        // Looks at direct children only and at their own Active flag, whatever their parents'
        // state.
        static List<SceneObject> ShownIn(SceneObject parts)
        {
            List<SceneObject> shown = [.. parts.Children];
            return shown.FindAll(part => part.Active);
        }

        // Text keys contain underscores, as DROP_INFO_NONE does, so an underscore in a visible
        // label points to a key without a text. Hidden labels are skipped, since they may hold
        // leftovers.
        void FindKeys(SceneObject shown, string whose)
        {
            var labels = new List<Label>();
            shown.CollectBelow(labels);
            bare.AddRange(
                from label in labels where label.Object.ActiveInScene && label.Text.Contains('_')
                    select $"{whose}: {label.Text}");
        }
    }
}
