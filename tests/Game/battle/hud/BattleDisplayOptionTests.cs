/*
 * Checks that options act on the running battle, are stored and return in the next one, and that
 * battery saving overrides them only for a time. The tests click through the real menu and compare
 * snapshots made by Seen, which puts all affected values into one string. To read the stored
 * settings afresh, they destroy the SettingManager and use it again. Panels open and close over
 * time, so a wait follows the clicks.
 */
using System.Text.Json.Nodes;
using static Fablemarch.Battle.SettingPanel.SETTING_TYPE;

namespace Fablemarch.Game.Tests;

/// <summary>Options for picture and sound of a battle, and battery saving mode.</summary>
public sealed class BattleDisplayOptionTests : BattleBed
{
    /// <summary>
    /// Asked for on each use, because some tests destroy the manager and go on with the new one
    /// that Instance then gives.
    /// </summary>
    static SettingManager Settings => SettingManager.Instance;

    /// <summary>
    /// Looked up each time as well, since a test closes the battle and opens another.
    /// </summary>
    BattleMenu Menu => Field.battleManager.Object.GetBelow<BattleMenu>()!;

    [TestCase(BLUE_HP_GAUGE)]
    [TestCase(RED_HP_GAUGE)]
    [TestCase(BLUE_SKILL)]
    [TestCase(RED_SKILL)]
    [TestCase(ENVIROMENT_EFFECT)]
    [TestCase(SKILL_CAMERA_EFFECT)]
    [TestCase(BUFF_DEBUFF_EFFECT)]
    [TestCase(ATTACK_SKILL_EFFECT)]
    [TestCase(DEATH_EFFECT)]
    [TestCase(CHAIN_EFFECT)]
    [TestCase(CHAIN_AUTO_USE)]
    [TestCase(EFFECT_EFFECT)]
    [TestCase(DAMAGE_EFFECT)]
    public void Display_option_applies_at_once_and_to_the_next_battle(SettingPanel.SETTING_TYPE type)
    {
        Settings.setGraphic(2);
        Settings.settingData.chainSkill = 1;
        // Without rain the option for the environment would have nothing visible to switch.
        Rain();
        BattleDisplayOptions.ApplyAll();
        Fight();
        string before = Seen();
        Menu.ClickSetupButton();
        Seconds(1);
        // The number of the enum value picks the toggle by name, so the names in the panel must
        // follow the order of the enum.
        Interface.Get(Loop).Click($"BattleManager/Menu/TimeStopPanel/SettingPanel/toggles/Toggle{(int)type}/Switch");
        string after = Seen();
        Assert.That(after, Is.Not.EqualTo(before));
        Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/Beside");
        Seconds(1);
        Assert.That(Menu.TimeStopPanel!.Active, Is.False);

        // The old battle is taken down, and a frame passes for the destruction to take effect,
        // before the next one opens.
        Field.Object.Parent!.Destroy();
        Field.battleManager.Object.Destroy();
        Loop.Advance(FrameTime);
        OpenBattle();
        Rain();
        // The menu is not opened this time, so its panel is handed over by hand and told to apply
        // what was stored.
        BattleContext.MapSettings.settingPanel = Menu.TimeStopPanel!.Get<SettingPanel>();
        BattleContext.MapSettings.settingPanel!.LoadSetting();
        Assert.That(Seen(), Is.EqualTo(after));
    }

    [Test]
    public void Battle_continues_after_a_pause()
    {
        Fight();
        Menu.ClickSetupButton();
        Seconds(1);
        // The button works both ways: the first click stops the clock and leaves the panel open,
        // the second starts the clock and closes it.
        Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/SettingPanel/StopButton");
        Seconds(1);
        Assert.That((Loop.Clock.Scale, Menu.TimeStopPanel!.Active), Is.EqualTo((0f, true)));
        Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/SettingPanel/StopButton");
        Seconds(1);
        Assert.That((Loop.Clock.Scale, Menu.TimeStopPanel!.Active), Is.EqualTo((1f, false)));
    }

    /// <summary>
    /// One press of the back key must be enough in both cases: it closes the panel and, if the
    /// battle was stopped, sets the clock back to 1.
    /// </summary>
    [TestCase(false)]
    [TestCase(true)]
    public void The_back_key_closes_the_settings_and_ends_a_pause(bool isPaused)
    {
        Fight();
        Menu.ClickSetupButton();
        Seconds(1);
        if (isPaused) Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/SettingPanel/StopButton");
        Seconds(1);
        Assert.That(PopupManager.Instance.ClosePopup());
        Seconds(1);
        Assert.That((Loop.Clock.Scale, Menu.TimeStopPanel!.Active), Is.EqualTo((1f, false)));
    }

    [Test]
    public void Graphics_level_does_not_change_the_option_for_automatic_chain_attacks()
    {
        // The highest level is reached both at the start and from below, so a change in either
        // direction would show.
        foreach (int level in (int[])[2, 0, 1, 2])
        {
            Settings.setGraphic(level);
            Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), Is.False);
        }
        Settings.settingData.battleSettings[(int)CHAIN_AUTO_USE] = true;
        Settings.setGraphic(0);
        Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), "the choice of the player");
        Begin();
        Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), "the choice is stored");

        // Older versions switched the option on with the highest graphics level.
        var old = JsonNode.Parse(LocalJson.Write(Settings.settingData))!.AsObject();
        // Without this entry the settings are taken for old ones on loading.
        old.Remove("areEndingsOwn");
        // All 13 options are on, among them the one for automatic chain attacks, which must come
        // back switched off.
        old["battleSettings"] = new JsonArray([.. Enumerable.Range(0, 13).Select(_ => JsonValue.Create(true))]);
        BackedUpTextFile.Write("SettingData.json", Settings.Encryption(old.ToJsonString()) + "\n");
        // Not done with Begin, whose SaveSetting would write over the file just made.
        Settings.Object.DestroyNow();
        Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), Is.False);
        Settings.settingData.battleSettings[(int)CHAIN_AUTO_USE] = true;
        Begin();
        Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), "the option is switched off only once");

        // Saves and then drops the manager, so that the next use of Settings has to read the file.
        static void Begin()
        {
            Settings.SaveSetting();
            Settings.Object.DestroyNow();
        }
    }

    [Test]
    public void Battery_saving_mode_leaves_the_stored_settings_unchanged_and_restores_the_display()
    {
        BattleDisplayOptions.ApplyAll();
        Fight();
        // Two things are kept apart: the stored settings, which must stay the same all along, and
        // the visible and audible state, which must only be the same again at the end.
        string kept = LocalJson.Write(Settings.settingData), before = $"{Seen()} {Loop.Device.FrameRate} {Settings.MusicVolume} {Settings.EffectVolume}";
        var saving = BatterySavingManager.Instance;
        // Three results, the last one a defeat, must give three rows on the page.
        for (int i = 1; i <= 3; i++) saving.AddResultData(new() { kind = GameMaster.SceneType.STAGE, repeatCount = i, isWin = i < 3, gold = 10 * i });
        saving.SetMode(true);
        Assert.That((Loop.Device.FrameRate, Settings.MusicVolume, Settings.EffectVolume, Settings.ShowsChainAttackFilm,
            Settings.GetBattleSettings(DAMAGE_EFFECT)),
            Is.EqualTo((20, 0f, 0f, false, false)));
        Assert.That(LocalJson.Write(Settings.settingData), Is.EqualTo(kept), "the stored settings are unchanged");
        Seconds(0.5f);
        var page = saving.Object.GetBelow<BatterySavingMode>()!.Object;
        Assert.That(page.Find("Diary/RepeatUiScroll/Content")!.Children.Count, Is.EqualTo(3), "one row for each battle");

        var lamp = page.Get<Slider>("Wake/Icon")!;
        lamp.Value = 359;
        // Setting the value does not count as letting go, so the handler is called by hand. At 359
        // the slider springs back to 180 and the mode goes on; only 360 ends it.
        lamp.Released!(359);
        Seconds(1);
        Assert.That((lamp.Value, saving.isSavingMode), Is.EqualTo((180, true)));
        lamp.Value = 360;
        lamp.Released!(360);
        Seconds(1);
        Assert.That((saving.isSavingMode, page.Active), Is.EqualTo((false, false)));
        Assert.That($"{Seen()} {Loop.Device.FrameRate} {Settings.MusicVolume} {Settings.EffectVolume}", Is.EqualTo(before));
    }

    /// <summary>Lets it rain, as in some stages.</summary>
    void Rain() => Field.enviromentmanager.SetEnvValue((int)StageDataScript.ENV.RAIN, 1);

    /// <summary>All values of the running battle that the options change.</summary>
    string Seen()
    {
        string[] parents = ["HPGauge0", "HPGauge1", "Skill0", "Skill1"];
        var shown = parents.Select(name => Loop.Scenes.Find(name)!.Get<Group>()!.Alpha);
        // An option whose effect is not in this string would look unchanged, so a new option needs
        // its value added here.
        return $"{string.Join(' ', shown)} {Loop.Scenes.Get<RainFilter>()!.Running} {BattleContext.Camera.mainCameraObject!.Get<Camera>()!.Layers} {Field.chainAttackManager.isBlueAutoUse} {Settings.ShowsChainAttackFilm} {Settings.GetBattleSettings(EFFECT_EFFECT)} {Settings.GetBattleSettings(DAMAGE_EFFECT)} {Settings.GetBattleSettings(SKILL_CAMERA_EFFECT)}";
    }
}
