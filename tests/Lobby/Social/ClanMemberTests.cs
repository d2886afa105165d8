/*
 * Lets several players act in one clan and checks what the game of one of them, Ada, shows. Ada
 * plays through the real screens, while the others are Player objects that send requests straight
 * to the server. Found must come first, since it signs Ada in, creates the clan and waits for her
 * clan chat; Join then adds the others. After each action the tests wait with Until, because the
 * news reaches Ada's game some time after the server has answered.
 */
using System.Text;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>Two players in one clan: each sees at once what the other one does.</summary>
public sealed class ClanMemberTests : AccountBed
{
    /// <summary>
    /// IDs of a mod, an item and a research, in this order. The first two are donated to the third.
    /// </summary>
    const int Pepper = 11, Lunchbox = 1105, Lunch = 111;

    /// <summary>A mod that is rare enough to be announced.</summary>
    int great;

    static ClanData Company => ClanData.Instance;

    static ClanView Rooms => UIViewManager.Instance.GetUIView(View.clan)!.Object.Get<ClanView>()!;

    [Test]
    public async Task Each_clan_member_sees_what_the_other_does()
    {
        await Found();
        using var momo = new Player(Server.Address, "there");
        var login = momo.Register("Momo");
        Join(momo);
        Until(() => Board.Contains("Momo", StringComparison.Ordinal), "a message about the new member");
        Rooms.SetViewAndInitUI(ClanView.CLAN_VIEW_TYPE.MEMBER);
        Until(() => Mug != null, "the member in the list");
        // Registering and joining are single requests and don't make a member appear online. Only
        // the open connection below does.
        Assert.That(Mug!.Find("Steam")!.Active, Is.False);
        // The block ends the connection on purpose: the check after it waits until Momo is shown
        // as offline.
        using (var line = await TestConnection.Open(login, "Connect"))
        {
            // The same mod is won in a battle first and from a ball second. If the battle's mod
            // were announced too, the loop below would stop at that earlier message and the check
            // of the place would fail.
            foreach (var place in (ReadOnlySpan<RewardPlace>)[RewardPlace.World, RewardPlace.Ball])
                UserData.Instance.IncResouce(place, new AddResourceData().AddMod(great), "", true);
            Until(() => Mug!.Find("Steam")!.Active, "the member is online");
            // Skips events about other things until one names a mod. The data is JSON in Base64.
            string heard = "";
            while (!heard.Contains("mod_id", StringComparison.Ordinal))
                heard = Encoding.UTF8.GetString(
                    Convert.FromBase64String((string)(await line.Receive("ClanEventChat"))["data"]!));
            Assert.That(heard, Does.Contain($"\"place\":{(int)RewardPlace.Ball},\"mod_id\":{great}"),
                "only mods from balls are announced, not those from battles");
            await line.SendMessage("ClanChat", new { msg = "<b>Tea?</b>" });
            Until(() =>
                ChattingPopupManager.Instance.ClanChatDataList.Exists(said =>
                    said.nickname == "Momo" && said.contents.Contains("Tea?", StringComparison.Ordinal)),
                "the sent line");
        }
        Until(() => !Mug!.Find("Steam")!.Active, "the member is offline");

        Rooms.SetViewAndInitUI(ClanView.CLAN_VIEW_TYPE.MY_CLAN);
        // Error returns "0" when the server has accepted the request.
        Assert.That(momo.Error("Game/ClanAttendance"), Is.EqualTo("0"));
        Until(() => Rooms.MainView.SituationAttendanceText1.Text == "1/50", "the number of present members");
        // Exactly the amounts of the donation below: 20 of mod 11 and 3 of item 1105.
        Change($$"""'$.Mods', json('{"{{Pepper}}":20}'), '$.Items', json('{"{{Lunchbox}}":3}')""");
        // Nobody waits for this reply. Instead, the next step repeats Momo's request until her new
        // grade permits it.
        ClanAppointment.Request("Momo", null);
        Until(() => momo.Error("Game/ClanChangeMsg", ("msg", "Come in!")) == "0",
            "the member may change the clan's message");
        // The parts of a tuple are evaluated from left to right, so the donation is made before
        // the reward of the research is asked for.
        Assert.That(
            (momo.Error("Game/ClanResearchDonation", ("research_id", Lunch), ("mod_id", Pepper), ("mod_count", 20),
                ("item_id", Lunchbox), ("item_count", 3)),
                momo.Error("Game/ClanResearchReward", ("research_id", Lunch))),
            Is.EqualTo(("0", "0")));
        Until(() =>
            Rooms.MainView.Middle.Find("PassiveBuffs")!.Active
            && Company.GetBattleCostDiscountValue(LineupManager.KIND.LEAGUE) < 1, "the effect of the research");

        string[] reminders = [Lang.MSG("CLAN_NOTICE_ATTENDANCE"),
            Lang.Format("CLAN_NOTICE_MISSION", ClanMissionScript.GET(1)!.name)];
        // EquivalentTo ignores the order but counts duplicates, so a reminder that was added again
        // after a reconnect would fail here.
        Assert.That(
            ChattingPopupManager.Instance.ClanChatDataList.Select(line => line.contents).Where(reminders.Contains),
            Is.EquivalentTo(reminders), "each reminder appears once");

        Rooms.SetViewAndInitUI(ClanView.CLAN_VIEW_TYPE.MEMBER);
        Until(() => Mug != null, "the members");
        Assert.That(momo.Error("Game/ClanSecession"), Is.EqualTo("0"));
        Until(() => Mug == null, "the member has left");
    }

    [Test]
    public async Task Each_clan_grade_has_its_own_buttons_for_every_member()
    {
        await Found();
        using Player momo = new(Server.Address, "one"), lulu = new(Server.Address, "two"),
            kim = new(Server.Address, "three");
        foreach (var (player, name) in new[] { (momo, "Momo"), (lulu, "Lulu"), (kim, "Kim") })
        {
            player.Register(name);
            // Closes the clan to direct entry just before Kim asks. Momo and Lulu are members at
            // once, while Kim remains an applicant, which gives the rows with ClanReject and
            // Approve.
            if (player == kim) Do<ClanChangeType>(done => ClanChangeType.Request(false, done));
            Join(player);
        }
        // Makes Momo a manager, so that the list has a captain, a manager, a member and an
        // applicant.
        Do<ClanAppointment>(done => ClanAppointment.Request("Momo", done));
        Rooms.SetViewAndInitUI(ClanView.CLAN_VIEW_TYPE.MEMBER);
        Assert.That(Buttons(ClanData.CLAN_GRADE.MASTER),
            Is.EqualTo(
                "Ada: Seceesion ClanDestroy, Momo: DISMISSAL ASSIGNMENT, Lulu: BANISH DELEGATE, Kim: ClanReject Approve"));
        Tap("MemberView/Left/View/Content/Ada");
        Tap("MemberView/Left/View/Content/Ada"); // The second tap shows the buttons.
        Tap("Ada/Buttons/Button1");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.ERROR_MSG(ErrorCode.CaptainStays)),
            "a captain isn't asked whether to leave");
        Tap("Answers/Ok");
        // Hands the clan to Momo. Ada becomes a manager, who can still decide about applicants but
        // has no buttons for other members.
        Do<ClanMandate>(done => ClanMandate.Request("Momo", done));
        Rooms.SetViewAndInitUI(ClanView.CLAN_VIEW_TYPE.MEMBER);
        Assert.That(Buttons(ClanData.CLAN_GRADE.MANAGER),
            Is.EqualTo("Ada: Seceesion, Momo: , Lulu: , Kim: ClanReject Approve"));
        Assert.That(momo.Error("Game/ClanDismissal", ("nickname", "Ada")), Is.EqualTo("0"));
        // The popup about the lost grade lies over the list and must be closed before Buttons can
        // tap the rows.
        Until(() => Ui.Reaches("Answers/Ok"), "a popup", step: 0.1f);
        Tap("Answers/Ok");
        Assert.That(Buttons(ClanData.CLAN_GRADE.MEMBER), Is.EqualTo("Ada: Seceesion, Momo: , Lulu: , Kim: "));

        // Ada is excluded while another view covers the clan, so the clan view has to notice the
        // change when she comes back.
        GoTo(View.relayStation, () => UIViewManager.Instance.PushView(View.relayStation));
        Assert.That(momo.Error("Game/ClanExile", ("nickname", "Ada")), Is.EqualTo("0"));
        Until(() => Company.state == ClanData.State.None, "the dismissal");
        GoTo(View.clan, UIViewManager.Instance.GoBack);
        Assert.That((Rooms.MemberView.Running, Rooms.ClanListView.Running), Is.EqualTo((false, true)),
            "the dismissed player doesn't return to the list of members");

        void GoTo(View view, Action go)
        {
            go();
            Until(() => UIViewManager.Instance.NowView() == view && !UIViewManager.Instance.IsChangingView(),
                $"the view {view}");
        }
    }

    /// <summary>The buttons that each member's row shows.</summary>
    string Buttons(ClanData.CLAN_GRADE grade)
    {
        string[] all = ["Ada", "Momo", "Lulu", "Kim"],
            labels = ["Seceesion", "ClanDestroy", "DISMISSAL", "ASSIGNMENT", "BANISH", "DELEGATE", "ClanReject",
                "Approve"];
        // Both the new grade and all four rows must be there, or the buttons of the former grade
        // could be read.
        Until(() => Company.clanGrade == (int)grade && Array.TrueForAll(all, name => MugOf(name) != null),
            $"everybody, as {grade}");
        // Select is lazy, so each row is tapped and read before the next one is tapped. A row
        // without buttons gives its name and nothing more, as in "Momo: ".
        return string.Join(", ", all.Select(name =>
        {
            Tap($"MemberView/Left/View/Content/{name}");
            // The first tap may only select the row. A row that shows nothing after the second tap
            // has no buttons for this grade.
            if (!Buttons().Active) Tap($"MemberView/Left/View/Content/{name}");
            var shown = Enumerable.Range(1, 2).Where(i => Buttons().Active && Buttons().Find($"Button{i}")!.Active)
                .Select(i => Buttons().Get<Label>($"Button{i}/ButtonText{i}")!.Text);
            // Turns the shown text back into its key, so the expectations don't depend on the
            // language. A text that belongs to none of the keys throws.
            return $"{name}: {string.Join(' ', shown.Select(text => labels.First(label => Lang.MSG(label) == text)))}";

            SceneObject Buttons() => MugOf(name)!.Find("Buttons")!;
        }));
    }

    async Task Found()
    {
        await Begin();
        // Needs the game's scripts, so it follows Begin. The account change below uses the ID.
        great = ModScript.GET_LIST().First(mod => mod.Rank == UIDefine.RANK.SUPER).ID;
        ChangeAndSignIn($$"""'$.Gold', 3000, '$.Mods', json('{"{{great}}":1}')""");
        ClanCreate.Request("OddSocks", true, _ => Company.setClanData("OddSocks", "Ada", false));
        // Ada is listed here once her own connection to the clan chat stands. Without it, news of
        // the other members wouldn't reach her.
        Until(() => Company.connect_member_list.Contains("Ada"), "the connection to the clan chat");
        EnterView(View.clan);
    }

    /// <summary>
    /// The server takes a clan by its number, so the name is looked up first.
    /// </summary>
    static void Join(Player player)
    {
        var seq = player.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!;
        Assert.That(player.Error("Game/ClanJoin", ("seq", seq)), Is.EqualTo("0"));
    }

    /// <summary>
    /// Turns a request with a callback into a step that waits for the reply and fails unless it
    /// succeeded.
    /// </summary>
    void Do<T>(Action<Action<T>> ask) where T : HttpHandler
    {
        T? answer = null;
        ask(reply => answer = reply);
        Until(() => answer != null, typeof(T).Name);
        Assert.That(answer!.IsSucceed());
    }

    /// <summary>
    /// The text of the first entry on the clan's main page, which must have at least one.
    /// </summary>
    static string Board => Rooms.MainView.Content.Object.Children[0].Get<Label>("Content")!.Text;

    static SceneObject? Mug => MugOf("Momo");

    /// <summary>
    /// An inactive row counts as missing, so null also means that a member has left the list.
    /// </summary>
    static SceneObject? MugOf(string nickname) =>
        Rooms.MemberView.Content.Object.Find(nickname) is { Active: true } mug ? mug : null;
}
