namespace Fablemarch.Lobby;

/// <summary>
/// Row in which the player selects how many pieces of a mod or an item he donates to a clan research.
/// </summary>
public sealed class ClanDonationItem : Screen
{
    int enableCount;
    Action chosen = delegate { };

    public required Label Text { get; set; }
    public required Label Count { get; set; }
    public required Label SelectedCount { get; set; }
    public required SceneObject ToggleSelectedImage { get; set; }

    public int CurCount { get; private set => SetCurCount(field = value); }

    /// <param name="onChosen">Called when the player has selected another number.</param>
    public void SetData(string name, int most, Action onChosen)
    {
        chosen = onChosen;
        Text.Text = name;
        enableCount = most;
        CurCount = 0;
        Count.Show(most, Notation.Times);
    }

    public void OnClickAllButton() => Choose(enableCount);

    public void OnClickPlusButton() => Choose(Math.Min(CurCount + 1, enableCount));

    public void OnClickMinusButton() => Choose(Math.Max(CurCount - 1, 0));

    void Choose(int count)
    {
        CurCount = count;
        chosen();
    }

    void SetCurCount(int count)
    {
        SelectedCount.Show(count);
        ToggleSelectedImage.Active = count == enableCount;
    }
}
