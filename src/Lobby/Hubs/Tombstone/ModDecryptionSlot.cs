using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Slot in which a mod is decrypted (made usable) over time, also while the game is closed. The player can pay chips to
/// finish at once.
/// </summary>
public sealed class ModDecryptionSlot : Component
{
    /// <summary>
    /// Delays in seconds: before the result appears if the player paid to finish at once (PaidResultDelay), from the
    /// result to the message that names the mod (ModNameDelay), and from there until the slot's light goes out
    /// (GlowSeconds).
    /// </summary>
    const float PaidResultDelay = 1, ModNameDelay = 1, GlowSeconds = 4;

    bool isTaken;
    int shown = -1;

    /// <summary>Rank of the mods that this slot decrypts.</summary>
    public UIDefine.RANK Rank { get; set; }

    public required Image ModImage { get; set; }
    public required Label Time { get; set; }
    public required SceneObject TimeSlip { get; set; }
    public required SceneObject Busy { get; set; }
    public required SceneObject Done { get; set; }
    public required SceneObject Taken { get; set; }

    /// <summary>Mark that is shown if the decrypted mod is a special version of another one.</summary>
    public required SceneObject Annotated { get; set; }

    static UserRecord Record => UserRecord.Instance;

    int Mod => Rank == UIDefine.RANK.SUPER ? Record.TombstoneDecryptionSuperID : Record.TombstoneDecryptionLegendaryID;

    /// <summary>Seconds until the mod is decrypted.</summary>
    int Left =>
        Math.Clamp(
            (int)((Rank == UIDefine.RANK.SUPER
                ? Record.TombstoneDecryptionSuperTime
                : Record.TombstoneDecryptionLegendaryTime)
                - (long)TimeUtil.GetUnixTimestamp()),
            0, ModDecryption.Time((int)Rank));

    public static string GetTimeString(int seconds) =>
        string.Create(CultureInfo.InvariantCulture, $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}");

    /// <summary>
    /// Takes the mod if it is decrypted. Otherwise, offers to finish at once. Explains the slot if it is empty.
    /// </summary>
    public void OnClickDecryptionMod()
    {
        if (isTaken || TutorialManager.Instance.isPlayTutorial()) return;
        if (ModScript.GET(Mod) is not { } mod)
            TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_TOMBSTONE_TREASURE_SLOT, []);
        else if (Left == 0) TakeMod();
        else
            PopupMessage.QUESTION(null, "",
                Lang.Format("TOMBSTONE_DECRYPTION_QUESTION", ModDecryption.Price((int)Rank, Left), NameOf(mod)), "",
                modal: true, TakeMod, null);
    }

    protected override void OnCreate() =>
        Object.GetOrAdd<Button>().Tapped = ModImage.Object.GetOrAdd<Button>().Tapped = OnClickDecryptionMod;

    protected override void OnShow() => Refresh();

    protected override void OnFrame() => Refresh();

    protected override void OnHide()
    {
        isTaken = false;
        Taken.Active = false;
        Annotated.Active = false;
    }

    static string NameOf(ModScript mod) => mod.GetNameWithColor() + Lang.Instance.ToHangleConsonant3(mod.name);

    void Refresh()
    {
        if (isTaken) return;
        var (mod, left) = (ModScript.GET(Mod), Left);
        ModImage.Object.Active = mod != null;
        if (mod != null) ModImage.Sprite = mod.GetImage();
        TimeSlip.Active = mod != null && left > 0;
        Busy.Active = mod != null && left > 0;
        Done.Active = mod != null && left == 0;
        if (left != shown) Time.Text = GetTimeString(shown = left);
    }

    void TakeMod()
    {
        int price = ModDecryption.Price((int)Rank, Left);
        if (UserData.Instance.Chip < price)
        {
            PopupMessage.NOT_ENOUGH_CHIP(price);
            return;
        }
        IgnoreClicks.ON(1);
        TombstoneDetoxMod.Request((int)Rank, WhileAlive((TombstoneDetoxMod reply) =>
        {
            if (reply.IsSucceed() && Running && ModScript.GET(reply.r_mod_id) is { } mod)
                Start(Reveal(mod, reply.u_chip > 0));
        }));
    }

    IEnumerator<Wait> Reveal(ModScript mod, bool isHurried)
    {
        isTaken = true;
        if (isHurried) yield return Wait.Seconds(PaidResultDelay);
        bool isAnnotated = mod.ParentID > 0;
        TimeSlip.Active = false;
        Busy.Active = false;
        Done.Active = false;
        Taken.Active = !isAnnotated;
        Annotated.Active = isAnnotated;
        ModImage.Sprite = mod.GetImage();
        yield return Wait.Seconds(ModNameDelay);
        PopupMessage.MSG(null, "",
            Lang.Format(isAnnotated ? "TOMBSTONE_DECRYPTION_RESULT_1" : "TOMBSTONE_DECRYPTION_RESULT_0", NameOf(mod)),
            modal: true, null);
        yield return Wait.Seconds(GlowSeconds);
        isTaken = false;
        Taken.Active = false;
        Annotated.Active = false;
    }
}
