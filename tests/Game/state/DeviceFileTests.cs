namespace Fablemarch.Game.Tests;

/// <summary>Whatever happens to a file of the device, the player keeps what he had.</summary>
public sealed class DeviceFileTests : GameBed
{
    static readonly (string What, Func<string, string> Spoil)[] mishaps =
    [
        ("emptied", _ => ""),
        ("cut after a byte", text => text[..1]),
        ("cut in half", text => text[..(text.Length / 2)]),
        ("cut before its last byte", text => text[..^1]),
        ("garbled", text => text[..(text.Length / 3)] + "\0?" + text[(text.Length / 3 + 2)..]),
        ("changed but still readable", text => text.Replace('1', '2').Replace('A', 'B')),
    ];

    static RecordManager Records => RecordManager.Instance;

    [Test]
    public void No_mishap_to_any_file_loses_anything()
    {
        SignIn();
        SettingManager.Instance.settingData.GuestID = "guest-1";
        SettingManager.Instance.SaveSetting();
        SettingManager.Instance.SetWorldData(1, 11);
        Records.ItemGet(RecordManager.Place.World, new AddResourceData().AddGold(11), "1,1", true);
        Records.SetCheckNewItem(RecordManager.Kind.Skin, 11);
        Records.SaveData(RecordData.Kind.New);
        Records.SetLock(RecordManager.Kind.Spray, 11, true);
        Records.PlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START, 11);
        Records.AddNoticeTitle(1, "A", "1970-01-01 11:11:11");
        Records.SetNoticeRead(1);
        Records.SetAnalysis("A1", [new() { id = 11 }]);
        Records.SetScanInfo("A1", 1, "", 1, new(11, 1, 0, 0, 0, 0, 0));
        string known = State();

        string[] files = [.. Directory.GetFiles(FileInOutput.Folder).Where(file => !file.EndsWith(".copy"))];
        Assert.That(files, Has.Length.EqualTo(9), "settings, options and seven stores");
        foreach (string file in files)
        {
            File.Delete(file);
            SignIn();
            Assert.That(State(), Is.EqualTo(known), $"{Path.GetFileName(file)} was gone");
            foreach (var (what, spoil) in mishaps)
            {
                File.WriteAllText(file, spoil(File.ReadAllText(file)));
                SignIn();
                Assert.That(State(), Is.EqualTo(known), $"{Path.GetFileName(file)} was {what}");
            }
        }
    }

    [Test]
    public void Without_a_copy_a_spoilt_file_is_put_aside_and_the_others_stay()
    {
        SignIn();
        Records.SetLock(RecordManager.Kind.Spray, 3, true);
        Records.PlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START, 5);
        string locks = Directory.GetFiles(FileInOutput.Folder, "RC2*2").Single();
        File.Delete(locks + ".copy");
        File.WriteAllText(locks, "[null,");
        SignIn();
        Assert.That((Records.IsLockItem(RecordManager.Kind.Spray, 3), Records.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START)), Is.EqualTo((false, 5)));
        Assert.That(File.ReadAllText(locks + ".spoilt"), Is.EqualTo("[null,"));
    }

    static void SignIn()
    {
        Records.Object.DestroyNow();
        SettingManager.Instance.Object.DestroyNow();
        UserData.Instance.Nickname = "Ada";
        Records.loginComplete();
    }

    static string State() => KeptJson.Write(new object?[]
    {
        SettingManager.Instance.settingData.GuestID, SettingManager.Instance.GetWorldLastStage(), Records.History,
        Records.IsNewItem(RecordManager.Kind.Skin, 11), Records.IsLockItem(RecordManager.Kind.Spray, 11),
        Records.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START), Records.GetNoticeDataList(), Records.GetAnalysis("A1"), Records.GetScanInfo(11),
    });
}
