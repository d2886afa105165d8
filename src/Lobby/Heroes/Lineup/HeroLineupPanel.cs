namespace Fablemarch.Lobby;

/// <summary>Shows the heroes of a lineup side by side, and their total power.</summary>
public sealed class HeroLineupPanel : Component
{
    const float CountSeconds = 0.4f; // Duration in which the power counts to a new value.

    HeroData?[] heroes = [];
    LineupManager.KIND shownKind;
    int power;
    Coroutine counting;

    public required Label LineupTitle { get; set; }
    public required Label PowerText { get; set; }
    public required Layout Infos { get; set; }

    /// <summary>Shows the heroes of a lineup. If some were exchanged, their cards change softly.</summary>
    /// <param name="selected">Position that is marked.</param>
    public void SetData(LineupManager.KIND kind, int selected, Action<int> choose)
    {
        var lineups = LineupManager.Instance;
        HeroData?[] before = heroes;
        heroes = [.. Enumerable.Range(0, LineupManager.MEMBEM_MAX).Select(at => lineups.GetLineup(kind, at))];
        bool isExchange = Running && kind == shownKind && before.Length > 0 && !heroes.SequenceEqual(before);
        shownKind = kind;
        var picture = isExchange ? Interface.Get(Loop).Capture(Infos.Object) : null;
        LineupTitle.Text = Lang.MSG(kind.ToString());
        Infos.Show(heroes.Index().ToArray(), (cell, member) =>
        {
            var (row, (position, hero)) = (cell.Get<HeroPRT>()!, member);
            row.SetData(hero, withFace: true,
                isRest: kind == LineupManager.KIND.LEAGUE && hero != null && lineups.IsLeagueRest(hero.ID));
            row.SetClickAction(() => choose(position));
            if (position == selected) row.Selected();
            else row.Unselected();
        });
        if (picture != null) Afterimage.FadeInFrontOf(Infos.Object, picture);
        ShowPower(heroes.Sum(static hero => hero?.Power ?? 0), counts: isExchange);
    }

    /// <summary>Returns the position whose card is at a point of the screen; null if there is none.</summary>
    public int? PositionAt(Vector2 point)
    {
        if (!Running) return null;
        var cards = Infos.Object.Children;
        for (int i = 0; i < cards.Count; i++)
            if (cards[i].Get<Rect>()!.ScreenBox().Contains(point)) return i;
        return null;
    }

    /// <summary>Marks the card of a position.</summary>
    public void Mark(int position)
    {
        var cards = Infos.Object.Children;
        for (int i = 0; i < cards.Count; i++)
            if (i == position) cards[i].Get<HeroPRT>()!.Selected();
            else cards[i].Get<HeroPRT>()!.Unselected();
    }

    protected override void OnHide() => PowerText.Show(power, "#,##0");

    void ShowPower(int now, bool counts)
    {
        if (now == power && !counting.Ended) return;
        int from = power;
        power = now;
        counting.Stop();
        if (counts) counting = Start(Count());
        else Write(now);

        IEnumerator<Wait> Count()
        {
            yield return Wait.Over(CountSeconds, share => Write(float.Lerp(from, now, share)), Ease.Out, isReal: true);
        }

        void Write(float value) => PowerText.Show((int)MathF.Round(value), "#,##0");
    }
}
