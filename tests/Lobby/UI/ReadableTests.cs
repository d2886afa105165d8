/*
 * Shows the game's texts in five languages and gathers those that are too small, run over their
 * place or cover others. Two tests visit the lobby and further scenes and let Look judge whatever
 * is on the screen. The third fetches single pages and lets Read fill them with one hero and skill
 * after another. The language is always set before signing in, so that the screens are built with
 * it. Findings share one list, which is checked at the end of a test so that it names them all.
 */
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>All texts are readable in each language, in the smallest usual window.</summary>
public sealed partial class ReadableTests : NavigationBed
{
    /// <summary>
    /// Look passes this limit to the ScreenReader, and Read compares it with the Fitted value of a
    /// label; whatever is below counts as unreadable.
    /// </summary>
    const float Least = 12;

    /// <summary>
    /// Look searches this list before adding to it, to name a fault only where it is first seen.
    /// Read adds without searching, so a label can be listed for several heroes.
    /// </summary>
    readonly List<string> wrong = [];

    static string[] Languages => ["en", "es", "ja", "ko", "zh"];

    /// <summary>Scenes that can't be opened from the lobby.</summary>
    static string[] Scenes =>
        ["result", "result end=lost", "battlehud open=hero", "battlehud open=settings", "attendance",
            "reveal with=hero", "event event=12",
            "event event=3", "worldmap open=favour", "result open=Item", "chat", "treasureship board=list",
            "loading mode=league", "loading mode=bridge", "defence"];

    /// <summary>A number as English writes it. Spanish would write 30.564 and 0,5.</summary>
    [GeneratedRegex(@"\d,\d{3}(?!\d)|\d\.\d{1,2}(?!\d)")]
    private static partial Regex EnglishNumber();

    /// <summary>
    /// The instance is shared by all cases by default, so faults in one language would otherwise
    /// count against the next.
    /// </summary>
    [SetUp]
    public void Open() => wrong.Clear();

    [TestCaseSource(nameof(Languages))]
    public void No_text_in_the_lobby_is_too_small_or_covers_another(string language)
    {
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        Look("square");
        foreach (var door in ViewPaths)
        {
            Lobby.PushView(door.View, door.Data);
            Settle();
            Look($"{door.View} {door.Data}");
            foreach (string button in door.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                // Unlike a mere check of touches, this walk needs the whole path: a button that
                // isn't found ends the test with an exception instead of leaving texts unread.
                Ui.Click(Control.PathOf(new ScreenReader(Loop).Find(button)!.Object));
                Settle();
                Look($"{door}");
            }
            PopupManager.Instance.ClosePopup(); // The popup for the new league season may be open.
            Lobby.GoMain();
            Settle();
        }
        foreach (var kind in Popups)
        {
            UIPopupManager.GET_POPUP(kind)!.Active = true;
            Settle();
            Look($"{kind}");
            PopupManager.Instance.ClosePopup();
            Settle();
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));
    }

    /// <summary>
    /// NUnit combines the two sources, so 15 scenes in 5 languages give 75 cases.
    /// </summary>
    [Test]
    public void No_text_elsewhere_is_too_small_or_covers_another([ValueSource(nameof(Scenes))] string scene,
        [ValueSource(nameof(Languages))] string language)
    {
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        SignInAs("OwlAtNoon");
        // The first word is the scene and the others are its options: "battlehud open=hero" opens
        // battlehud with one option.
        string[] parts = scene.Split(' ');
        var settings = new Settings();
        foreach (string option in parts.Skip(1)) settings.Add(option);
        Gallery.Start(Loop, settings).Open(parts[0]);
        // Looking after each second, and not just at the end, also catches texts that are there
        // for only part of the time.
        for (int i = 0; i < 5; i++)
        {
            WaitForReplies();
            Seconds(1);
            Look(scene);
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));
    }

    [TestCaseSource(nameof(Languages))]
    public void All_texts_about_each_hero_fit_into_their_places(string language)
    {
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        Lobby.PushView(View.book);
        Settle();
        // Any hero would do here. The click only brings up the page, whose data Read then
        // replaces.
        Ui.Click("History/View/Content/joan");
        Settle();
        var page = Loop.Scenes.Get<BookHeroRecordPanel>()!;
        Read(page.Object, hero => page.SetData(hero), skill => page.HeroSkillPanel.Choose(skill));
        Lobby.GoMain();
        Settle();
        Lobby.PushView(View.hero);
        Settle();
        var panels = Loop.Scenes.Get<HeroInfoPanels>()!;
        Read(panels.Object, hero => panels.SetData(hero, hero.Rank, hero.Tech, isRaised: false), panels.OpenSkill);

        Lobby.GoMain();
        Settle();
        Lobby.PushView(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD));
        Settle();
        // These parts are still hidden in the lineup, so they are searched with hiddenToo and
        // switched on by hand, without a battle that would lead to them.
        var endings = Loop.Scenes.Get<ChainAttackController>(hiddenToo: true)!;
        endings.Object.Active = endings.View.Object.Active = true;
        var booth = endings.Object.GetBelow<ChainAttackSet>(hiddenToo: true)!;
        booth.Object.Active = true;
        // The same hero fills all three places, so that each place is tried with each name, both
        // before and after use.
        foreach (bool isUsed in new[] { false, true })
            Read(booth.Object, hero => booth.SetData([hero, hero, hero], isUsed, () => { }));

        var settings = new Settings();
        settings.Add("open=hero");
        Gallery.Start(Loop, settings).Open("battlehud");
        Seconds(2);
        var slot = Loop.Scenes.Get<BattleHeroInfo>()!.Object.GetAbove<BattleSlot>()!;
        Read(slot.Object, hero =>
        {
            // The name stands outside the hero info and has to be changed along with it, or the
            // check would see the same name for each hero.
            slot.heroName.Text = hero.UNIT_SCRIPT.name;
            slot.battleHeroInfo.ShowHeroInfo(hero, []);
        });
        var ending = Loop.Scenes.Get<ChainAttackResultUI>(hiddenToo: true)!;
        ending.Object.Active = true;
        ending.SetCount(1);
        Read(ending.Object, hero => ending.SetFace(0, hero, 123_456));
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));
    }

    /// <summary>Checks the texts of each hero and of each of his skills.</summary>
    void Read(SceneObject page, Action<HeroData> show, Action<int>? choose = null)
    {
        // The ids are copied into an array first, so the loop doesn't depend on the list staying
        // unchanged while pages are filled.
        foreach (int id in HeroData.HEROES_LIST.Select(hero => hero.ID).ToArray())
        {
            show(new(id, 60, 60));
            // Pages without a choice of skills are checked once for each hero, the others four
            // times, for the skills 0 to 3.
            for (int skill = 0; skill < (choose == null ? 1 : 4); skill++)
            {
                choose?.Invoke(skill);
                // No time passes between the change and the check, so the layout must be renewed
                // by hand; otherwise RunsOver and Fitted could still belong to the text before.
                Interface.Get(Loop).LayOutNow();
                List<Label> labels = [];
                page.CollectBelow(labels);
                wrong.AddRange(labels.Where(label => label.RunsOver || label.Fitted < Least)
                    .Select(label => $"{Control.PathOf(label.Object)} has no room for \"{label.DisplayedText}\""));
            }
        }
    }

    /// <summary>
    /// Reports texts that are still unreadable after half a second. Those of a running animation don't count.
    /// </summary>
    void Look(string place)
    {
        // Applies only to languages that part thousands with a point. There "30,564" and "0.5"
        // match and are reported, but "30.564" doesn't, because three digits follow its point.
        if (Lang.Notation.GroupSeparator == ".")
        {
            List<Label> labels = [];
            Loop.Scenes.Root.CollectBelow(labels);
            wrong.AddRange(labels.Where(label => EnglishNumber().IsMatch(label.DisplayedText))
                .Select(label => $"{place}: {Control.PathOf(label.Object)} \"{label.DisplayedText}\"").Except(wrong));
        }
        // The first look only finds candidates. If there are none, the half second of waiting is
        // saved.
        string[] now = [.. new ScreenReader(Loop).FindUnreadableTexts(Least)];
        if (now.Length == 0) return;
        Seconds(0.5f);
        // Only texts found both times count. Entries have the form "place: text", so comparing
        // their ends recognizes a fault that an earlier place has already reported, such as one in
        // a bar that stays on the screen.
        foreach (string blur in new ScreenReader(Loop).FindUnreadableTexts(Least).Intersect(now))
            if (!wrong.Exists(known => known.EndsWith(blur, StringComparison.Ordinal))) wrong.Add($"{place}: {blur}");
    }
}
