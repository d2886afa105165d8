namespace Fablemarch.Lobby;

/// <summary>Shows how many mods of each rank the player has, or only an icon while he has none.</summary>
public sealed class ModCounts : Component
{
    public required SceneObject Icon { get; set; }
    public required Label ModTextNone { get; set; }
    public required Label ModTextRare { get; set; }
    public required Label ModTextLegendary { get; set; }
    public required Label ModTextSuper { get; set; }

    protected override void OnFrame()
    {
        bool hasAny = Show(ModTextNone, UIDefine.RANK.NONE) | Show(ModTextRare, UIDefine.RANK.RARE)
            | Show(ModTextLegendary, UIDefine.RANK.LEGENDARY) | Show(ModTextSuper, UIDefine.RANK.SUPER);
        Object.GetOrAdd<Group>().Alpha = hasAny ? 1 : 0;
        Icon.Active = !hasAny;
    }

    static bool Show(Label label, UIDefine.RANK rank)
    {
        int count = UserData.Instance.GetModRankCount((int)rank);
        label.Show(count);
        return count > 0;
    }
}
