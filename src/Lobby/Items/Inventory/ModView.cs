/*
 * Lists owned mods by tab and, if opened for a hero, puts the selected one into one of his slots.
 * Read takes the hero and the slot from the string that BuildInitData makes. The slot is kept in
 * EquipPanel.EquipIndex, which Turn and EquipPanel.Next change, and Tell redraws the details from
 * it. OnFrame compares the hero's mods with a copy, so changes made elsewhere also reach the
 * screen.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// List of the player's mods. If it was opened for a hero, it stays open after a change, so that the player can fill
/// all slots.
/// </summary>
public sealed class ModView() : EquipmentView(RecordManager.Kind.Mod)
{
    /// <summary>
    /// The hero's mods as last drawn. Read fills it, so that OnFrame doesn't take the first frame
    /// for a change.
    /// </summary>
    readonly int[] seen = new int[HeroData.MOD_MAX];

    public required ModDetail ModDetail { get; set; }
    public required ModEquipPanel EquipPanel { get; set; }

    protected override int Divisions => (int)BuffScript.DIVISION.MAX;

    protected override IReadOnlyList<InventoryTab> Tabs =>
    [
        News,
        new("BLUEPRINT", UserData.Instance.GetModCountForSuper, () => ModScript.GET_SUPERS(sort: true).Where(IsOwn)),
        .. Enumerable.Range(0, Divisions).Select(TabOf),
    ];

    InventoryTab TabOf(int division) =>
        new($"BUFF_DIVISION_{division}", () => UserData.Instance.GetModCount(division),
            () => ModScript.GET_DIVISIONS((BuffScript.DIVISION)division, sort: true).Where(IsOwn));

    public static string BuildInitData(int heroId, int modIndex) => $"{heroId},{modIndex}";

    public void OnClickRecommendView() => DazoRecommendPopup.SHOW_RECOMMEND(Hero!.ID);

    public override void OnClickEquip()
    {
        // The slot is remembered now, because the player can turn to another one before the
        // request is answered.
        var (hero, place) = (Hero!, EquipPanel.EquipIndex);
        if (ModScript.GET(Chosen) is not { } mod || hero.ModID[place] == mod.ID
            || !UserData.Instance.GetModCount(mod.ID, out int count))
        {
            return;
        }
        if (!ModScript.IsEnableEquip(mod.Rank, hero, place))
        {
            PopupMessage.MSG(null, "", Lang.MSG("INVALID_SUPER_MOD"), modal: true, null);
            return;
        }
        // The last copy of a super mod gets its own question, under the same condition as the copy
        // price in ModEquipPanel; with two copies the usual one is asked.
        string question = mod.Rank == UIDefine.RANK.SUPER && count == 1 ? "MOD_EQUIP_SUPER" : "MOD_EQUIP_DESC1";
        // A mod that is replaced is lost.
        string warning = Lang.MSG(hero.ModID[place] > 0 ? "MOD_EQUIP_DESC2" : "MOD_EQUIP_STAYS");
        if (!new ModSuitability(hero.UNIT_SCRIPT).Helps(mod))
            warning = $"{Lang.Format("MOD_EQUIP_USELESS", hero.GetName())}\n{warning}";
        Give("MOD_EQUIP_TITLE", Lang.Format(question, mod.GetNameWithColor()), warning,
            answered => hero.RequestEquipMod(place, mod.ID, WhileAlive(answered)), () =>
        {
            // The sound plays even if the player has moved on, but the selection then stays where
            // he put it.
            SoundManager.instance.PlayUISound(SoundManager.UISound.mod_mount);
            // The player has selected another slot meanwhile.
            if (Hero != hero || EquipPanel.EquipIndex != place) return;
            EquipPanel.Next();
            Tell();
        });
    }

    protected override HeroData? Read(string data)
    {
        int[] said = UIDefine.CONVERT_STRING_TO_INT_ARR(data);
        // "7,2" means hero 7 and slot 2; if the second number is missing, slot 0 is selected.
        EquipPanel.EquipIndex = said.ElementAtOrDefault(1);
        var hero = HeroData.GET(said[0]);
        hero?.ModID.CopyTo(seen, 0);
        return hero;
    }

    /// <summary>
    /// The pattern doesn't match null, so the result is null if no hero is found for the mod.
    /// </summary>
    protected override string? FindReceiver(int thing) =>
        EquipmentAdvice.BestHeroFor(ModScript.GET(thing)!) is var (hero, place) ? BuildInitData(hero.ID, place) : null;

    protected override bool HelpsSomebody(int thing) =>
        ModScript.GET(thing) is { } mod && EquipmentAdvice.BestHeroFor(mod) is var (hero, place)
        && new ModSuitability(hero.UNIT_SCRIPT).IsBetter(mod, ModScript.GET(hero.ModID[place]));

    protected override List<int> Sort(List<int> things) => ModScript.Sort(things);

    protected override void Fill(SceneObject cell, int thing) =>
        cell.Part<ModPanel>("Thing").SetData(ModPanel.TYPE.WITH_COUNT, thing, isForEquip: Hero != null);

    protected override void Tell()
    {
        if (Hero != null) EquipPanel.SetData(Hero, ModScript.GET(Chosen), Turn);
        else ModDetail.SetData(Chosen);
    }

    /// <summary>Redraws the view when the hero's mods have changed, because Dazo's popup changes them, too.</summary>
    protected override void OnFrame()
    {
        // Runs each frame, so it returns early unless a slot differs. The copy is renewed first,
        // so one change causes one redraw.
        if (Hero is not { } hero || hero.ModID.AsSpan().SequenceEqual(seen)) return;
        hero.ModID.CopyTo(seen, 0);
        Shown.Recount();
        LeaveEmptyTab();
        Tell();
    }

    protected override bool IsOwn(int thing) => UserData.Instance.GetModCount(thing, out _);

    /// <summary>Selects another mod slot.</summary>
    void Turn(int place)
    {
        // Set before Tell, because EquipPanel.SetData reads the index to find the worn mod.
        EquipPanel.EquipIndex = place;
        Tell();
    }
}
