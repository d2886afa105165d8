namespace Fablemarch.Lobby.Tests;

public sealed class FirstDayTests : DayBed
{
    [Test]
    public async Task A_first_day_leads_through_a_match_and_a_march_to_the_square_and_comes_once()
    {
        await Begin();
        Live(() => IsOver, "to the end of the day");
        CheckWhatItBrought();
        await Return();
        Until(() => GameMaster.Instance.isLoadingComplete, "the square");
        CloseGreetings();
        Assert.That((IsOver, UIViewManager.Instance.IsMain()), Is.EqualTo((true, true)));
    }

    [Test]
    public async Task Broken_off_at_any_row_and_in_the_middle_of_a_battle_it_goes_on_there()
    {
        await Begin();
        var seen = new HashSet<string>();
        string Now() => IsFighting ? $"{GameMaster.Instance.LoadedScene}" : CanTouch ? $"{Row}" : "";
        while (true)
        {
            Live(() => IsOver || (Now() is not "" and var now && !seen.Contains(now)), "to another row");
            if (IsOver) break;
            seen.Add(Now());
            await Return();
            Until(() => CanTouch, $"somebody goes on after {string.Join(' ', seen)}", step: 0.2f);
        }
        Assert.That(seen, Is.SupersetOf(new[] { "1", "1014", "LEAGUE", "1022", "STAGE", "1034", "1043", "1060" }));
        CheckWhatItBrought();
    }

    [Test]
    public async Task Each_answer_comes_late_and_is_first_refused_then_cut_and_then_empty()
    {
        await Begin();
        string[] watched = ["TutorialPlay", "LeagueStart", "LeagueEnd", "StageStart", "StageEnd", "HeroUpgrade"], faults = ["""{"E":"1"}""", """{"play_""", ""];
        var suffered = new Dictionary<string, int>();
        PuppetServer? line = null;
        await using var held = line = new PuppetServer
        {
            Behind = Server.Address,
            Spoil = (path, answer) =>
            {
                string request = path[(path.LastIndexOf('/') + 1)..], key = request == "TutorialPlay" ? answer : request;
                int before = suffered.GetValueOrDefault(key);
                if (request == "version.json") return answer.Replace(Server.Address.AbsoluteUri, line!.Address); // The game goes on where that says.
                if (!watched.Contains(request) || before == faults.Length) return answer;
                suffered[key] = before + 1;
                return faults[before];
            },
        };
        Live(() => !IsTroubled() && IsOver, "to the end of the day", () =>
        {
            line.Held = new();
            Touch();
            Seconds(12);
            line.Held.SetResult();
            line.Held = null;
        });
        Assert.That(suffered.Values, Has.All.EqualTo(faults.Length).And.Count.GreaterThan(25));
        CheckWhatItBrought();

        // Whatever is said of it is answered; where the game begins anew, the player comes in again.
        bool IsTroubled()
        {
            if (Loop.Scenes.Get<PopupMessage>() is { Destroyed: false } box)
            {
                if (IgnoreClicks.isOn) Seconds(0.5f);
                else Ui.Click(box.YesButton is { Destroyed: false, Object.ActiveInScene: true } ? "Answers/Yes" : "Answers/Ok");
                return true;
            }
            if (Loop.Scenes.Current.Name != "StartFlow") return false;
            if (Loop.Scenes.Find("SelectServerUI") is { Destroyed: false, ActiveInScene: true }) Ui.Click("SelectServerUI");
            return true;
        }
    }

    static void CheckWhatItBrought()
    {
        var known = Known();
        Assert.That((known.Heroes.Count, known.Records.t_l, known.Records.t_w, known.Heroes.Max(hero => hero.r), known.DueStep), Is.EqualTo((5, 1, 1, 2, 0)));
    }
}
