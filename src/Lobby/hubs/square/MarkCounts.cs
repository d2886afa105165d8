/*
 * Writes the player's bookmark counts into four labels, one for each rank. They are read again on
 * each frame, so a bookmark won or spent shows up without any event.
 */
namespace Fablemarch.Lobby;

/// <summary>How many bookmarks of each rarity the player has.</summary>
public sealed class MarkCounts : Component
{
    public required Label ModTextNone { get; set; }
    public required Label ModTextRare { get; set; }
    public required Label ModTextLegendary { get; set; }
    public required Label ModTextSuper { get; set; }

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        // GetModRankCount takes the rank as a number, hence the casts.
        ModTextNone.Show(user.GetModRankCount((int)UIDefine.RANK.NONE));
        ModTextRare.Show(user.GetModRankCount((int)UIDefine.RANK.RARE));
        ModTextLegendary.Show(user.GetModRankCount((int)UIDefine.RANK.LEGENDARY));
        ModTextSuper.Show(user.GetModRankCount((int)UIDefine.RANK.SUPER));
    }
}
