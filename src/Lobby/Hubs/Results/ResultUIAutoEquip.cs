/*
 * Walks the player through equipping the heroes of a lost battle, one hero at a time. InitUI
 * starts a loop: SetSelectUnitPage picks out the heroes who would still gain, SelectUnit lists
 * what one of them would get and give up, and Equip sends the requests and leads back to the first
 * step by its Ok button. The loop ends when nobody gains any more or the player closes the panel,
 * and both ways run the callback done.
 */
namespace Fablemarch.Lobby;

/// <summary>Panel after a defeat that equips heroes with the best of the player's items and mods.</summary>
public sealed class ResultUIAutoEquip : RewardEquipPanel
{
    IReadOnlyList<HeroData> heroes = [];
    Action done = () => { };
    /// <summary>
    /// True from the start of Equip until its last answer. Meanwhile the panel can't be closed by a
    /// tap, and no second Equip can start.
    /// </summary>
    bool isRequestEquip;

    /// <summary>Panel that tells how the advised equipment would change the selected hero.</summary>
    public required SceneObject Changes { get; set; }
    public required Label Abilities { get; set; }
    public required Label Effects { get; set; }

    /// <summary>Opens the panel that equips heroes with better things.</summary>
    /// <param name="done">Called when the player closes the panel.</param>
    public void InitUI(IReadOnlyList<HeroData> heroes, Action done)
    {
        this.heroes = heroes;
        this.done = done;
        Object.Active = true;
        SetSelectUnitPage();
    }

    public void OnClickClose()
    {
        if (isRequestEquip) return;
        Object.Active = false;
        done();
    }

    /// <summary>
    /// A flag left set by an interrupted Equip would make OnClickClose ignore taps when the panel
    /// opens again.
    /// </summary>
    protected override void OnHide() => isRequestEquip = false;

    /// <summary>Lets the player select one of the heroes who need other equipment, if there are several.</summary>
    void SetSelectUnitPage()
    {
        // Evaluated anew on each visit, so a hero who has just got everything drops out of the
        // list.
        HeroData[] gaining = [.. heroes.Where(EquipmentAdvice.WouldImprove)];
        if (gaining is [var only])
        {
            SelectUnit(only);
            return;
        }
        EquipIconPanel.Active = Changes.Active = false;
        ShowWay("", null);
        ShowHeroes(gaining, (hero, _) => SelectUnit(hero));
        // With nobody left, the panel closes itself and calls done. This needs isRequestEquip to
        // be false already.
        if (gaining.Length > 0) Talk("DAZO_ADIVICE_TITLE_0", "DAZO_ADVICE_TO_MOD_ITEM_EQUIP_0");
        else OnClickClose();
    }

    /// <summary>
    /// Needs a hero with an advised item or at least one mod, because without an item the picture
    /// comes from mods[0].
    /// </summary>
    void SelectUnit(HeroData hero)
    {
        var (item, mods) = (EquipmentAdvice.Item(hero), EquipmentAdvice.Mods(hero));
        List<string> changes = [];
        if (item != null) changes.Add(Change(item.GetNameWithColor(), hero.Item?.GetNameWithColor()));
        foreach (var (place, mod) in mods)
            changes.Add(Change(mod.GetNameWithColor(), ModScript.GET(hero.ModID[place])?.GetNameWithColor()));
        // Something is lost if an item takes the place of another, or a mod goes to a place whose
        // ModID isn't 0. A hero without an item who gets one, and a mod for an empty place, loses
        // nothing.
        bool isLossy = item != null && hero.Item != null || mods.Exists(one => hero.ModID[one.Place] != 0);
        string advice = mods.Count > 0 ? "DAZO_ADVICE_EQUIP_STAYS" : "DAZO_ADVICE_TO_MOD_ITEM_EQUIP_1";
        Talk("DAZO_ADIVICE_TITLE_1", isLossy ? "DAZO_ADVICE_EQUIP_LOSES" : advice);
        ShowThing(item?.GetImage() ?? mods[0].Mod.GetImage(), hero.GetName(), string.Join('\n', changes));
        ShowHeroes([hero], null);
        Changes.Active = true;
        Abilities.Text = item == null ? Lang.MSG("CHANGE_NONE") : EquipmentChange.Abilities(hero, item);
        Effects.Text = mods.Count == 0 ? Lang.MSG("CHANGE_NONE") : UIColor.OnDark(EquipmentChange.Effects(hero, mods));
        ShowWay("WEAR_THESE", () =>
        {
            if (!isRequestEquip) Start(Equip(hero, item, mods));
        });
    }

    static string Change(string better, string? before) =>
        UIColor.OnDark(
            $"<color=greenL>+</color> {better}"
                + (before == null ? "" : $"  <color=stone>({before}<color=stone>)</color></color>"));

    /// <summary>
    /// Equips a hero with an item and mods, one after another. If the server refuses one, a message says so, and the
    /// others follow.
    /// </summary>
    IEnumerator<Wait> Equip(HeroData hero, ItemScript? item, List<(int Place, ModScript Mod)> mods)
    {
        (isRequestEquip, Changes.Active) = (true, false);
        ShowWay("", null);
        var outcome = new List<string>();
        var worn = new List<int>();
        bool? answer = null;
        if (item != null)
        {
            hero.RequestEquipItem(item.ID, WhileAlive((bool isWorn) => answer = isWorn));
            yield return Wait.Until(() => answer != null);
            outcome.Add(Outcome(item.GetNameWithColor(), answer == true));
        }
        // Taken before the loop, which overwrites answer. It is 0 if the item was refused, and
        // also if none was advised, since answer is then still null.
        int wornItem = answer == true ? item!.ID : 0;
        foreach (var (place, mod) in mods)
        {
            // Without this reset, the wait below would end at once with the answer to the previous
            // request.
            answer = null;
            hero.RequestEquipMod(place, mod.ID, WhileAlive((bool isWorn) => answer = isWorn));
            yield return Wait.Until(() => answer != null);
            outcome.Add(Outcome(mod.GetNameWithColor(), answer == true));
            if (answer == true) worn.Add(mod.ID);
        }
        isRequestEquip = false;
        Result.RemoveRewardAfterEquip(wornItem, worn);
        // Only an accepted item makes the face be drawn again; mods alone leave it as it is.
        if (wornItem > 0) ShowLook(EquipHeroSelectButtons.Object.Children[0], hero);
        if (wornItem > 0 || worn.Count > 0) Talk("DAZO_ADIVICE_TITLE_2", "DAZO_ADVICE_TO_MOD_ITEM_EQUIP_2");
        EquipDetailDesc.Text = string.Join('\n', outcome);
        ShowWay("Ok", SetSelectUnitPage);
    }

    static string Outcome(string name, bool isWorn) =>
        UIColor.OnDark(
            isWorn ? $"<color=greenL>+</color> {name}" : $"{name} <color=redL>{Lang.MSG("NOT_WORN")}</color>");
}
