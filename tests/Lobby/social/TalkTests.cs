/*
 * Tries the chat during a running battle: a typed line, a ready phrase, a find that is announced
 * by itself, and a line that outlasts the loss of the server. The one test counts its own lines
 * from 1 to 4, so a line lost or sent twice at any step would break the later counts. Write and
 * Type work the input field, Own picks the player's lines from the data, and LastSlip reads what
 * the board shows.
 */
using Fablemarch.Game.Net.WebSocket;
using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby.Tests;

public sealed class TalkTests : OnlineBed
{
    static ChattingPopupManager Talk => ChattingPopupManager.Instance;

    static ChattingPopupPanel Board => Talk.ChattingPopupPanel!;

    static float BattleTime => FactoryManager.Instance!.ResourceManager.gameTimeManager.GetTime();

    [Test]
    public async Task One_talks_in_the_middle_of_a_battle_and_goes_on_when_the_line_was_cut()
    {
        string accounts = Path.Combine(FileInOutput.Folder, "accounts.db");
        await ServeFrom(accounts);
        Gallery.Open("adventure");
        Until(() => GameMaster.Instance.LoadedScene == GameMaster.SceneType.STAGE && GameMaster.Instance.isLoadingComplete, "the battle");
        Until(() => Nets.IsOpenGameChatting && Talk.AllChatDataList.Count > 0, "the talk of the last two hours");
        Until(() => BattleTime > 1, "the fight");
        float before = BattleTime;

        Ui.Click("Menu/Chat");
        Seconds(0.5f);
        Assert.That(BattleTime, Is.GreaterThan(before), "the battle goes on behind it");
        Ui.Click("Menu/Pause"); // Else a busy machine's server would answer after its end.
        Write("Who is <b>awake</b>?");
        Until(() => Own().Length == 1, "one's own line");
        // The tags must stand there as typed; they are text and no formatting.
        Assert.That(LastSlip(), Is.EqualTo("Who is <b>awake</b>?"));

        Ui.Click("Foot/Macro");
        Seconds(0.1f);
        Ui.Click("MacroChattingContent/Phrase");
        Until(() => Own().Length == 2, "the phrase");

        // The hero is put straight into the player's data, and the line about it must follow
        // without anything being typed.
        UserData.Instance.IncResouce(RecordManager.Place.Ball, new AddResourceData().AddHero(LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, true)![0]!.ID), "", false);
        Until(() => Own().Length == 3, "the find");
        Assert.That(Own()[2].kind, Is.EqualTo(Kind.Looting));

        // Send is clicked while the line is cut, and the text must stay in the field. After the
        // return " the end." is added to it, and Enter sends the whole as one line.
        Type("This is not yet");
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        Until(() => !Nets.IsOpenGameChatting, "the loss");
        Ui.Click("Foot/Send");
        Seconds(5);
        // The same file and the same port as before, so that the client finds its account again at
        // the address it knows.
        await ServeFrom(accounts, port);
        Until(() => Nets.IsOpenGameChatting, "the connection");
        Type(" the end.");
        Ui.Press(Key.Enter);
        Until(() => Own().Length == 4, "all lines, each once");
        Assert.That((Own()[3].contents, Board.ChattingInput.Text), Is.EqualTo(("This is not yet the end.", "")));
        Ui.Press(Key.Back);
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Assert.That(Board.Object.Active, Is.False);
    }

    void Write(string text)
    {
        Type(text);
        Ui.Click("Foot/Send");
    }

    void Type(string text)
    {
        Ui.Click("Foot/ChattingInput");
        Ui.Type(text);
    }

    static ChatData[] Own() => [.. Talk.AllChatDataList.Where(line => line.IsOwn)];

    /// <summary>
    /// Hidden slips are passed over, so the last one shown wins; with none shown the text is empty.
    /// </summary>
    string LastSlip()
    {
        Seconds(0.1f);
        string last = "";
        foreach (var slip in Board.Content.Object.Children)
            if (slip.Active) last = slip.Get<GameChat>()!.Contents.Text;
        return last;
    }
}
