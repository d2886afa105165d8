/*
 * Fills the loading page of a stage from a BattlePreview: texts, mode sign, weather and enemy
 * faces at once, the walking party through a callback on the scene preview.
 */
namespace Fablemarch.Lobby;

/// <summary>Loading page of a stage: its name, the player's progress and the enemies.</summary>
public sealed class StageLoadingPage : BattleLoadingPage
{
    public required ScenePreview Place { get; set; }
    public required Label FirstLineLabel { get; set; }
    public required SceneObject SecondLineLabel { get; set; }
    public required Image EnvironmentImage { get; set; }
    public required Image IconWorld { get; set; }
    public required SceneObject WorldBoss { get; set; }

    public override void Show(BattlePreview coming)
    {
        FirstLineLabel.Text = coming.Title;
        SecondLineLabel.Active = coming.Progress != "";
        // The line above may just have hidden this object, so the search must include hidden ones.
        SecondLineLabel.GetBelow<Label>(hiddenToo: true)!.Text = coming.Progress;
        IconWorld.Sprite = SignOf(coming.Mode);
        ShowWeather(EnvironmentImage, coming.Weather);
        WorldBoss.Active = coming.Enemies.Count > 0;
        ShowFaces(WorldBoss, coming.Enemies,
            static (place, foe) =>
                place.Part<Image>("Shadow").Sprite = place.Part<Image>("Face").Sprite = HeroFace.GET_FACE_SPRITE(foe));
        // Defence modes only get the bridge template, with no party. Other modes need a scene name
        // and a stage that loads; if either is missing, Place is left as it is.
        if (BattleMode.Get(coming.Mode).IsDefence) Place.Template = "templates/gate/bridge";
        else if (BattleMode.Get(coming.Mode).Scene is { } scene && Loop.Assets.Load<Stage>(scene) is { } stage)
            Place.Preparing = place =>
            {
                place.Part<StageView>("Ground").Stage = stage;
                ShowLineup(place.Part("Party"), coming.Mode, "walk");
            };
    }
}
