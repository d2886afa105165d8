namespace Fablemarch.Lobby;

/// <summary>The whole text of a promise.</summary>
public sealed class TermsOfUse : Screen
{
    /// <summary>The other promise is about the player's data.</summary>
    public bool isTermsOfUse { get; set; } = true;

    /// <summary>The first paragraph is the heading; the second is the pattern of all others.</summary>
    public required Rect contents { get; set; }

    /// <param name="parent">None for above everything.</param>
    public static TermsOfUse OPEN(SceneObject? parent, bool isTermsOfUse)
    {
        var panel = Loop.Current.Assets.Load<SceneObject>("templates/TermsOfUse")!.Copy(parent);
        var terms = panel.GetBelow<TermsOfUse>(hiddenToo: true)!;
        terms.isTermsOfUse = isTermsOfUse;
        panel.Active = true;
        return terms;
    }

    protected override void OnCreate()
    {
        string file = $"{(isTermsOfUse ? "desc_tos" : "desc_cud")}_{SettingManager.Instance.getLocalString()}.txt";
        string[] paragraphs = SceneExtensions.readStreamingFile(file).Replace("\r", "").Split("\n\n");
        var (heading, pattern) = (contents.Object.Children[0], contents.Object.Children[1]);
        heading.Get<Label>()!.Text = paragraphs[0].Trim();
        foreach (string paragraph in paragraphs.Skip(1)) pattern.Copy(contents.Object).Get<Label>()!.Text = paragraph.Trim();
        pattern.Destroy();
    }
}
