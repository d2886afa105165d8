using static Fablemarch.Game.WeeklyRewardScript;

namespace Fablemarch.Lobby;

/// <summary>Selects a kind of weekly rewards, and lists those of this kind.</summary>
public sealed class WeeklyRewardKindPanel : Screen
{
    /// <summary>The kinds with their icons, in the order in which the player browses them.</summary>
    static readonly IReadOnlyList<(CONTENT_KIND Kind, string Icon)> kinds =
    [
        (CONTENT_KIND.Normal, "nav/footsteps"), (CONTENT_KIND.WORLD, "nav/world"), (CONTENT_KIND.LEAGUE, "nav/league"),
        (CONTENT_KIND.DEFENCE, "nav/candle"), (CONTENT_KIND.SUMMON, "nav/warisland"),
        (CONTENT_KIND.TOMBSTONE, "message/icon_m_tomb"),
    ];

    int place, chosen;

    public required Image SelectedContentKindImage { get; set; }
    public required Label SelectedContentKindText { get; set; }
    public required Column kindList { get; set; }

    /// <summary>Called with the ID of the weekly reward that the player selects.</summary>
    public Action<int>? ClickAction { get; set; }

    public static string NameOf(CONTENT_KIND kind) =>
        Lang.MSG(kind == CONTENT_KIND.Normal ? "CONTEST_ALL_KINDS" : kind.ToString());

    public void OnClickPrevKind() => TurnPage(-1);

    public void OnClickNextKind() => TurnPage(1);

    /// <summary>Lists the weekly rewards of a kind.</summary>
    /// <param name="weeklyReward">ID of the weekly reward to select, or 0 for the first of the kind.</param>
    public void InitList(CONTENT_KIND kind, int weeklyReward)
    {
        place = Math.Max(0, kinds.ToList().FindIndex(one => one.Kind == kind));
        ClickAction?.Invoke(weeklyReward == 0 ? GET_FIRST_ID(kinds[place].Kind) : weeklyReward);
    }

    public void SetSelected(int weeklyReward)
    {
        chosen = weeklyReward;
        SelectedContentKindImage.Sprite = Resources.Load<Sprite>(kinds[place].Icon);
        SelectedContentKindText.Text = NameOf(kinds[place].Kind);
        kindList.Show(GET_LIST(kinds[place].Kind), (row, script) =>
        {
            row.Part("Choice").Active = script.id == chosen;
            (row.Part<Label>("Title").Text, row.Part<Label>("Desc").Text) = (script.name, script.desc);
            row.Get<Button>()!.Tapped = () => ClickAction?.Invoke(script.id);
        });
    }

    void TurnPage(int by)
    {
        InitList(kinds[(place + by + kinds.Count) % kinds.Count].Kind, 0);
        SlideIn.Play(kindList.Object);
    }
}
