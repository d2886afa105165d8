/*
 * Fills the loading page of a summon from a BattlePreview: the texts and weather at once, then, in
 * a callback on the scene preview, the monster's figure, its ground and the idle party.
 */
namespace Fablemarch.Lobby;

/// <summary>Loading page of a summon: the super monster, and how much of its health is left.</summary>
public sealed class SummonLoadingPage : BattleLoadingPage
{
    public required ScenePreview Place { get; set; }
    public required Label FirstLineLabel { get; set; }
    public required SceneObject SecondLineLabel { get; set; }
    public required Image EnvironmentImage { get; set; }

    public override void Show(BattlePreview coming)
    {
        FirstLineLabel.Text = coming.Title;
        SecondLineLabel.Active = coming.Progress != "";
        SecondLineLabel.GetBelow<Label>(hiddenToo: true)!.Text = coming.Progress;
        ShowWeather(EnvironmentImage, coming.Weather);
        Place.Preparing = place =>
        {
            // Figures are matched by object name, so a child must be named exactly like
            // SummonFigure to be visible.
            foreach (var monster in place.Part("SummonImages").Children)
                monster.Active = monster.Name == coming.SummonFigure;
            // Goes from figure to unit to summon script. An unknown figure is looked up as ID 0,
            // and without a script the ground keeps its stage.
            if (SummonScript.GET(StageUnitScript.GET(coming.SummonFigure)?.id ?? 0) is { } superMonster)
                place.Part<StageView>("Ground").Stage = Loop.Assets.Load<Stage>(superMonster.Ground);
            ShowLineup(place.Part("Us"), coming.Mode, "idle");
        };
    }
}
