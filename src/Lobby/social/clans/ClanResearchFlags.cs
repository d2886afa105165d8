namespace Fablemarch.Lobby;

/// <summary>The studies of a company as small flags. One that ends soon flutters, and a touch tells what it does.</summary>
static class ClanResearchFlags
{
    const int Some = 3;

    static readonly TimeSpan soon = TimeSpan.FromHours(1);

    /// <summary>Those of the player's own company, in two rows.</summary>
    public static void ShowOwn(SceneObject room) => Show(room, ClanData.Instance.passiveBuffs, ClanData.Instance.activeBuffs);

    public static void Show(SceneObject room, IReadOnlyList<int> passives, IReadOnlyList<ClanActiveBuff> actives)
    {
        Fill(room.Part("PassiveBuffs"), Known(passives.Select(id => (id, DateTime.MaxValue))));
        Fill(room.Part("ActiveBuffs"), Working(actives));
    }

    /// <summary>Those with an end first, as many as there is room for.</summary>
    public static void ShowSome(SceneObject row, IReadOnlyList<int> passives, IReadOnlyList<ClanActiveBuff> actives) =>
        Fill(row, [.. Working(actives).Concat(Known(passives.Select(id => (id, DateTime.MaxValue)))).Take(Some)]);

    static List<(ClanResearchScript Study, DateTime Ends)> Working(IReadOnlyList<ClanActiveBuff> actives) =>
        Known(actives.Select(one => (one.id, ClanData.EndOf(one))).Where(one => one.Item2 > ServerTime.Now));

    static List<(ClanResearchScript Study, DateTime Ends)> Known(IEnumerable<(int Id, DateTime Ends)> researches) =>
        [.. researches.Select(one => (ClanResearchScript.GET(one.Id)!, one.Ends)).Where(one => one.Item1 != null)];

    static void Fill(SceneObject row, List<(ClanResearchScript Study, DateTime Ends)> researches)
    {
        row.Active = researches.Count > 0;
        row.Get<Row>()!.Show(researches, (flag, one) =>
        {
            flag.Part<Image>("Icon").Sprite = one.Study.GetSprite();
            flag.Get<Button>()!.Tapped = () => flag.GetAbove<ClanView>()!.Explain(flag.Get<Rect>()!, one.Study);
            var wind = flag.Get<TweenPlayer>()!;
            bool isSoonOver = one.Ends - ServerTime.Now < soon;
            if (isSoonOver && wind.Ended) wind.Play("on");
            else if (!isSoonOver) wind.Reset();
        });
    }
}
