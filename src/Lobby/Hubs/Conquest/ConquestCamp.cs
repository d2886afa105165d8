namespace Fablemarch.Lobby;

/// <summary>
/// 3D scene of the conquest screen: the party's heroes at a campfire, or the map with a candle that shows the remaining
/// time.
/// </summary>
public sealed class ConquestCamp : Component
{
    const float UnrollSeconds = 0.9f; // Seconds in which the map is unrolled.
    const float ShortestCandle = 0.12f; // Height of the candle when no time is left, as a share of its full height.
    const float FlamePathLength = 2.3f; // Distance by which the flame sinks when the height of the candle changes by 1.

    static readonly (Vector3 At, Vector3 Turn) overFire = (new(0, 4.6f, -14), new(12, 0, 0)),
        overMap = (new(0, 15.4f, -13.2f), new(49.5f, 0, 0));

    Coroutine unroll;
    float candleHeight, flameAt;

    /// <summary>
    /// Whether the animation that opens the map is still running. The screen shows the stages on the map only
    /// afterwards.
    /// </summary>
    public bool IsUnrolling { get; private set; }

    public required SceneObject Eye { get; set; }
    public required SceneObject Room { get; set; }
    public required SceneObject People { get; set; }
    public required SceneObject Map { get; set; }
    public required SceneObject Candle { get; set; }
    public required SceneObject Flame { get; set; }

    /// <summary>Shows one hero of each party member at the campfire.</summary>
    /// <param name="faces">Figures of these heroes, from <see cref="ChooseFaces"/>.</param>
    public void ShowMembers(IReadOnlyList<PartyUserData> members, IReadOnlyList<string?> faces)
    {
        for (int i = 0; i < People.Children.Count; i++)
        {
            var stool = People.Children[i];
            if (faces.ElementAtOrDefault(i) is not { } face)
            {
                stool.Active = false;
                continue;
            }
            var member = members[i];
            int place = Array.IndexOf(member.Faces, face);
            HeroFigureSetup.Show(stool, member.nickname, member.line_up[place],
                member.line_up_skin.ElementAtOrDefault(place));
        }
    }

    /// <summary>
    /// Chooses one hero of each party member, and avoids choosing the same hero twice. Returns the names of their
    /// figures, null for a member without heroes.
    /// </summary>
    public static IReadOnlyList<string?> ChooseFaces(IReadOnlyList<PartyUserData> members)
    {
        List<string?> chosen = [];
        foreach (var member in members)
        {
            var figures = member.Faces.OfType<string>();
            chosen.Add(figures.FirstOrDefault(figure => !chosen.Contains(figure)) ?? figures.FirstOrDefault());
        }
        return chosen;
    }

    /// <summary>Shows the map or the campfire.</summary>
    /// <param name="unrolls">Whether to animate how the map opens.</param>
    public void Show(bool isMap, bool unrolls)
    {
        unroll.Stop();
        IsUnrolling = unrolls;
        (Map.Active, Room.Active) = (isMap, !isMap);
        SetView(isMap ? overMap : overFire);
        Map.Transform.LocalScale = Vector3.One;
        if (unrolls) unroll = Start(UnrollMap());
    }

    /// <summary>Shows how much of the candle is left.</summary>
    /// <param name="share">Part of the conquest's time that is left, from 0 to 1.</param>
    public void ShowTimeLeft(float share)
    {
        if (candleHeight == 0)
            (candleHeight, flameAt) = (Candle.Transform.LocalScale.Y, Flame.Transform.LocalPosition.Y);
        float height = candleHeight * (ShortestCandle + (1 - ShortestCandle) * share);
        Candle.Transform.LocalScale = Candle.Transform.LocalScale with { Y = height };
        Flame.Transform.LocalPosition =
            Flame.Transform.LocalPosition with { Y = flameAt - FlamePathLength * (candleHeight - height) };
        Flame.Active = share > 0;
    }

    void SetView((Vector3 At, Vector3 Turn) from) => (Eye.Transform.LocalPosition, Eye.Transform.LocalEuler) = from;

    IEnumerator<Wait> UnrollMap()
    {
        yield return Wait.Over(UnrollSeconds,
            share => Map.Transform.LocalScale = new(float.Lerp(0.05f, 1, share), 1, 1), Ease.Out);
        IsUnrolling = false;
    }
}
