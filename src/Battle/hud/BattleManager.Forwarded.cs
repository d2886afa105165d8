/*
 * Gives the battle one place to reach the title bar, the pause menu and the loader's question,
 * passing each call straight on. It keeps no state of its own here, but some calls build on
 * earlier ones: the giant's status and its part gauges have to be set up before they can be shown.
 */
namespace Fablemarch.Game;

// What the title bar and the menu do.
public sealed partial class BattleManager
{
    public void InitSection(int count) => battleTitle.InitSection(count);

    public void UpdateSectionUI(int section) => battleTitle.UpdateSectionUI(section);

    public void UpdateWaveUI(int wave) => battleTitle.UpdateWaveUI(wave);

    public void UpdateTimer(float seconds) => battleTitle.UpdateTimer(seconds);

    public void ShowBoss(StageUnitStatus boss) => battleTitle.bossBar.Show(boss);

    /// <summary>One waits at the end of the track.</summary>
    public bool IsBossMarked => battleTitle.bossMark.Object.Active;

    /// <summary>
    /// Only stores the status; nothing appears until TurnOnMobInfo.
    /// </summary>
    public void InitMobInfo(StageUnitStatus status) => battleTitle.mobStatus = status;

    /// <summary>
    /// Does nothing without a status or once it is destroyed. Call it after InitSummonParts when
    /// there are parts, as the boss bar is then given the height of their row.
    /// </summary>
    public void TurnOnMobInfo() => battleTitle.TurnOnMobInfo();

    /// <summary>
    /// Needs a count of at least 1, because the first gauge is the pattern for the others, which
    /// start hidden.
    /// </summary>
    public void InitSummonParts(int count) => battleTitle.InitSummonParts(count);

    /// <summary>
    /// The index counts from 0 and must lie below the count given to InitSummonParts. The gauge is
    /// recoloured whenever this status reports a change of hit points.
    /// </summary>
    public void SetSummonPart(int index, string sprite, StageUnitStatus status) => battleTitle.SetSummonPart(index, sprite, status);

    public void UpdateEnviroment(int kind) => battleTitle.InitEnviromentEffect(kind);

    public void InitPVPTitle(string blueName, string redName) => battleTitle.InitPVPTitle(blueName, redName);

    [Named] public void SetSyncText(int rate) => battleTitle.SetSyncText(rate);

    public void ClickPauseButton() => battleMenu.ClickPauseButton();

    /// <summary>True while a pause is on its way.</summary>
    [Named] public bool IsLockPauseButton() => battleMenu.IsLockPauseButton;

    public void ClickExitButton() => battleMenu.ClickExitButton();

    public void ClickQuestionExitButton() => battleMenu.ClickQuestionExitButton();

    public void ClickRetryButton() => battleMenu.ClickRetryButton();

    public void PlayAutoRetry() => battleMenu.PlayAutoRetry();

    public void ClickBatterySavingButton() => battleMenu.ClickBatterySavingButton();

    /// <summary>At once, whatever it is doing.</summary>
    public void CloseSettingPanel() => battleMenu.TimeStopPanel!.Active = false;

    /// <summary>
    /// Does nothing while there is no loader.
    /// </summary>
    public void CloseExitPopup() => battleLoader?.CloseQuestion();

    public InteractionCall InteractionCall => battleMenu.InteractionButton!.Object.Get<InteractionCall>()!;

    /// <summary>It is there as long as somebody can be sent somewhere.</summary>
    public void SetInteractionButton(bool on) => battleMenu.InteractionButton!.Object.Active = on;
}
