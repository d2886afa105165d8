namespace Fablemarch.Lobby.Tests;

public sealed class SwipeTests : OnlineBed
{
    /// <summary>Wide enough for every area that can be swiped.</summary>
    const float Distance = 250;

    /// <param name="screen">A view of the lobby, or the name of another screen.</param>
    /// <param name="area">What is swiped.</param>
    /// <param name="shown">Label that tells which thing is shown.</param>
    [TestCase("fetching", "Book", "nextButton", "prevButton", "tipDescription")]
    [TestCase("relayStation", "TodayHero", "TodayHeroNext", "TodayHeroPrev", "TodayHeroName/Label")]
    public void Swipe_to_the_left_does_the_same_as_the_right_arrow(string screen, string area, string next, string back,
        string shown)
    {
        if (Enum.TryParse(screen, out View view))
        {
            SignInAs("OwlAtNoon");
            EnterView(view);
            UIDataManager.Instance.TodayHeroID = 58; // This hero has skins.
        }
        else
        {
            var settings = new Settings();
            settings.Add($"name={screen}");
            Gallery.Start(Loop, settings).Open("screens");
        }
        Seconds(1);
        string first = Shown(), second = After(() => Ui.Click(next));
        Assert.That(second, Is.Not.EqualTo(first));
        Assert.That(After(() => Ui.Click(back)), Is.EqualTo(first));
        Assert.That(After(() => Ui.Drag(area, new(-Distance, 0))), Is.EqualTo(second), "to the left");
        Assert.That(After(() => Ui.Drag(area, new(Distance, 0))), Is.EqualTo(first), "to the right");

        string Shown() => Loop.Scenes.Find(shown)!.Get<Label>()!.DisplayedText;

        string After(Action touch)
        {
            touch();
            Seconds(1);
            return Shown();
        }
    }
}
