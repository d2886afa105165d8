/*
 * Checks what SettingManager stores, restores and derives from the device and the account. A
 * typical test changes the settings through the shared instance, calls Restart, and compares what
 * the next instance read back from SettingData.json. Restart destroys both the settings and the
 * user data, so a test about an account has to set the nickname again afterwards. The other tests
 * only set the fake device or the user data and read the derived value.
 */
namespace Fablemarch.Game.Tests;

public sealed class SettingTests : GameBed
{
    static SettingManager Settings => SettingManager.Instance;

    [Test]
    public void First_start_asks_for_the_language_and_later_ones_restore_the_settings()
    {
        Assert.That((Settings.IsSettingData, Settings.settingData.connectCount), Is.EqualTo((false, 0)));
        Settings.settingData.GuestID = "ゲスト7";
        // The second call with the same key must not add anything: popupToday is expected to hold
        // a single entry for "sale" below.
        Settings.setPopupToday("sale");
        Settings.setPopupToday("sale");
        Settings.SetInitSummonRankList(9400, 3);
        Assert.That(FileInOutput.readStringFromFile("SettingData.json"), Does.Not.Contain("GuestID"),
            "the file is encrypted");

        Restart();
        Assert.That((Settings.IsSettingData, Settings.settingData.connectCount, Settings.settingData.GuestID),
            Is.EqualTo((true, 1, "ゲスト7")));
        // The stored value is the start of the current UTC day in ticks, not the time of the call.
        Assert.That(Settings.settingData.popupToday,
            Is.EqualTo(new Dictionary<string, long> { ["sale"] = Loop.Clock.Utc.Date.Ticks }));
        // 9400 was stored as 3 before the restart, while 9410 was never set and falls back to 1.
        Assert.That((Settings.GetInitSummonRankList(9400), Settings.GetInitSummonRankList(9410)), Is.EqualTo((3, 1)));
    }

    [Test]
    public void Each_choice_is_saved_at_once()
    {
        foreach (var choose in (Action[])[() => Settings.setPopupToday("sale"), () => Settings.SetTombstone(2, 3),
            () => Settings.SetInitSummonRankList(9400, 3)])
        {
            // The snapshot proves that the choice changes something. Without it, a choice without
            // effect would pass the check of the saved file.
            string before = LocalJson.Write(Settings.settingData);
            choose();
            Assert.That(LocalJson.Write(Settings.settingData), Is.Not.EqualTo(before));
            CheckSettingsAreSaved();
        }
    }

    [Test]
    public void Missing_options_of_older_settings_get_their_defaults()
    {
        // Nine stored options are fewer than the thirteen expected after loading. The nine stored
        // values stay false, and only indexes 9 to 12 are filled with true, false, true, true.
        Settings.settingData.battleSettings = new bool[9];
        Settings.SaveSetting();
        Restart();
        Assert.That(Settings.settingData.battleSettings,
            Is.EqualTo(
                new[] { false, false, false, false, false, false, false, false, false, true, false, true, true }));
    }

    [Test]
    public void Settings_with_another_key_are_set_aside_unread()
    {
        Settings.settingData.GuestID = "guest-1";
        Settings.SaveSetting();
        // Both values are read before the key changes, because the restart moves the unreadable
        // file away. Its text must reappear unchanged under the name ending in ".spoilt".
        string phrase = SettingManager.Key, kept = FileInOutput.readStringFromFile("SettingData.json")!;
        SettingManager.Key = "another1";
        Restart();
        Assert.That((Settings.IsSettingData, Settings.settingData.GuestID), Is.EqualTo((true, "")));
        Assert.That((phrase, FileInOutput.readStringFromFile("SettingData.json.spoilt")),
            Is.EqualTo((Installation.PassPhrase, kept)));
    }

    /// <summary>
    /// The weakest part decides: 6000 of memory still gives level 0 with a speed of 1800, and 2048
    /// of memory gives level 0 despite the fastest processor.
    /// </summary>
    [TestCase(3000, 2200, 2000, 1)]
    [TestCase(6000, 1800, 2000, 0)]
    [TestCase(6000, 2200, 2000, 2)]
    [TestCase(2048, 4000, 8000, 0)]
    public void Graphics_level_depends_on_the_machine(int memory, int speed, int graphics, int level)
    {
        Loop.Device.Memory = memory;
        Loop.Device.ProcessorSpeed = speed;
        Loop.Device.GraphicsMemory = graphics;
        Assert.That((Settings.settingData.graphic, Loop.Device.FrameRate), Is.EqualTo((level, level == 2 ? 60 : 30)));
        Assert.That(Settings.settingData.battleSettings.Count(on => on),
            Is.EqualTo(level switch { 0 => 7, 1 => 11, _ => 12 }), "all options except automatic chain attacks");
    }

    /// <summary>
    /// Spanish and Chinese have texts but no voices of their own, so they use the English ones.
    /// French has neither and gets English for both.
    /// </summary>
    [TestCase("ja", Lang.Language.jpn, "jpn")]
    [TestCase("ko", Lang.Language.kor, "kor")]
    [TestCase("es", Lang.Language.spa, "eng")]
    [TestCase("zh", Lang.Language.chi, "eng")]
    [TestCase("fr", Lang.Language.eng, "eng")]
    public void Language_of_the_system_chooses_the_texts_and_the_voices(string system, Lang.Language texts,
        string voices)
    {
        Loop.Device.Language = system;
        Assert.That(((Lang.Language)Settings.getLocal(), Settings.getLocalStringSound()), Is.EqualTo((texts, voices)));
    }

    /// <summary>
    /// The expected code is a literal, so a changed calculation fails here. Files named with the
    /// former code would no longer be found.
    /// </summary>
    [TestCase("abc", "ab", "11094253")]
    [TestCase("", "", "0")]
    public void File_names_depend_on_server_and_nickname(string server, string nickname, string code)
    {
        Settings.settingData.server = server;
        UserData.Instance.Nickname = nickname;
        Assert.That(Settings.GetUserCode(), Is.EqualTo(code));
    }

    [Test]
    public void Repeat_counts_are_stored_for_each_account()
    {
        UserData.Instance.Nickname = "Ada";
        // The first argument comes back as the retry count of WORLD and the second as the last
        // stage, hence 3 before 5 in the tuple below.
        Settings.SetWorldData(5, 3);
        // A negative count reads back as zero.
        Settings.SetLastRetryCount(LineupManager.KIND.LEAGUE, -3);
        Assert.That(Settings.GetLastRetryCount(LineupManager.KIND.LEAGUE), Is.Zero);
        Settings.SetLastRetryCount(LineupManager.KIND.LEAGUE, 4);
        // This count is not kept: DEFENCE gives 0 after the restart, whereas LEAGUE gives its 4.
        Settings.SetLastRetryCount(LineupManager.KIND.DEFENCE, 9);
        Restart();
        UserData.Instance.Nickname = "Ada";
        Assert.That(Counts(), Is.EqualTo((3, 5, 4, 0)));
        Restart();
        UserData.Instance.Nickname = "Bob";
        Assert.That(Counts(), Is.EqualTo((0, 0, 0, 0)));

        static (int, int, int, int) Counts() =>
            (Settings.GetWorldLastStage(), Settings.GetLastRetryCount(LineupManager.KIND.WORLD),
                Settings.GetLastRetryCount(LineupManager.KIND.LEAGUE),
                Settings.GetLastRetryCount(LineupManager.KIND.DEFENCE));
    }

    static void Restart()
    {
        Settings.Object.DestroyNow();
        UserData.Instance.Object.DestroyNow();
    }
}
