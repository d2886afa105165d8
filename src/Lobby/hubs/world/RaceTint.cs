namespace Fablemarch.Lobby;

/// <summary>The breath of colour behind whoever waits at the end of a tale.</summary>
static class RaceTint
{
    const float Share = 0.313f;

    public static Color Of(StageDataScript stage) => Interface.Get(Loop.Current).Palette[StageUnitScript.GET(stage.BossName)?.race switch
    {
        Unit.RACE.HISTORY => "history",
        Unit.RACE.MYTHOLOGY => "mythology",
        _ => "literature",
    }].Fade(Share);
}
