namespace Fablemarch.Battle;

/// <summary>Counts gold, stones and souls that a fight gives. Nothing in a battle feeds it yet, so it stands only where it can be looked at.</summary>
public sealed class ResourcePanel : Component
{
    const int Gold = 0, Soul = 1, Stone = 2;
    const float Flash = 1;

    readonly int[] counts = new int[3];

    /// <summary>Gold, souls and stones.</summary>
    public Label[] Counters { get; set; } = [];

    /// <summary>In the same order: what flashes when something comes in.</summary>
    public SceneObject[] itemEatEffacts { get; set; } = [];

    public void AddReSource(int type, int number)
    {
        int sort = type switch { 1 => Gold, 2 => Soul, 3 or 4 or 5 => Stone, _ => -1 };
        if (sort < 0) return;
        counts[sort] += number;
        Show();
        Start(EatBlink(sort));
    }

    public void Show()
    {
        for (int i = 0; i < counts.Length; i++) Counters[i].Show(counts[i], Notation.Times);
    }

    public IEnumerator<Wait> EatBlink(int sort)
    {
        itemEatEffacts[sort].Active = true;
        yield return Wait.Seconds(Flash);
        itemEatEffacts[sort].Active = false;
    }

    protected override void OnShow() => Show();
}
