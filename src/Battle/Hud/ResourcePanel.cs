namespace Fablemarch.Battle;

/// <summary>Panel that counts the gold, souls and stones gained in a battle. No battle uses it yet.</summary>
public sealed class ResourcePanel : Component
{
    const int GoldIndex = 0, SoulIndex = 1, StoneIndex = 2;
    const float FlashSeconds = 1; // Seconds for which the effect of a counter is visible when the counter increases.

    readonly int[] counts = new int[3];

    /// <summary>Labels for gold, souls and stones, in this order.</summary>
    public Label[] Counters { get; set; } = [];

    /// <summary>Effects for gold, souls and stones, in this order. They flash when the counter increases.</summary>
    public SceneObject[] itemEatEffacts { get; set; } = [];

    public void AddReSource(int type, int number)
    {
        int sort = type switch { 1 => GoldIndex, 2 => SoulIndex, 3 or 4 or 5 => StoneIndex, _ => -1 };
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
        yield return Wait.Seconds(FlashSeconds);
        itemEatEffacts[sort].Active = false;
    }

    protected override void OnShow() => Show();
}
