namespace Fablemarch.Battle;

/// <summary>One reward on the result. It appears, and then glows if a hero could use it.</summary>
public sealed class ResultRow : Widget
{
    Color glow;

    public ResultUIManager.Reward Reward { get; set; }

    /// <summary>Things that have names need none.</summary>
    public Label? Text { get; set; }

    public Image? Glow { get; set; }

    public ResultRow With(string text)
    {
        Text!.Text = text;
        return this;
    }

    /// <param name="rank">Of a thing that would improve a hero; none for what nobody needs.</param>
    public ResultRow With(UIDefine.RANK rank)
    {
        glow = rank == UIDefine.RANK.NONE ? Color.None : UIDefine.GET_RANK_COLOR(rank, 1);
        return this;
    }

    public void Praise()
    {
        if (Glow == null || glow == Color.None) return;
        (Glow.Color, Glow.Object.Active) = (glow, true);
    }
}
