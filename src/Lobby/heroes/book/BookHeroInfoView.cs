namespace Fablemarch.Lobby;

/// <summary>A hero's page: on the left he stands himself, on the right is what he can do and how he has done, or what others write about him.</summary>
public sealed class BookHeroInfoView : Screen
{
    public required BookHeroLineupPanel HeroLineupPanel { get; set; }
    public required BookHeroRecordPanel HeroRecordPanel { get; set; }
    public required BookHeroCommentPanel HeroCommentPanel { get; set; }
    public required SceneObject JoinRecordButton { get; set; }
    public required SceneObject CommentInfoButton { get; set; }
    public required SceneObject CommentRegisterButton { get; set; }

    /// <summary>As the writer of the chosen note has him, or as he came out of his story.</summary>
    [NotCopied]
    public HeroData? SelectedHeroData { get; private set; }

    /// <param name="isFace">Whether it opens with what he can do, else with what is written about him.</param>
    public void SetData(int hero_id, bool isFace, int skin_id)
    {
        var hero = new HeroData(hero_id, 0, 0);
        HeroRecordPanel.SetData(hero);
        Turn(isFace);
        HeroCommentPanel.SetData(hero_id);
        HeroLineupPanel.SetData(hero);
        HeroLineupPanel.SetHeroSkin(skin_id);
    }

    public void OnClickJoinRecord() => Turn(isRecord: true);

    public void OnClickCommentInfo() => Turn(isRecord: false);

    public void OnClickCommentRegister() => HeroCommentPanel.OnClickCommentRegister();

    protected override void OnCreate() => HeroCommentPanel.OnChangeHeroInfo = hero =>
    {
        SelectedHeroData = hero;
        if (HeroCommentPanel.Object.Active) HeroLineupPanel.SetData(hero);
    };

    protected override void OnFrame() => CommentRegisterButton.Active = HeroCommentPanel.Object.Active && HeroCommentPanel.CanWrite;

    /// <summary>What he can do is told of him as he comes.</summary>
    void Turn(bool isRecord)
    {
        (HeroRecordPanel.Object.Active, CommentInfoButton.Active) = (isRecord, isRecord);
        (HeroCommentPanel.Object.Active, JoinRecordButton.Active) = (!isRecord, !isRecord);
        if (SelectedHeroData is { } hero) HeroLineupPanel.SetData(isRecord ? new(hero.ID, 0, 0) : hero);
    }
}
