namespace Fablemarch.Lobby;

/// <summary>Shows the full text of the terms of use, or of the consent to the use of personal data.</summary>
public sealed class TermsOfUse : Screen
{
    /// <summary>Whether to show the terms of use. Otherwise, the consent is shown.</summary>
    public bool isTermsOfUse { get; set; } = true;

    /// <summary>
    /// Container of the text. Its first child shows the heading; its second child is copied for each paragraph.
    /// </summary>
    public required Rect contents { get; set; }

    /// <summary>Opens the terms of use, or those about personal data.</summary>
    /// <param name="parent">Null to show it above everything else.</param>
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
        foreach (string paragraph in paragraphs.Skip(1))
            pattern.Copy(contents.Object).Get<Label>()!.Text = paragraph.Trim();
        pattern.Destroy();
    }
}
