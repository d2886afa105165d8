using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>Details of a party member, with buttons that only the party's master can use.</summary>
public sealed class ConquestMemberInfo : Screen
{
    /// <summary>
    /// Height of the panel (Height), and of the buttons at its bottom that only the party's master sees (Buttons).
    /// </summary>
    const float Height = 300, Buttons = 76;

    PartyUserData? userData;

    public required SceneObject Nickname { get; set; }
    public required Label Clanname { get; set; }
    public required Label Contribute { get; set; }
    public required SceneObject Faces { get; set; }
    public required SceneObject Banish { get; set; }
    public required SceneObject Delegate { get; set; }

    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    public void SetData(PartyUserData user_data)
    {
        userData = user_data;
        Object.Active = true;
        Nickname.GetBelow<Label>(hiddenToo: true)!.ShowVerbatim(user_data.nickname);
        Clanname.ShowVerbatim(user_data.clanname == "" ? Lang.MSG("INDEPENDENT") : user_data.clanname);
        Contribute.Text = Lang.Format("CONQUEST_MARCHES", user_data.contribute);
        for (int i = 0; i < Faces.Children.Count; i++)
        {
            var cell = Faces.Children[i];
            var hero = StageUnitScript.GET(user_data.line_up.ElementAtOrDefault(i));
            var face = user_data.Faces.ElementAtOrDefault(i);
            cell.Active = hero != null;
            if (hero == null) continue;
            cell.Get<Image>()!.Sprite = Resources.Load<Sprite>($"cell/portrait_{(int)hero.race}");
            cell.GetBelow<Portrait>(hiddenToo: true)!.Figure = face ?? "";
        }
        ShowButtons();
    }

    public void OnClickBanish() => Confirm("BANISH", "CONQUEST_BANISH_QUESTION", ConquestExile.REQ);

    public void OnClickDelegate() => Confirm("DELEGATE", "CONQUEST_MASTER_DELEGATE_QUESTION", ConquestMandate.REQ);

    public void Shut() => Object.Active = false;

    protected override void OnCreate() => Object.Add<Popup>().CloseAction = Shut;

    /// <summary>
    /// Updates the panel in each frame, because the member can leave and the master can change at any time.
    /// </summary>
    protected override void OnFrame()
    {
        ShowButtons();
        if (!Party.UserList.Exists(one => one.nickname == userData?.nickname)) Shut();
    }

    void ShowButtons()
    {
        Banish.Active = Delegate.Active = Party.IsPartyMaster();
        var sheet = Object.Get<Rect>()!;
        sheet.Size = sheet.Size with { Y = Party.IsPartyMaster() ? Height : Height - Buttons };
    }

    void Confirm(string title, string question, Action<string> request)
    {
        if (userData is not { } one) return;
        PopupMessage.QUESTION(null, Lang.MSG(title), Lang.Format(question, Lang.Escape(one.nickname)), "", modal: true,
            () =>
            {
                Shut();
                request(one.nickname);
            }, null);
    }
}
