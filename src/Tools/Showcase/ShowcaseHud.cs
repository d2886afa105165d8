/*
 * Keeps the display in step with the fighters of the running demo battle. Show sets it up: it
 * fills the hero slots, prepares damage numbers and gives a bar to each fighter among the view's
 * figures. After that, OnLate copies health, charge and position from the fighters to the display,
 * while damage numbers are driven by each fighter's Hurt event. Pause and Hurry both act on
 * Clock.Scale.
 */
namespace Fablemarch.Tools;

/// <summary>
/// Display of the showcase's demo battle: a slot for each hero, health bars over all heads, rising damage numbers,
/// pause and speed.
/// </summary>
public sealed class ShowcaseHud : Screen
{
    const int NumbersAtOnce = 16; // Number of damage numbers that are created in advance.

    readonly List<(ShowcaseFighter Fighter, Rect Bar)> bars = [];
    List<ShowcaseFighter> heroes = [];
    double begun;

    public Row? Slots { get; set; }
    public SceneObject? Bars { get; set; }
    public SceneObject? Numbers { get; set; }
    public Label? Time { get; set; }
    public Label? Pace { get; set; }
    public SceneObject? Paused { get; set; }

    /// <summary>
    /// The list is kept, not copied. OnLate pairs it with the slots by index, so its order and
    /// length must stay as they are.
    /// </summary>
    public void Show(List<ShowcaseFighter> team)
    {
        heroes = team;
        begun = Clock.Now;
        Slots!.Show(team, ShowSlot);
        for (int i = 0; i < NumbersAtOnce; i++) Numbers!.Children[0].Copy(Numbers).Prewarm();
        foreach (var figure in Loop.View.Figures)
            if (figure.Object.Get<ShowcaseFighter>() is { } fighter) Follow(fighter);
    }

    public void Pause()
    {
        Clock.Scale = Clock.Scale > 0 ? 0 : 1;
        Paused!.Active = Clock.Scale == 0;
    }

    public void Hurry()
    {
        // A scale of 0 or 1 becomes 2, and 2 becomes 1. The clock runs in either case, so the
        // pause sign is hidden.
        Clock.Scale = Clock.Scale > 1 ? 1 : 2;
        Paused!.Active = false;
        Pace!.Text = $"×{Clock.Scale}";
    }

    protected override void OnLate()
    {
        int seconds = (int)(Clock.Now - begun);
        // Minutes are moved two digits to the left for the format to split off: 75 seconds give 1
        // * 100 + 15 = 115, shown as 1:15.
        Time!.Show(seconds / 60 * 100 + seconds % 60, "0:00");
        for (int i = 0; i < heroes.Count; i++) Refresh(Slots!.Object.Children[i], heroes[i]);
        foreach (var (fighter, bar) in bars)
        {
            bar.Object.Active = fighter.Standing;
            // Without a screen position, the bar keeps its last place and fill.
            if (!fighter.Standing || Interface.FromWorld(fighter.Crown) is not { } at) continue;
            bar.Offset = at + new Vector2(0, 10);
            bar.Object.Part<Image>("Fill").Amount = fighter.Health;
        }
    }

    void ShowSlot(SceneObject slot, ShowcaseFighter hero)
    {
        slot.Part<Portrait>("Cell/Face").Figure = hero.Object.Name;
        slot.Part<Label>("Name").Key = hero.Title;
        for (int i = 0; i < hero.Charge.Length; i++)
        {
            // Each handler needs its own copy. They would all share i, which equals Charge.Length
            // after the loop.
            int skill = i;
            slot.Part<Button>($"Skill{i}").Tapped = () => hero.Use(skill);
        }
    }

    static void Refresh(SceneObject slot, ShowcaseFighter hero)
    {
        slot.Part<Image>("Health/Fill").Amount = hero.Health;
        slot.Part<Image>("Cell/Face").Grey = !hero.Standing;
        // The cover is the part still missing: a charge of 0.25 leaves 0.75 covered.
        slot.Part<Image>("Skill0/Cover").Amount = 1 - hero.Charge[0];
        slot.Part<Image>("Skill1/Cover").Amount = 1 - hero.Charge[1];
        slot.Part("Skill0/Ready").Active = hero.Charge[0] >= 1;
        slot.Part("Skill1/Ready").Active = hero.Charge[1] >= 1;
    }

    void Follow(ShowcaseFighter fighter)
    {
        // The first two children are the patterns, so they must stay ahead of the copies.
        var pattern = Bars!.Children[fighter.Left ? 0 : 1];
        var bar = pattern.Copy(Bars);
        bar.Active = true;
        bars.Add((fighter, bar.Get<Rect>()!));
        fighter.Hurt += Fly;
    }

    /// <summary>Shows a number that rises from a wounded fighter. Numbers that have faded are reused.</summary>
    void Fly(ShowcaseFighter fighter, float wound, bool heavy)
    {
        if (Interface.FromWorld(fighter.Crown) is not { } at) return;
        // If no number is free, a further copy joins the pool, which can so outgrow NumbersAtOnce.
        var number = FindFreeNumber() ?? Numbers!.Children[0].Copy(Numbers);
        number.Active = true;
        number.Get<Rect>()!.Offset = at + new Vector2(0, 26);
        var label = number.Part<Label>("Text");
        label.Show((int)(wound * 4000), "#,##0");
        (label.Size, label.Color) = heavy
            ? (42, Interface.Palette["legendary"])
            : (27, Interface.Palette[fighter.Left ? "redL" : "cream"]);
        number.Get<TweenPlayer>()!.Play("on");
    }

    SceneObject? FindFreeNumber()
    {
        // Child 0 is the pattern for the copies, so it is never handed out.
        for (int i = 1; i < Numbers!.Children.Count; i++)
            if (Numbers.Children[i].Get<TweenPlayer>()!.Ended) return Numbers.Children[i];
        return null;
    }
}
