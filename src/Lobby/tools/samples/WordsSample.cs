namespace Fablemarch.Lobby;

/// <summary>Writes into the label beside it what the real screen will write there, where a screen is only to be looked at.</summary>
public sealed class WordsSample : Component
{
    /// <summary>A weapon or a bookmark: what it does.</summary>
    public int Item { get; set; }

    public int Mod { get; set; }

    /// <summary>The name of a tab, with how many it holds below.</summary>
    public string Tab { get; set; } = "";

    /// <summary>A goal, so many times or with these heroes.</summary>
    public string Goal { get; set; } = "";

    public int Count { get; set; }

    public List<int> Heroes { get; set; } = [];

    protected override void OnFirstFrame()
    {
        Object.Get<Label>()!.Text = this switch
        {
            { Tab: not "" } => $"{Lang.MSG(Tab)}\n({Count})",
            { Goal: not "", Heroes: [var one, var other] } => Lang.FILLED(Goal, StageUnitScript.GET(one)!.name, StageUnitScript.GET(other)!.name),
            { Goal: not "" } => UIDefine.TEXT_WITH_COUNT(Lang.MSG(Goal), Count),
            _ => ItemScript.GET(Item)?.GetAbilityText(separation: false) ?? ModScript.GET(Mod)?.GetBuffStrings() ?? "",
        };
    }
}
