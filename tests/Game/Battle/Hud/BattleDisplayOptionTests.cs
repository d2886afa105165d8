/*
 * Tests the settings that change how a battle looks and sounds, the settings panel with its pause
 * button, and the battery saving mode. Most tests start a battle, use the menu as a player would
 * and let simulated time pass for the animations. Seen puts the visible effects of the options
 * into one string, so that a test can compare the display before and after a change.
 * SettingManager holds the stored values; tests destroy it, or the whole battle, to check what is
 * loaded again. Battery saving lies over these settings and must not change what is stored.
 */
using System.Text.Json.Nodes;
using static Fablemarch.Battle.SettingPanel.SETTING_TYPE;

namespace Fablemarch.Game.Tests;

/// <summary>Options for picture and sound of a battle, and battery saving mode.</summary>
public sealed class BattleDisplayOptionTests : BattleBed
{
    /// <summary>
    /// Asks for the instance at each use, because some tests destroy the manager and go on with its
    /// successor.
    /// </summary>
    static SettingManager Settings => SettingManager.Instance;

    /// <summary>
    /// Searched anew at each use, since a test may replace the battle and its menu.
    /// </summary>
    BattleMenu Menu => Field.battleManager!.Object.GetBelow<BattleMenu>()!;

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
        // Starts from the highest level with chain attacks and rain, so that switching one option
        // off has something to change in Seen.
        Settings.setGraphic(2);
        Settings.settingData.chainSkill = 1;
        Rain();
        BattleDisplayOptions.ApplyAll();
        Fight();
        string before = Seen();
        Ui.Click(Menu, "ClickSetupButton");
        Seconds(1);
        // The toggles are named after the number of their option in SETTING_TYPE, so the path and
        // the enum have to stay in step.
        Interface.Get(Loop).Click($"BattleManager/Menu/TimeStopPanel/SettingPanel/toggles/Toggle{(int)type}/Switch");
        // Read while the panel is still open, which shows that the option does not wait for it to
        // close.
        string after = Seen();
        Assert.That(after, Is.Not.EqualTo(before));
        Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/Beside");
        Seconds(1);
        Assert.That(Menu.TimeStopPanel!.Active, Is.False);

        Field.Object.Parent!.Destroy();
        Field.battleManager!.Object.Destroy();
        // Destroy takes effect with the next frame, so one has to pass before a new battle opens.
        Loop.Advance(FrameTime);
        OpenBattle();
        // The new battle has its own weather, so it has to rain here too before the strings can be
        // equal.
        Rain();
        // The new panel has not been opened, so the test hands it over and loads the settings by
        // hand.
        BattleContext.MapSettings.settingPanel = Menu.TimeStopPanel!.Get<SettingPanel>();
        BattleContext.MapSettings.settingPanel!.LoadSetting();
        Assert.That(Seen(), Is.EqualTo(after));
    }

    [Test]
    public void Sliders_show_and_change_the_volumes_of_music_and_sounds()
    {
        (Settings.settingData.soundBGMVolume, Settings.settingData.soundEffectVolume) = (0.25f, 0.75f);
        Fight();
        Ui.Click(Menu, "ClickSetupButton");
        Seconds(1);
        var (music, sounds) = (Slider("Music"), Slider("Sounds"));
        Assert.That((music.Value, sounds.Value), Is.EqualTo((0.25f, 0.75f)));
        Interface.Get(Loop).Click(music.Object);
        // The click hits the middle of the slider, so the music goes from 0.25 to about 0.5; the
        // tolerance allows for the geometry. The other volume must stay at 0.75.
        Assert.That((Settings.settingData.soundBGMVolume, Settings.settingData.soundEffectVolume),
            Is.EqualTo((0.5f, 0.75f)).Within(0.02f), "a touch on the middle of the upper slider");

        Slider Slider(string name) => Menu.TimeStopPanel!.Get<Slider>($"SettingPanel/sliders/{name}/Slider")!;
    }

    [Test]
    public void Battle_continues_after_a_pause()
    {
        Fight();
        Ui.Click(Menu, "ClickSetupButton");
        Seconds(1);
        Assert.That(Menu.TimeStopPanel!.Part<Label>("SettingPanel/StopButton/Line/Label").Text,
            Is.EqualTo(Lang.MSG("Stop")));
        Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/SettingPanel/StopButton");
        Seconds(1);
        // The first click stops time and leaves the panel open; the second one below starts time
        // again and closes it.
        Assert.That((Loop.Clock.Scale, Menu.TimeStopPanel!.Active), Is.EqualTo((0f, true)));
        Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/SettingPanel/StopButton");
        Seconds(1);
        Assert.That((Loop.Clock.Scale, Menu.TimeStopPanel!.Active), Is.EqualTo((1f, false)));
    }

    /// <summary>
    /// The two parameters give four cases: paused or running before, closed by key or by a click
    /// beside the panel.
    /// </summary>
    [Test]
    public void Settings_close_while_they_still_open_and_the_battle_stays_as_it_was(
        [Values] bool isPaused, [Values] bool isByKey)
    {
        Fight();
        if (isPaused) Ui.Click(Menu, "ClickPauseButton");
        Seconds(1);
        Ui.Click(Menu, "ClickSetupButton");
        // Too short for the panel to finish opening, so closing meets an animation that is still
        // running.
        Seconds(0.1f);
        if (isByKey) PopupManager.Instance.ClosePopup();
        else Interface.Get(Loop).Click("BattleManager/Menu/TimeStopPanel/Beside");
        Seconds(0.3f);
        // Closing must bring back the speed from before the panel opened: a battle that was paused
        // stays at 0, and is not set to 1.
        Assert.That((Loop.Clock.Scale, Menu.TimeStopPanel!.Active), Is.EqualTo((isPaused ? 0f : 1f, false)));
    }

    [Test]
    public void Graphics_level_does_not_change_the_option_for_automatic_chain_attacks()
    {
        // Visits all levels and returns to the highest, because that is the one that could switch
        // the option on.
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
        // A file without this entry counts as old. All 13 options are on in it, as the highest
        // level would have left them.
        old.Remove("areEndingsOwn");
        old["battleSettings"] = new JsonArray([.. Enumerable.Range(0, 13).Select(_ => JsonValue.Create(true))]);
        BackedUpTextFile.Write("SettingData.json", Settings.Encryption(old.ToJsonString()) + "\n");
        // The manager is destroyed without saving, as that would overwrite the old file just
        // written. The next access loads it and must switch the option off.
        Settings.Object.DestroyNow();
        Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), Is.False);
        Settings.settingData.battleSettings[(int)CHAIN_AUTO_USE] = true;
        // Saving stores the choice in the present form, so the next load must leave it alone.
        Begin();
        Assert.That(Settings.GetBattleSettings(CHAIN_AUTO_USE), "the option is switched off only once");

        // Acts like a new start of the game: stores the settings and drops the manager, so that
        // the next access reads them from the file.
        static void Begin()
        {
            Settings.SaveSetting();
            Settings.Object.DestroyNow();
        }
    }

    /// <summary>
    /// Without either the buff or the attack effects the level falls by one, without both by two.
    /// The environment effect in the third case does not lower it further.
    /// </summary>
    [TestCase(2)]
    [TestCase(1, BUFF_DEBUFF_EFFECT)]
    [TestCase(1, ATTACK_SKILL_EFFECT, ENVIROMENT_EFFECT)]
    [TestCase(0, BUFF_DEBUFF_EFFECT, ATTACK_SKILL_EFFECT)]
    public void Graphics_level_is_lower_without_the_costly_options(int level, params SettingPanel.SETTING_TYPE[] off)
    {
        Settings.setGraphic(2);
        foreach (var option in off) Settings.settingData.battleSettings[(int)option] = false;
        // The options were changed directly in the array, so the panel is shown and hidden once
        // before the level is read.
        Menu.TimeStopPanel!.Active = true;
        Menu.TimeStopPanel.Active = false;
        Assert.That(Settings.settingData.graphic, Is.EqualTo(level));
    }

    [Test]
    public void Battery_saving_page_lists_the_battles_with_their_rewards()
    {
        var (series, mode) = (GameMaster.Instance.Series, BattleMode.Get(GameMaster.SceneType.STAGE));
        // The count is 3 when the series begins and 1 afterwards, which the page has to show as
        // 3/4.
        series.Set(mode, 3);
        series.Begin(mode, isStart: true);
        series.Set(mode, 1);
        var page = Resources.Load<SceneObject>("BatterySavingModePopup")!.Copy();
        page.Active = true;
        const GameMaster.SceneType Stage = GameMaster.SceneType.STAGE, Defence = GameMaster.SceneType.WARISLAND_DEFENCE;
        page.Get<BatterySavingMode>()!.init([
            new() { kind = Stage, title = "A", isWin = true, gold = 1500, ball = 3, mod_id = 2 },
            new() { kind = Stage, title = "B", chip = 1 },
            new() { kind = Defence, title = "C", isWin = true }, new() { kind = Defence, title = "D" }]);
        var rows = new List<string>();
        foreach (var row in page.Find("Diary/RepeatUiScroll/Content")!.Children) rows.Add(string.Join('|', Texts(row)));
        // Rewards of zero leave no text in a row. A stage shows victory or defeat, while a defence
        // shows nothing after a win and the word for the end otherwise.
        Assert.That(rows, Is.EqualTo(new[]
        {
            $"A|{Lang.MSG("WIN")}|{Reward("GOLD", 1500)}|{Reward("BALL", 3)}|{ModScript.GET(2)!.GetNameWithColor()}",
            $"B|{Lang.MSG("DEFEAT")}|{Reward("CHIP", 1)}",
            "C|", $"D|{Lang.MSG("END")}",
        }));
        Assert.That(page.Part<Label>("Diary/RepeatCount").Text, Is.EqualTo(Lang.Format("REPEAT_BATTLE_COUNT", "3/4")));

        // A negative charge must leave the text and the bars empty, while 0.5 gives 50% and two of
        // the five bars.
        foreach (var (charge, shown) in (ReadOnlySpan<(float, string)>)[(-1, ""), (0.5f, "50%")])
        {
            Loop.Device.Battery = charge;
            Loop.Advance(FrameTime);
            // A label that is missing or hidden counts as an empty text.
            Assert.That(page.Find("Left/BatteryText") is { Active: true } text ? text.Get<Label>()!.Text : "",
                Is.EqualTo(shown));
            Assert.That(Enumerable.Range(0, 5).Count(i => page.Part($"Left/Battery/BatteryLevelImage/Bar{i}").Active),
                Is.EqualTo(charge < 0 ? 0 : 2), "bars");
        }

        static string Reward(string key, int amount) => UIDefine.TEXT_WITH_COUNT(Lang.MSG(key), amount);

        static List<string> Texts(SceneObject row)
        {
            var labels = new List<Label>();
            row.CollectBelow(labels);
            // Hidden labels are left out, so just what the player can see is compared.
            return [.. labels.Where(label => label.Object.Active).Select(label => label.Text)];
        }
    }

    /// <summary>
    /// The battery mode is switched while the film runs, in both directions. The film must keep its
    /// own layers until it stops, and the interface then has to match the new mode, not the one in
    /// which the film began.
    /// </summary>
    [TestCase(true)]
    [TestCase(false)]
    public void Film_of_a_chain_attack_ends_with_the_interface_of_the_present_mode(bool isDarkAfterwards)
    {
        Fight();
        var (rig, saving) = (BattleContext.Camera, BatterySavingManager.Instance);
        // Read before the mode changes, as the dark mode sets the layers to 0.
        int whole = rig.uiCamera!.Layers;
        saving.SetMode(!isDarkAfterwards);
        rig.Start(rig.playCameraChainAttack());
        Seconds(2);
        int film = rig.uiCamera.Layers;
        saving.SetMode(isDarkAfterwards);
        // Long enough for the change of mode to take full effect, as the test of the saving mode
        // below finds the picture dark after 0.7 seconds.
        Seconds(0.7f);
        Assert.That((rig.uiCamera.Layers, film is 0 || film == whole), Is.EqualTo((film, false)), "the film continues");
        rig.stopCameraChainAttack();
        Assert.That((rig.uiCamera.Layers, rig.UICameraObject!.Active),
            Is.EqualTo(isDarkAfterwards ? (0, false) : (whole, true)));
    }

    [Test]
    public void Battery_saving_mode_leaves_the_stored_settings_unchanged_and_restores_the_display()
    {
        BattleDisplayOptions.ApplyAll();
        Fight();
        // Two records are kept: the stored settings, which may not change at all, and the display,
        // which changes and has to come back.
        string kept = LocalJson.Write(Settings.settingData),
            before = $"{Seen()} {Loop.Device.FrameRate} {Settings.MusicVolume} {Settings.EffectVolume}";
        var saving = BatterySavingManager.Instance;
        for (int i = 1; i <= 3; i++)
            saving.AddResultData(
                new() { kind = GameMaster.SceneType.STAGE, repeatCount = i, isWin = i < 3, gold = 10 * i });
        saving.SetMode(true);
        Seconds(0.2f);
        Assert.That(BattleContext.Camera.Effects.IsDark, Is.False, "the battle is visible behind the paper that fades in");
        Seconds(0.5f);
        Assert.That(BattleContext.Camera.Effects.IsDark);
        // These values are what the manager answers during the saving mode; the comparison after
        // them shows that the stored ones differ and are kept.
        Assert.That((Loop.Device.FrameRate, Settings.MusicVolume, Settings.EffectVolume, Settings.ShowsChainAttackFilm,
            Settings.GetBattleSettings(DAMAGE_EFFECT)),
            Is.EqualTo((20, 0f, 0f, false, false)));
        Assert.That(LocalJson.Write(Settings.settingData), Is.EqualTo(kept), "the stored settings are unchanged");
        Seconds(0.5f);
        var page = saving.Object.GetBelow<BatterySavingMode>()!.Object;
        Assert.That(page.Find("Diary/RepeatUiScroll/Content")!.Children.Count, Is.EqualTo(3),
            "one row for each battle");

        var lamp = page.Get<Slider>("Wake/Icon")!;
        // Setting the value does not report a release, so the test calls Released itself. At 359
        // the lamp is one short of its end, springs back to 180 and the mode goes on; 360 ends it.
        lamp.Value = 359;
        lamp.Released!(359);
        Seconds(1);
        Assert.That((lamp.Value, saving.isSavingMode), Is.EqualTo((180, true)));
        lamp.Value = 360;
        lamp.Released!(360);
        Seconds(1);
        Assert.That((saving.isSavingMode, page.Active), Is.EqualTo((false, false)));
        // Leaving the mode must restore everything in the string, including frame rate and
        // volumes.
        Assert.That($"{Seen()} {Loop.Device.FrameRate} {Settings.MusicVolume} {Settings.EffectVolume}",
            Is.EqualTo(before));
    }

    [Test]
    public void Battery_saving_page_shows_whether_the_battle_is_paused_and_which_network_is_used()
    {
        Fight();
        Ui.Click("Menu/Pause");
        Seconds(1);
        Ui.Click("Menu/Saving");
        Seconds(0.2f);
        Assert.That(Shown(), Is.EqualTo((true, false, "WIFI")));
        // Dragging the lamp to its end leaves the saving mode, so that the buttons of the menu can
        // be used again.
        Ui.Drag("Wake/Icon", new(-400, 0));
        Seconds(1);
        Ui.Click("Menu/Pause");
        Ui.Click("Menu/Saving");
        // The network changes after the page was opened, so the page has to follow it while it is
        // shown.
        Loop.Device.Network = Network.Mobile;
        Seconds(0.2f);
        Assert.That(Shown(), Is.EqualTo((false, true, "LTE")));

        (bool IsPaused, bool IsFighting, string Network) Shown()
        {
            var page = BatterySavingManager.Instance.Object.GetBelow<BatterySavingMode>()!.Object;
            return (page.Part("Left/Paused").Active, page.Part("Diary/NoRepeatBattle").Active,
                page.Part<Label>("Left/WifiText").DisplayedText);
        }
    }

    /// <summary>Lets it rain, as in some stages.</summary>
    void Rain() => Field.enviromentmanager.SetEnvValue((int)StageDataScript.ENV.RAIN, 1);

    /// <summary>All values of the running battle that the options change.</summary>
    string Seen()
    {
        // The visibility of the gauges and skills of both sides is read from the alpha of their
        // parent groups. An option that changes none of the values in the string would fail the
        // test of the toggles, so a new option needs a value here.
        string[] parents = ["HPGauge0", "HPGauge1", "Skill0", "Skill1"];
        var shown = parents.Select(name => Loop.Scenes.Find(name)!.Get<Group>()!.Alpha);
        return $"{string.Join(' ', shown)} {Loop.Scenes.Get<RainFilter>()!.Running} {BattleContext.Camera.mainCameraObject!.Get<Camera>()!.Layers} {Field.chainAttackManager.isBlueAutoUse} {Settings.ShowsChainAttackFilm} {Settings.GetBattleSettings(EFFECT_EFFECT)} {Settings.GetBattleSettings(DAMAGE_EFFECT)} {Settings.GetBattleSettings(SKILL_CAMERA_EFFECT)}";
    }
}
