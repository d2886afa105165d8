namespace Fablemarch.Game;

/// <summary>Writes into the label beside it what a weapon or a bookmark does, or how many a tab holds, where a screen is only to be looked at.</summary>
public sealed class ThingWords : Component
{
    public int Item { get; set; }

    public int Mod { get; set; }

    public string Tab { get; set; } = "";

    public int Count { get; set; }

    protected override void OnFirstFrame()
    {
        if (!UIDataManager.Instance.CheckInitSuccess()) UIDataManager.Instance.Init(); // Nobody has signed in here.
        string does = ItemScript.GET(Item)?.GetAbilityText(separation: false) ?? ModScript.GET(Mod)?.GetBuffStrings() ?? "";
        Object.Get<Label>()!.Text = Tab == "" ? does : $"{Lang.MSG(Tab)}\n({Count})";
    }
}
