namespace Fablemarch.Lobby;

/// <summary>Transparent background colour for a stage, by the race of its boss.</summary>
static class RaceTint
{
    const float Opacity = 0.313f; // Opacity of the colour that marks heroes of a race: 1 covers everything.

    public static Color Of(StageDataScript stage) =>
        Interface.Get(Loop.Current).Palette[StageUnitScript.GET(stage.BossName)?.race switch
        {
            Unit.RACE.HISTORY => "history",
            Unit.RACE.MYTHOLOGY => "mythology",
            _ => "literature",
        }].Fade(Opacity);
}
