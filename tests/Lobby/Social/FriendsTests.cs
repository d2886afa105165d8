/*
 * Checks what a player sees when somebody else acts on the same server. Ada plays in the game
 * under test, while Momo and Uta are Player objects that call the server's methods directly by
 * Ask. Most tests first bring Ada into a clan and wait until her own name is in
 * connect_member_list, because the news about the clan arrives over that chat connection. Then the
 * other player acts, and the test waits for ClanData, a badge or a popup to follow without a new
 * sign-in.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Rules;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>Two players on one server: one uses the game, the other one only sends requests.</summary>
public sealed class FriendsTests : AccountBed
{
    [Test]
    public async Task Challenged_player_sees_a_friendly_match_from_the_own_side()
    {
        await Begin();
        Change(account => account.Gold = 5000);
        // The gold was added to the stored account only. Signing in anew makes the game know it
        // before the clan is founded.
        DiscardDataAndSignIn();
        bool isFounded = false;
        // The clan is open, so Momo's ClanJoin below makes her a member without Ada's consent.
        ClanCreate.Request("OddSocks", true, _ => isFounded = true);
        Until(() => isFounded, "a clan");
        // Shares Time with this test, so that both players live at the same moment.
        using var momo = new Player(Server, "there") { Time = Time };
        momo.Register("Momo");
        // Clans are joined by number, which ClanIntroduce finds by name.
        momo.Ask("Game/ClanJoin", ("seq", momo.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!));
        var match = momo.Ask("Game/FriendlyStart", ("nickname", "Ada"));
        // Momo reports a victory, built from her own stored lineup and the enemies that
        // FriendlyStart has sent. The empty change is only a way to read her account. A reply
        // without E means that the server has accepted the log.
        Assert.That(
            momo.EndBattle("Game/FriendlyEnd",
                BattleLogText.WriteVictory(Change("momo", _ => { }).GetLineup(LineupKind.Friendly),
                    match["enemy_hero_info"]!))["E"], Is.Null);

        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.clan, null);
        // The view can be used only after the scene has loaded and the change of views has ended.
        Until(() =>
            UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView(),
            "the clan view", step: 0.1f);
        CloseDailyPopups();
        Tap("MainView/Tabs/Row/Friendly");
        // Momo has won, so Ada must read it the other way round: her own name first, and the
        // result as a defeat.
        string lost = $"<color=redL>{Lang.MSG("DEFEAT")}</color>";
        Until(() => Loop.Scenes.Find("FriendlyView/Right/Board/View/Content")!.Children is [var slip, ..]
            && slip.Get<Label>("Content")!.Text == Lang.Format("CLAN_FRIENDLY_RECORD", "Ada", "Momo", lost),
            "a message about the defeat", 10, step: 0.1f);
    }

    [Test]
    public async Task Clan_application_reaches_the_captain_at_once_and_the_answer_the_applicant()
    {
        await Begin();
        using var momo = new Player(Server, "there") { Time = Time };
        momo.Register("Momo");
        Change("momo", account => account.Gold = 5000);
        // Not open to everybody, so Ada's request waits for an answer instead of making her a
        // member.
        momo.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "False"));
        DiscardDataAndSignIn();
        var company = ClanData.Instance;
        bool isAsked = false;
        ClanList.Request(0, _ => ClanJoin.Request(Seq("OddSocks"), reply =>
        {
            // The requests are sent without the clan page, so the callback itself enters the
            // application into ClanData.
            company.setClanData(reply.name, "Momo", waits: true);
            isAsked = true;
        }));
        // Momo mustn't answer before the chat is connected, or the test wouldn't show that the
        // answer arrives over it.
        Until(() => isAsked && ChattingPopupManager.Instance.AllChatDataList.Count > 0,
            "the application, and the first reply of the chat");
        momo.Ask("Game/ClanAccept", ("nickname", "Ada"));
        Until(() => company.state == ClanData.State.Join && Loop.Scenes.Get<PopupAlarm>()?.TitleText.Text == "OddSocks",
            "the answer", 10);
        // Ada is connected to the clan chat only after she has become a member. The changes of
        // rank below need this connection.
        Until(() => company.connect_member_list.Contains("Ada"), "the connection to the clan chat", 10);

        momo.Ask("Game/ClanAppointment", ("nickname", "Ada"));
        Until(() => company.IsClanStaff, "the rank of mate", 10);
        Until(() => Loop.Scenes.Get<PopupAlarm>()?.DescText.Text == Lang.MSG("CLAN_NOW_MATE"),
            "a notice of the new rank", 10);
        momo.Ask("Game/ClanMandate", ("nickname", "Ada"));
        Until(() => Loop.Scenes.Get<PopupAlarm>()?.DescText.Text == Lang.MSG("CLAN_NOW_CAPTAIN"),
            "a notice that she is captain", 10);
        bool isMate = false;
        // Ada hands the leadership back by a request of her own. Momo needs it for the dismissal
        // and the expulsion at the end.
        ClanMandate.Request("Momo", reply => isMate = reply.IsSucceed());
        Until(() => isMate, "Momo is captain again");
        using var uta = new Player(Server, "elsewhere") { Time = Time };
        uta.Register("Uta");
        uta.Ask("Game/ClanJoin", ("seq", Seq("OddSocks")));
        // Ada isn't the captain any more, but still has to learn about the applicant.
        Until(() => company.joinWaitCount == 1 && NotificationBadges.HasBadge("ClanButton"),
            "the badge for the new applicant", 10);

        momo.Ask("Game/ClanDismissal", ("nickname", "Ada"));
        momo.Ask("Game/ClanExile", ("nickname", "Ada"));
        Until(() => company.state == ClanData.State.None, "the end of the membership", 10);
        Assert.That(company.connect_member_list, Is.Empty, "nobody of the former clan can be invited any more");

        // Asks through Momo, who can look up any clan by name. The clan must exist, as a reply
        // without one makes this throw.
        long Seq(string clan) => (long)momo.Ask("Game/ClanIntroduce", ("name", clan))["clan"]!["seq"]!;
    }

    /// <summary>Lets a friend found a clan, which the player joins.</summary>
    async Task<Player> JoinFriendsClan()
    {
        await Begin();
        // Not disposed here: the player is returned, and the caller has to dispose it.
        var momo = new Player(Server, "there") { Time = Time };
        momo.Register("Momo");
        Change("momo", account => account.Gold = 5000);
        momo.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        DiscardDataAndSignIn();
        bool hasJoined = false;
        long clan = (long)momo.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!;
        // Only the reply is awaited, and the game's own clan data stay as they are. Callers
        // therefore sign in anew before they look at the clan.
        ClanJoin.Request(clan, _ => hasJoined = true);
        Until(() => hasJoined, "the reply");
        return momo;
    }

    [Test]
    public async Task Player_who_is_expelled_during_a_battle_is_told_afterwards()
    {
        using var momo = await JoinFriendsClan();
        DiscardDataAndSignIn();
        // Without this connection, the expulsion couldn't reach the game during the battle.
        Until(() => ClanData.Instance.connect_member_list.Contains("Ada"), "the connection to the clan chat", 10);
        WorldMode.Choose(1, 1, "1");
        GameMaster.Instance.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "a battle", step: 0.2f);

        momo.Ask("Game/ClanExile", ("nickname", "Ada"));
        Until(() => ClanData.Instance.state == ClanData.State.None, "the end of the membership", 10);
        // The membership has already ended at this point. The additional second gives a popup the
        // chance to appear wrongly before the next line looks for it.
        SecondsOnline(1);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "nothing covers the battle");
        // Leaving the battle is what brings up the message that was held back.
        GameMaster.Instance.SceneToUIFlow(View.main, null);
        Until(() => Loop.Scenes.Get<PopupMessage>()?.Desc!.Text == Lang.Format("CLAN_NO_LONGER", "OddSocks"),
            "the message in the lobby", step: 0.1f);
    }

    [Test]
    public async Task Clan_page_shows_who_is_online_also_after_a_broken_connection()
    {
        using var momo = await JoinFriendsClan();
        // Must exist before the sign-in, so that the game's connections run over it and can be
        // broken.
        await using var line = new ConnectionProxy(Server.Address);
        DiscardDataAndSignIn();
        EnterView(View.clan);
        Tap("MainView/Tabs/Row/Member");
        // Momo counts as online as long as this connection is open, and the end of the block
        // closes it.
        using (await TestConnection.Open(momo.SignIn(), "Connect"))
        {
            Until(() => IsOnline("Momo"), "she is online", 10);
            Lose();
            // Without a connection the game can't know who is there, so it must not go on showing
            // the old state.
            Until(() => !IsOnline("Momo"), "nobody knows who is online", step: 0.1f);
            Restore();
            Until(() => IsOnline("Momo"), "she is still online", step: 0.1f);
            // The line is cut before Momo leaves, so Ada misses the message about it. After the
            // reconnect, the game has to learn it from a fresh list.
            Lose();
        }
        Restore();
        Until(() => IsOnline("Ada") && !IsOnline("Momo"), "she has left meanwhile", step: 0.1f);

        // Sets the losses before cutting, because otherwise the game could reconnect at once over
        // a line that still works.
        void Lose()
        {
            (line.LosesRequests, line.LosesReplies) = (true, true);
            line.Cut();
            Until(() => !Nets.IsOpenClanChatting, "the connection is lost");
        }

        void Restore()
        {
            (line.LosesRequests, line.LosesReplies) = (false, false);
            // Attempts made during the loss may still wait for a reply that was dropped. Cutting
            // them makes the game try again over the working line.
            line.Cut();
            Until(() => Nets.IsOpenClanChatting, "a new connection", step: 0.1f);
        }

        // Looks for the active mark in the member's row. A missing row or mark counts as offline.
        static bool IsOnline(string nickname) =>
            Loop.Current.Scenes.Get<ClanInfoView>()!.Content.Object.Find($"{nickname}/Steam") is { Active: true };
    }

    [Test]
    public async Task Founder_sees_a_new_applicant_on_every_page_and_finds_new_clans()
    {
        await Begin();
        Change(account => account.Gold = 5000);
        DiscardDataAndSignIn();
        bool isFounded = false;
        ClanCreate.Request("OddSocks", false, _ => isFounded = true);
        Until(() => isFounded, "a clan");
        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.clan, null);
        Until(() =>
            UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView(),
            "the clan view", step: 0.1f);
        CloseDailyPopups();
        Tap("MainView/Tabs/Row/List");
        // The mark on the tab of the members, seen from the list of clans. It shows that the news
        // reaches a page other than the one with the applicants.
        var mark = Loop.Scenes.Find("ClanListView/Tabs/Row/Member/Mark")!;
        Until(() => ClanData.Instance.connect_member_list.Contains("Ada"), "the chat of the clan");
        // Checked after the chat is connected and before anybody applies, so the mark below can
        // only come from Momo.
        Assert.That(mark.Active, Is.False);

        using Player momo = new(Server, "there") { Time = Time }, uta = new(Server, "elsewhere") { Time = Time };
        momo.Register("Momo");
        uta.Register("Uta");
        momo.Ask("Game/ClanJoin", ("seq", momo.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!));
        Until(() => mark.Active, "the mark at the members", 10);
        Assert.That(ChattingPopupManager.Instance.ClanChatDataList.Select(line => line.contents),
            Does.Contain(Lang.Format("CLAN_NOTICE_APPLICANTS", 1)));
        // The withdrawal must arrive as well, or the mark would announce an applicant who is gone.
        momo.Ask("Game/ClanJoinCancel");
        Until(() => !mark.Active, "the end of the application", 10);

        // Gives Uta the gold for a clan, and the language of Ada's account, so that the two don't
        // differ in it.
        Change("uta", account => (account.Gold, account.Language) = (5000, ReadAccount().Language));
        uta.Ask("Game/ClanCreate", ("name", "Teapots"), ("visible", "True"));
        Tap("ClanListView/Tabs/Row/List");
        Until(() => Listed("Teapots"), "the new clan in the list", 10);

        // Scrolls to the end at each check, because the list loads further pages only then and the
        // new clan may be on a later one.
        bool Listed(string clan)
        {
            var view = Loop.Scenes.Get<ClanGuestView>()!.View;
            view.Offset = view.Reach;
            return Loop.Scenes.Find($"ClanListView/Right/View/Content/{clan}") != null;
        }
    }

    [Test]
    public async Task Reported_clan_member_disappears_from_the_chat_and_a_disbanded_clan_says_so_once()
    {
        const int Pepper = 11, Lunch = 111; // A mod, and the research that requires it.
        await Begin();
        using var momo = new Player(Server, "there") { Time = Time };
        momo.Register("Momo");
        Change("momo", account => account.Gold = 5000);
        momo.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        long seq = (long)momo.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!;
        bool isIn = false;
        ClanJoin.Request(seq, _ => isIn = true);
        Until(() => isIn, "the clan");
        Change(account => account.Mods[Pepper] = 3);
        DiscardDataAndSignIn();
        EnterView(View.clan);
        // Taken after the sign-in, so that it is the instance the game uses from then on.
        var talk = ChattingPopupManager.Instance;
        Until(() => ClanData.Instance.connect_member_list.Contains("Ada") && talk.AllChatDataList.Count > 0,
            "the chats");

        using (var line = await TestConnection.Open(momo.SignIn(), "Connect"))
        {
            await line.SendMessage("ClanChat", new { msg = "A rude word" });
            Until(() => talk.ClanChatDataList.Exists(said => said.nickname == "Momo"), "the line", 10);
            talk.OnChattingPanel();
            // Gives the panel time to open before its tab is tapped.
            Seconds(0.5f);
            Tap("Tabs/Clan");
            var slips = new List<GameChat>();
            talk.ChattingPopupPanel!.Content.Object.CollectBelow(slips);
            // Fails if there is more than one line of Momo, so the report surely concerns the one
            // sent above.
            var slip = slips.Single(one => one.Name.Text == "Momo");
            // The click on the name comes first and the report second, as a player would do it.
            Ui.Click(slip, "OnClickNickname");
            Seconds(0.2f);
            Ui.Click(slip, "OnClickDeclare");
            Tap("Answers/Yes");
            // Both lists are searched, since the reported player has to vanish from the general
            // chat too.
            Until(() => talk.AllChatDataList.Concat(talk.ClanChatDataList).All(said => said.nickname != "Momo"),
                "the reported lines disappear", 10);
            Assert.That(Reports, Has.Some.Contains("A rude word"));
            Tap("Answers/Ok");
            talk.CloseChattingPanel();
            Seconds(1);
        }

        Tap("MainView/Tabs/Row/Research");
        Tap($"ResearchView/Left/Cloth/{Lunch}");
        Until(() => Ui.Reaches("ResearchView/Right/Detail/TraceButton"), "the list of missing mods", 10);
        Tap("ResearchView/Right/Detail/TraceButton");
        // The box stays open on purpose while the clan is disbanded: a donation to a clan that no
        // longer exists must not remain on the screen.
        Until(() => Ui.Reaches("ClanDonationPopup/Box/Buttons/Donate"), "the donation box", 10);
        momo.Ask("Game/ClanDeconstruction");
        Until(() => ClanData.Instance.state == ClanData.State.None, "the end of the clan", 10);
        SecondsOnline(3);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.Format("CLAN_NO_LONGER", "OddSocks")));
        Tap("Answers/Ok");
        // Leaves time for a second message about the same event, which the assertion below rules
        // out.
        SecondsOnline(1);
        Assert.That((Loop.Scenes.Get<PopupMessage>(), Loop.Scenes.Get<ClanDonationPopup>()),
            Is.EqualTo(((PopupMessage?)null, (ClanDonationPopup?)null)), "one message, and the box is closed");
    }

    [Test]
    public async Task Login_on_another_device_is_reported_on_the_first_at_once()
    {
        await Begin();
        GameMaster.Instance.SceneToUIFlow(View.main, null);
        // The login elsewhere is reported over the game chat, so that connection has to be open
        // before the other device signs in.
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && Nets.IsOpenGameChatting,
            "the main view", step: 0.1f);
        CloseDailyPopups();
        using var other = new Player(Server, "there");
        // The same guest account as the game's, so this is one player on two devices and not a
        // second player.
        other.SignIn(ReadAccount().Guest);
        Until(() => Loop.Scenes.Get<PopupMessage>()?.Desc.OrNull()?.Text == Lang.ERROR_MSG(ErrorCode.OtherDevice),
            "a popup about the login on another device", 10);
    }
}
