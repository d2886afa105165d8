using static Fablemarch.Game.ResearchScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen with all research, by kind: rewards that the player unlocks by meeting their requirements. Research that he can start now
/// comes first.
/// </summary>
public sealed class ResearchView : Screen
{
    /// <summary>ID of a research that is hidden until the player has the sync rate (overall progress) for it.</summary>
    const int Secret = 510;

    KIND kind;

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
        Refresh();
        HeroList.Area.RelativeOffset = Vector2.Zero;
    }

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, static () => { });
        for (int i = 0; i < BottomButtons.Children.Count; i++)
        {
            var wanted = (KIND)i;
            BottomButtons.Children[i].Get<Button>()!.Tapped = () => OnClickBottomButton(wanted);
        }
    }

    protected override void OnShow()
    {
        ResearchPanel.Succeeded += Refresh;
        Refresh();
    }

    protected override void OnHide() => ResearchPanel.Succeeded -= Refresh;

    void Refresh()
    {
        int sync = UserData.Instance.GetSyncRate(UserData.Instance.Exp);
        List<ResearchScript> researches =
        [
            .. from research in GET_LIST(kind)
               where research.ID != Secret || sync >= research.Sync
               orderby research.isMeetCondition() ? 0 : research.IsComplete() == (kind == KIND.BANNER) ? 1 : 2, research.ID
               select research,
        ];
        HeroList.Show(researches, (cell, research) => cell.Part<ResearchPanel>("Study").SetData(research, research == researches[0]), keepPlace: true);
        for (int i = 0; i < BottomButtons.Children.Count; i++)
        {
            var drawer = BottomButtons.Children[i];
            drawer.Get<Image>()!.Sprite = Resources.Load<Sprite>(i == (int)kind ? "tab/drawer_on" : "tab/drawer_off");
            drawer.Part("New").Active = GET_LIST((KIND)i).Any(research => research.isMeetCondition());
        }
    }
}
