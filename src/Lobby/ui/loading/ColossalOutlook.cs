/*
 * Fills the loading page of a battle against a colossal: texts and weather directly in Show, the
 * figures and their ground in the callback handed to Place.Opening, which receives the scene they
 * stand in.
 */
namespace Fablemarch.Lobby;

/// <summary>Who is huge there, and how much of it is left.</summary>
public sealed class ColossalOutlook : Outlook
{
    public required Vista Place { get; set; }
    public required Label FirstLineLabel { get; set; }
    public required SceneObject SecondLineLabel { get; set; }
    public required Image EnvironmentImage { get; set; }

    public override void Show(BattlePreview coming)
    {
        FirstLineLabel.Text = coming.Title;
        SecondLineLabel.Active = coming.Progress != "";
        // Looks among hidden objects too, since an empty Progress has just switched this one off.
        SecondLineLabel.GetBelow<Label>(hiddenToo: true)!.Text = coming.Progress;
        ShowWeather(EnvironmentImage, coming.Weather);
        Place.Opening = place =>
        {
            foreach (var giant in place.Part("SummonImages").Children) giant.Active = giant.Name == coming.Colossal;
            // From name to unit to colossal: an unknown unit is looked up as id 0, and without a
            // result the scene keeps the Stage it has.
            if (SummonScript.GET(StageUnitScript.GET(coming.Colossal)?.id ?? 0) is { } colossal)
                place.Part<StageView>("Ground").Stage = Loop.Assets.Load<Stage>(colossal.Ground);
            March(place.Part("Us"), coming.Mode, "idle");
        };
    }
}
