using static Fablemarch.Game.ResearchScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen with all research, by kind: rewards that the player unlocks by meeting their requirements. Research that he
/// can start now comes first.
/// </summary>
public sealed class ResearchView : Screen
{
    /// <summary>ID of a research that is hidden until the player has the sync rate (overall progress) for it.</summary>
    const int SecretResearch = 510;

    KIND kind;

    /// <summary>Research on the page, in the order of its cards.</summary>
    List<ResearchScript> researches = [];

    public required ScrollList HeroList { get; set; }
    public required SceneObject BottomButtons { get; set; }

    /// <summary>Opens the page of a kind of research.</summary>
    /// <param name="data">Name of a kind.</param>
    public void InitAction(string? data)
    {
        if (Enum.TryParse(data, out KIND wanted)) OnClickBottomButton(wanted);
    }

    public void OnClickBottomButton(KIND wanted)
    {
        kind = wanted;
        Sort();
        HeroList.Area.RelativeOffset = Vector2.Zero;
    }

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, static () => { });
        for (int i = 0; i < BottomButtons.Children.Count; i++)
        {
            var wanted = (KIND)i;
            BottomButtons.Children[i].Get<Button>()!.Tapped = () => TurnTo(wanted);
        }
    }

    void TurnTo(KIND wanted)
    {
        bool isOther = wanted != kind;
        OnClickBottomButton(wanted);
        if (isOther) SlideIn.Play(HeroList.Object);
    }

    protected override void OnShow()
    {
        ResearchPanel.Succeeded += Refresh;
        Sort();
    }

    protected override void OnHide() => ResearchPanel.Succeeded -= Refresh;

    void Sort()
    {
        int sync = UserData.Instance.GetSyncRate(UserData.Instance.Exp);
        var shown = GET_LIST(kind).Where(research => research.ID != SecretResearch || sync >= research.Sync);
        researches = [.. shown.OrderBy(GroupOf).ThenBy(research => research.ID)];
        Refresh();
    }

    /// <summary>
    /// Returns the group of a research in the list: first what can be done now, then what is missing. Banners that were
    /// researched can be used, so they come before the others.
    /// </summary>
    int GroupOf(ResearchScript research)
    {
        if (research.isMeetCondition()) return 0;
        return research.IsComplete() == (kind == KIND.BANNER) ? 1 : 2;
    }

    /// <summary>
    /// Fills all cards again. They keep their places: a moving card would get a click that was meant for another one.
    /// </summary>
    void Refresh()
    {
        var first = researches.Find(research => research.isMeetCondition());
        HeroList.Show(researches,
            (cell, research) => cell.Part<ResearchPanel>("Study").SetData(research, research == first),
            keepPlace: true);
        for (int i = 0; i < BottomButtons.Children.Count; i++)
        {
            var drawer = BottomButtons.Children[i];
            drawer.Get<Image>()!.Sprite = Resources.Load<Sprite>(i == (int)kind ? "tab/drawer_on" : "tab/drawer_off");
            drawer.Part("New").Active = GET_LIST((KIND)i).Any(research => research.isMeetCondition());
        }
    }
}
