namespace Fablemarch.Lobby;

/// <summary>
/// Panel for one place in a conquest party: the member's name and state, and the phrase that he says. An empty place
/// can offer to invite a player.
/// </summary>
public sealed class ConquestGameUser : Component
{
    /// <summary>Seconds for which a phrase is shown.</summary>
    const float PhraseSeconds = 4;

    /// <summary>Seconds for which the speech bubble disappears before it shows the same phrase again.</summary>
    const float RepetitionSeconds = 0.15f;

    /// <summary>
    /// Vertical position of the speech bubble: BubbleYAtCampfire at the campfire, BubbleYOnMap on the map.
    /// </summary>
    const float BubbleYAtCampfire = 418, BubbleYOnMap = 148;

    PartyUserData? userData;
    string? unsent;

    public enum UserState { None, Master, Normal, Ready, BadConnect }

    public UserState state { get; private set; }

    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    bool IsOwn => userData?.nickname == UserData.Instance.Nickname;

    static bool HasStarted => Party.NowState == ConquestPartyManager.State.Game;

    /// <summary>Shows a member of the party, or an empty place.</summary>
    /// <param name="_isPlus">Whether to show the empty place with the button that invites a player.</param>
    /// <param name="face">
    /// Figure of the hero who stands for the member. He is shown on the map; before, he sits at the campfire.
    /// </param>
    public void SetData(PartyUserData? _userData, bool _isPlus, string? face)
    {
        if (_userData == null || _userData.nickname != userData?.nickname)
        {
            CancelAll();
            Part("MacroPanel").Active = false;
        }
        userData = _userData;
        Object.Active = userData != null || _isPlus;
        state = StateOf(userData);
        bool isAsked = IsOwn && state == UserState.Normal && !HasStarted;

        Part("IconPlus").Active = userData == null;
        Part("IconMaster").Active = state == UserState.Master;
        Part("IconError").Active = state == UserState.BadConnect;
        Part("IconReady").Active = state == UserState.Ready;
        Part("IconNotReady").Active = state == UserState.Normal && !isAsked && !HasStarted;
        Part("Face").Active = face != null && HasStarted;
        Part("Face").Get<Portrait>()!.Figure = face ?? "";
        Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(isAsked ? "button/primary" : "list/row");
        Write(isAsked);
    }

    static UserState StateOf(PartyUserData? member)
    {
        if (member == null) return UserState.None;
        if (Party.IsPartyMaster(member.nickname)) return UserState.Master;
        if (member.isBadConnect) return UserState.BadConnect;
        return member.isReady && !HasStarted ? UserState.Ready : UserState.Normal;
    }

    /// <summary>Shows the phrase with this ID in the speech bubble.</summary>
    public void OnReciveMacro(int macroId)
    {
        if (MacroScript.GET(macroId) is { } phrase) Say(phrase.desc);
    }

    public void Say(string text)
    {
        var bubble = Part("MacroPanel");
        bool isRepeated = bubble.Active && unsent == null && bubble.Part<Label>("MacroText").Text == text;
        unsent = null;
        ShowBubble(text, "ink");
        if (isRepeated)
        {
            bubble.Active = false;
            After(RepetitionSeconds, () => bubble.Active = true);
        }
        After(PhraseSeconds, () => bubble.Active = false);
    }

    /// <summary>Shows in grey what the player has said, while the server hasn't confirmed it.</summary>
    /// <param name="text">Null if everything is confirmed, or if it is too late to send it.</param>
    public void ShowUnsent(string? text)
    {
        if (text == unsent) return;
        unsent = text;
        if (text != null) ShowBubble(text, "ink3");
        else Part("MacroPanel").Active = false;
    }

    void ShowBubble(string text, string color)
    {
        var panel = Part("MacroPanel");
        panel.Active = true;
        if (panel.Get<Rect>() is { } bubble)
            bubble.Offset = bubble.Offset with { Y = HasStarted ? BubbleYOnMap : BubbleYAtCampfire };
        var words = panel.Part<Label>("MacroText");
        (words.Text, words.Color) = (text, Interface.Get(Loop).Palette[color]);
        CancelAll();
    }

    /// <summary>Shows the time until the player is removed from the party because he isn't ready.</summary>
    protected override void OnFrame()
    {
        bool isWaitedFor = IsOwn && Party.Readiness.SecondsUntilRemoval != null;
        Part("ReadyPanel").Active = isWaitedFor;
        if (isWaitedFor)
            Part("ReadyPanel")
                .Part<Label>("Label").Text =
                ConquestPartySearchPopup.Minutes(Party.Readiness.SecondsUntilRemoval!.Value);
    }

    SceneObject Part(string name) => Object.Find(name)!;

    /// <summary>
    /// Updates the texts of the place: the member's name and number of conquests, or the question whether the player
    /// himself is ready.
    /// </summary>
    void Write(bool isAsked)
    {
        Part("Ask").Active = isAsked;
        var (name, deeds) = (Part("UserName"), Part("UserContribute"));
        (name.Active, deeds.Active) = (!isAsked, !isAsked);
        name.Get<Label>()!.ShowVerbatim(userData?.nickname ?? "");
        deeds.Get<Label>()!.Text = userData == null ? "" : Lang.Format("CONQUEST_MARCHES", userData.contribute);
        foreach (var line in (ReadOnlySpan<SceneObject>)[name, deeds])
            if (line.Get<Rect>() is { } room)
                room.Offset = room.Offset with { X = state == UserState.Master ? 36 : 16 };
    }
}
