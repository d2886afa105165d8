/*
 * Presents the team of one tombstone and lets the player step through its equipment. Show takes
 * the tombstone, draws the figures and selects the first hero. Selecting a hero loads the item and
 * mods and then selects the first mod, so the explanation belongs to the hero just chosen. Taps on
 * a mod or the item only move the border and replace the explanation, using the hero remembered in
 * selectedHeroData.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Shows the heroes of the selected tombstone and their equipment. Tapping an item or mod explains it.
/// </summary>
public sealed class TombstoneLineupPanel : Screen
{
    /// <summary>
    /// Empty while no tombstone is selected, so that OnClickHeroButton returns at once for index 0
    /// and above.
    /// </summary>
    HeroInfo[] heroes = [];
    HeroData? selectedHeroData;

    public required SceneObject Lineup { get; set; }
    public required SceneObject HeroesPanel { get; set; }
    public required SceneObject SelectedHeroArrow { get; set; }
    public required SceneObject Carried { get; set; }
    public required UserBanner EnemyBanner { get; set; }
    public required Label SelectedHeroNameText { get; set; }
    public required Button Item { get; set; }
    public required SceneObject ItemSelectedBorder { get; set; }
    public required Label ItemRank { get; set; }
    public required SceneObject ModPanels { get; set; }
    public required SceneObject About { get; set; }
    public required SceneObject ItemModName { get; set; }
    public required Label ItemModDesc { get; set; }
    public required SceneObject ItemModNoDesc { get; set; }

    /// <summary>Shows the heroes of a tombstone.</summary>
    /// <param name="tombstone">Null if no tombstone is selected.</param>
    public void Show(TombstoneUser? tombstone)
    {
        heroes = tombstone?.hero_info ?? [];
        HeroesPanel.Active = tombstone != null;
        Carried.Active = tombstone != null;
        Lineup.Active = tombstone != null;
        if (tombstone == null) return;
        for (int i = 0; i < Lineup.Children.Count; i++)
        {
            // A place beyond the end of the array, or an entry without a positive id, gets null
            // instead of a hero.
            HeroFigureSetup.Show(Lineup.Children[i],
                i < heroes.Length && heroes[i].id > 0 ? new HeroData(heroes[i], isOwn: false) : null);
            HeroesPanel.Children[i].Active = i < heroes.Length;
        }
        EnemyBanner.SetDataByNickName(tombstone.nickname);
        OnClickHeroButton(0);
    }

    public void OnClickHeroButton(int index)
    {
        if (index >= heroes.Length) return;
        var hero = selectedHeroData = new HeroData(heroes[index], isOwn: false);
        var arrow = SelectedHeroArrow.Get<Rect>()!;
        // Only the horizontal offset follows the hero's button. The arrow keeps its own height.
        arrow.Offset = arrow.Offset with { X = HeroesPanel.Children[index].Get<Rect>()!.Offset.X };
        SelectedHeroNameText.Text = hero.UNIT_SCRIPT.name;
        // A hero without an item falls into the last case, like the ranks not listed, and gets the
        // normal cell.
        Item.Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(
            $"cell/{hero.Item?.Rank switch { UIDefine.RANK.RARE => "rare", UIDefine.RANK.LEGENDARY => "legendary", UIDefine.RANK.SUPER => "super", _ => "normal" }}");
        Item.Object.Part<Image>("Icon").Sprite = hero.Item?.GetImage();
        // The grade is written only from legendary rank upwards. The pattern also fails for a
        // missing item, which leaves the text empty.
        ItemRank.Text = hero.Item is { Rank: >= UIDefine.RANK.LEGENDARY } fine ? $"+{Digits.Text(fine.Grade)}" : "";
        for (int i = 0; i < ModPanels.Children.Count; i++)
        {
            // ModID needs an entry for each panel, since the panels set the number of rounds.
            var mod = ModScript.GET(hero.ModID[i]);
            ModPanels.Children[i].Active = mod != null;
            ModPanels.Children[i].Part<Image>("Mod").Sprite = mod?.GetImage();
        }
        // Selects the first place even if it holds no mod. Explain then shows the note for a
        // missing description.
        OnClickModButton(0);
    }

    public void OnClickModButton(int index)
    {
        MarkSelection(index);
        var mod = ModScript.GET(selectedHeroData?.ModID[index] ?? 0);
        Explain(mod?.GetNameWithColor(), mod?.GetBuffStrings());
    }

    public void OnClickItemButton()
    {
        MarkSelection(-1);
        Explain(selectedHeroData?.Item?.GetNameWithColor(), selectedHeroData?.Item?.GetAbilityText(separation: false));
    }

    protected override void OnCreate()
    {
        // One loop connects both rows of buttons, so HeroesPanel and ModPanels each need at least
        // as many children as Lineup.
        for (int i = 0; i < Lineup.Children.Count; i++)
        {
            // The handlers need a copy for each round. If they captured i, they would all use its
            // final value.
            int index = i;
            HeroesPanel.Children[i].Get<Button>()!.Tapped = () => OnClickHeroButton(index);
            ModPanels.Children[i].Get<Button>()!.Tapped = () => OnClickModButton(index);
        }
        Item.Tapped = OnClickItemButton;
    }

    /// <summary>Marks the piece of equipment that is described.</summary>
    /// <param name="mod">Position of the mod to mark, or -1 for the item.</param>
    void MarkSelection(int mod)
    {
        ItemSelectedBorder.Active = mod < 0;
        for (int i = 0; i < ModPanels.Children.Count; i++) ModPanels.Children[i].Part("Border").Active = i == mod;
    }

    /// <summary>
    /// The name alone decides whether the description or the note for an empty place is visible.
    /// Null texts become empty, so nothing remains from the previous selection.
    /// </summary>
    void Explain(string? name, string? about)
    {
        (About.Active, ItemModNoDesc.Active) = (name != null, name == null);
        ItemModName.Part<Label>("Label").Text = UIColor.OnDark(name ?? "");
        ItemModDesc.Text = about ?? "";
    }
}
