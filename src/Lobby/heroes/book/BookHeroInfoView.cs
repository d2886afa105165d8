namespace Fablemarch.Lobby;

/// <summary>A hero's page: on the left he stands himself, on the right is what he can do and how he has done.</summary>
public sealed class BookHeroInfoView : Screen
{
    public required BookHeroLineupPanel HeroLineupPanel { get; set; }
    public required BookHeroRecordPanel HeroRecordPanel { get; set; }

    /// <summary>As he was when he stepped out of his story, whether or not he has been met.</summary>
    [NotCopied]
    public HeroData? SelectedHeroData { get; private set; }

    public void SetData(int hero_id, int skin_id)
    {
        SelectedHeroData = new(hero_id, 0, 0);
        HeroLineupPanel.SetData(SelectedHeroData);
        HeroLineupPanel.SetHeroSkin(skin_id);
        HeroRecordPanel.SetData(SelectedHeroData);
    }
}
