/*
 * Fills one row of Dazo's comparison, with the worn mod on one side and the recommended one on the
 * other. SetData first fills both sides through the static Show, and then sets the hints, which
 * depend on whether the slot is open, whether it is empty and whether a change is recommended.
 */
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Row that compares the mod in one slot with a better one.</summary>
public sealed class DazoRecommendListData : Screen
{
    public required SceneObject Now { get; set; }
    public required SceneObject Better { get; set; }
    public required SceneObject Arrow { get; set; }
    public required SceneObject NowModNone { get; set; }
    public required SceneObject SlotNotOpen { get; set; }
    public required Label SlotNotOpenText { get; set; }
    public required SceneObject SameMod { get; set; }
    public required SceneObject RecommendModNone { get; set; }

    public void SetData(ModAdvice.Row row, int number)
    {
        Show(Now, "NowMod", row.Now);
        Show(Better, "RecommendMod", row.Better);
        (NowModNone.Active, SlotNotOpen.Active) = (row.IsOpen && row.Now == null, !row.IsOpen);
        // The number counts from 0, so the row with number 2 names twice TechForPlace.
        SlotNotOpenText.Text = Lang.Format("MOD_RECOMMEND_NOT_OPEN_SLOT", number * EquipmentRules.TechForPlace);
        (Better.Active, Arrow.Active) = (row.IsOpen, row.IsChange);
        SameMod.Active = row.Better != null && !row.IsChange;
        RecommendModNone.Active = row.Better == null;
        // This must come after Show, which activates the description whenever there is a mod.
        if (SameMod.Active) Better.Part("RecommendModDesc").Active = false;
    }

    static void Show(SceneObject side, string part, ModScript? mod)
    {
        foreach (string name in (ReadOnlySpan<string>)[part, part + "Name", part + "Desc"])
            side.Find(name)!.Active = mod != null;
        // Without a mod, the three parts are already hidden and just keep their old content.
        if (mod == null) return;
        side.Get<Image>(part)!.Sprite = mod.GetImage();
        side.Part<Label>($"{part}Name/Label").Text = UIColor.OnDark(mod.GetNameWithColor());
        side.Part<Label>($"{part}Desc").Text = Lang.JoinLines(mod.GetBuffStrings());
    }
}
