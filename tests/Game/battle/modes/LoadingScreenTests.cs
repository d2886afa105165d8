/*
 * Hands the loading screen its information, opens a copy of it and checks the texts, the progress
 * bar and which pictures are active.
 */
namespace Fablemarch.Game.Tests;

public sealed class LoadingScreenTests : GameBed
{
    /// <summary>
    /// With 0 and 0 both pictures must be hidden; with 3 and 2 both must be visible, as the range
    /// then takes both names.
    /// </summary>
    [TestCase(0, 0)]
    [TestCase(3, 2)]
    public void It_tells_where_the_heroes_go_and_who_waits_there(int weather, int enemies)
    {
        BattleLoadingScene.SetInfo(new(GameMaster.SceneType.STAGE) { Title = "Crumbtrail Wood", Progress = "2/3", Weather = (StageDataScript.ENV)weather, Enemies = new[] { "hushling", "joan" }[..enemies] });
        var screen = Resources.Load<SceneObject>("BattleLoadingScene")!.Copy().Get<BattleLoadingScene>()!;
        GameMaster.Instance.LoadingGauge = 0.4f;
        Seconds(0.1f);
        Assert.That((screen.FirstLineLabel!.Text, screen.SecondLineLabel!.Text, screen.Progress!.Amount), Is.EqualTo(("Crumbtrail Wood", "2/3", 0.4f)));
        Assert.That((screen.EnvironmentImage!.Object.Active, screen.WorldBosses!.Object.Active), Is.EqualTo((weather > 0, enemies > 0)));
    }
}
