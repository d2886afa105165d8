namespace Fablemarch.Battle;

/// <summary>Widget for one reward. It glows if one of the player's heroes could use the reward.</summary>
public sealed class ResultRow : Widget
{
    Color glow;

    public ResultUIManager.Reward Reward { get; set; }

    /// <summary>Label with the amount. Null for items and mods, whose panels show their names.</summary>
    public Label? Text { get; set; }

    public Image? Glow { get; set; }

    public ResultRow With(string text)
    {
        Text!.Text = text;
        return this;
    }

    /// <summary>Sets the colour in which the row will glow.</summary>
    /// <param name="rank">Rank of a thing that would improve a hero; NONE if no hero needs it.</param>
    public ResultRow With(UIDefine.RANK rank)
    {
        glow = rank == UIDefine.RANK.NONE ? Color.None : UIDefine.GET_RANK_COLOR(rank, 1);
        return this;
    }

    public void ShowGlow()
    {
        if (Glow == null || glow == Color.None) return;
        (Glow.Color, Glow.Object.Active) = (glow, true);
    }
}
