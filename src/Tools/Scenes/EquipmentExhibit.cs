/*
 * Fills a sample account with heroes, items and mods and opens the inventory for one of the two
 * kinds. Open must create the data first, since the view reads it from InitAction on. Taps from
 * the settings are then played one by one through Touch, which turns short names into rows, cells,
 * results or plain buttons.
 */
using Fablemarch.Rules;

namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the inventory of a sample player who has some equipment of each kind. The server's data
/// is simulated.
/// </summary>
public sealed class EquipmentExhibit : Exhibit
{
    public override string About =>
        "weapons or mods: of=Item or Mod, data=5 (for that hero) or 5,2 (his third bookmark), mod=101 (the first bookmark that all heroes carry), skin=8 (the costume that they wear), scroll=yes, tap=Tab3,Cell2,PathButton; tap=ToChips,DivisionButton1,Row0,Row0,Row1,Row2 selects four things to combine; tap=Knot260 shows hero 60 as the result, Knot0... a mod, Knot1... a weapon";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        ScreensExhibit.LoadSampleAccount();
        short worn = (short)settings.Number("mod", 101);
        int skin = (int)settings.Number("skin");
        // Gives all heroes the same ranks, costume and first bookmark, and their own default item,
        // so that worn things appear as well as spare ones.
        var heroes = StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO).Select(unit =>
            new HeroInfo { id = unit.id, r = 38, t = 35, i = unit.default_item, m0 = worn, m1 = 33, skin = skin });
        HeroData.INIT([.. heroes], new HeroWorkInfo());
        var user = UserData.Instance;
        // Amounts follow from the id, so they are the same in each run: item 4 comes 5 times,
        // while multiples of 3 are missing.
        foreach (var item in ItemScript.GET_LIST())
            if (item.ID % 3 != 0) user.IncItem(item.ID, 1 + item.ID % 7);
        // Multiples of 4 are missing here; mod 101 comes twice.
        foreach (var mod in ModScript.GET_LIST())
            if (mod.ID % 4 != 0) user.IncMod(mod.ID, 1 + mod.ID % 5);
        if (UIPopupManager.GET_TRANSFORM() == null) Resources.Load<SceneObject>("lobby/ui/popups")!.Copy();
        var frame = new SceneObject("Things").Add<SampleScreen>();
        string of = settings.Text("of", "Item");
        // Checked before use, because the text becomes part of the name of the template to load.
        if (of is not ("Item" or "Mod")) throw settings.Refuse("of", "it should be Item or Mod");
        var view = Resources.Load<SceneObject>($"{of}View")!.Copy(frame.Object).Get<EquipmentView>()!;
        if (settings.Numbers("data").Length > 1 && of == "Item") // The screen could not read the second number.
            throw settings.Refuse("data", "it should be one hero, such as 5");
        view.InitAction(settings.Text("data"));
        var taps = new Queue<string>(settings.Text("tap").Split(',', StringSplitOptions.RemoveEmptyEntries));
        // The sine is scaled to the range 0 to 1, so the list glides between its two ends.
        if (settings.Text("scroll") != "")
            view.Every(1 / 60f,
                () => view.Shown.View.Area.RelativeOffset = new(0, 0.5f + MathF.Sin((float)view.Clock.Now) / 2));
        // Taps are spaced out to let the screen react to one before the next. An empty queue does
        // nothing.
        view.Every(0.3f, () => { if (taps.TryDequeue(out string? button)) Touch(loop, view, button); }, first: 0.5f);
    }

    /// <summary>
    /// The prefix chooses the target. Row and Knot read one digit, so Row2 is row 2 and Knot260 is
    /// kind 2 with id 60; Cell reads the whole rest as a number. Other text is clicked as a
    /// button's name.
    /// </summary>
    static void Touch(Loop loop, EquipmentView view, string button)
    {
        if (button.StartsWith("Row", StringComparison.Ordinal))
            loop.Scenes.Get<MixManager>()!.SourceScroll.RowOf(button[3] - '0')!.Part<Button>("Add").Tap();
        else if (button.StartsWith("Knot", StringComparison.Ordinal))
            loop.Scenes.Get<ToChipMixPopup>()!.ResultPanel.SetData((MixRules.Kind)(button[4] - '0'),
                int.Parse(button.AsSpan(5)));
        else if (button.StartsWith("Cell", StringComparison.Ordinal))
            view.Shown.View.RowOf(int.Parse(button.AsSpan(4)))!.Part<Button>("Thing").Tap();
        else Interface.Get(loop).Click(button);
    }
}
