namespace Fablemarch.Lobby;

/// <summary>
/// Right page of the hero book: the rule by which a hero chooses his targets, his skills and traits, and his battle
/// statistics over all players.
/// </summary>
public sealed class BookHeroRecordPanel : Screen
{
    const string Quiet = "blueD"; // Name of a text colour.

    HeroData? hero;

    public required Image PatternImage { get; set; }
    public required Label PatternName { get; set; }
    public required Label PatternDesc { get; set; }
    public required BookSkills HeroSkillPanel { get; set; }
    public required Label Property { get; set; }
    public required Label JoinRecordText { get; set; }
    public required Image Postmark { get; set; }

    public void SetData(HeroData shown)
    {
        hero = shown;
        var pattern = PatternScript.GET(shown.UNIT_SCRIPT.pattern_id);
        PatternImage.Sprite = pattern?.GetImage();
        PatternName.Text = pattern?.GetName() ?? "";
        PatternDesc.Text = pattern?.GetDesc() ?? "";
        HeroSkillPanel.SetData(shown);
        Postmark.Sprite = Resources.Load<Sprite>($"book/postmark_{(int)shown.UNIT_SCRIPT.race}");
        Property.Text = new HeroDescription(shown, shown.Rank, shown.Tech).Traits(Quiet);
        JoinRecordText.Text = "";
        JoinRecordText.Object.GetAbove<ScrollArea>()!.Offset = default;
        Game.Net.Http.HeroRecord.Request(WhileAlive(ShowRecord));
    }

    /// <summary>Shows the hero's battle statistics. Called when the server has sent them.</summary>
    void ShowRecord()
    {
        JoinRecordText.Text = HeroData.GET(hero!.ID)?.GetRecordText() ?? "";
        var content = JoinRecordText.Object.Parent!.Get<Rect>()!;
        content.Size = new(content.Size.X, JoinRecordText.Measure(content.Size.X).Y);
    }
}
