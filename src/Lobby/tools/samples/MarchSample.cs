/*
 * Shows item 2013 on the reward panel of a battle's result, with four heroes to choose from for
 * it. On the first frame it looks for the panel and does nothing where the screen has none; once
 * the panel is found, its parts must all be there.
 */
namespace Fablemarch.Lobby;

/// <summary>Fills the screens that follow a battle, to look at them.</summary>
public sealed class MarchSample : Component
{
    protected override void OnFirstFrame()
    {
        if (Object.Find("ResultUIRewardDetail/EquipPanel") is { } gift) Give(gift);
    }

    static void Give(SceneObject panel)
    {
        var item = ItemScript.GET(2013)!;
        panel.Get<Image>("EquipIconPanel/EquipDetailIcon")!.Sprite = item.GetImage();
        panel.Get<Label>("EquipIconPanel/EquipDetailIconText")!.Text = item.GetNameWithColor();
        panel.Get<Label>("EquipIconPanel/EquipDetailDesc")!.Text = item.GetAbilityText(separation: false);
        panel.Get<Layout>("EquipHeroSelectButtons")!.Show(["verdandi", "quixote", "joan", "siegfried"], (cell, hero) =>
        {
            cell.Get<Portrait>("Face")!.Figure = hero;
            cell.Get<Label>("NameBack/Name")!.Text = StageUnitScript.GET(hero)!.name;
        });
    }
}
