namespace Fablemarch.Lobby;

/// <summary>
/// Shows the research of a clan as small flags. A flag flutters if its effect ends soon; a touch explains it.
/// </summary>
static class ClanResearchFlags
{
    const int ShownFlags = 3; // Highest number of flags in a row: one for each research that is in effect.

    static readonly TimeSpan SoonOver = TimeSpan.FromHours(1); // A flag moves if its research ends within this time.

    /// <summary>Shows the research of the player's own clan, in two rows.</summary>
    public static void ShowOwn(SceneObject page) =>
        Show(page, ClanData.Instance.passiveBuffs, ClanData.Instance.activeBuffs);

    public static void Show(SceneObject page, IReadOnlyList<int> passives, IReadOnlyList<ClanActiveBuff> actives)
    {
        Fill(page.Part("PassiveBuffs"), Known(passives.Select(id => (id, DateTime.MaxValue))));
        Fill(page.Part("ActiveBuffs"), Working(actives));
    }

    /// <summary>Shows as many flags as there is room for, beginning with those whose effect ends.</summary>
    public static void ShowSome(SceneObject row, IReadOnlyList<int> passives, IReadOnlyList<ClanActiveBuff> actives) =>
        Fill(row, [.. Working(actives).Concat(Known(passives.Select(id => (id, DateTime.MaxValue)))).Take(ShownFlags)]);

    /// <summary>Returns the temporary researches that are active, with their ends.</summary>
    static List<(ClanResearchScript Script, DateTime Ends)> Working(IReadOnlyList<ClanActiveBuff> actives) =>
        Known(actives.Select(buff => (buff.id, ClanData.EndOf(buff))).Where(one => one.Item2 > ServerTime.Now));

    /// <summary>Returns the researches that the game knows, with their ends.</summary>
    static List<(ClanResearchScript Script, DateTime Ends)> Known(IEnumerable<(int Id, DateTime Ends)> researches) =>
        [.. researches.Select(one => (ClanResearchScript.GET(one.Id)!, one.Ends)).Where(one => one.Item1 != null)];

    static void Fill(SceneObject row, List<(ClanResearchScript Script, DateTime Ends)> researches)
    {
        row.Active = researches.Count > 0;
        row.Get<Row>()!.Show(researches, (flag, one) =>
        {
            flag.Part<Image>("Icon").Sprite = one.Script.GetSprite();
            flag.Get<Button>()!.Tapped = () =>
                flag.GetAbove<ClanView>()!.Explain(flag.Get<Rect>()!, one.Script.Name, one.Script.GetDesc());
            var wind = flag.Get<TweenPlayer>()!;
            bool isSoonOver = one.Ends - ServerTime.Now < SoonOver;
            if (isSoonOver && wind.Ended) wind.Play("on");
            else if (!isSoonOver) wind.Reset();
        });
    }
}
