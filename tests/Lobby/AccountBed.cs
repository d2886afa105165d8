using Fablemarch.Game.Net.Http;
using Fablemarch.Server;
using Fablemarch.Server.Tests;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests with an account in a database file, so that a test can change the stored account.</summary>
public abstract class AccountBed : OnlineBed
{
    protected internal static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    protected virtual async Task Begin()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
    }

    /// <summary>Changes the stored account and signs in again.</summary>
    protected void ChangeAndSignIn(string changes)
    {
        Change(changes);
        DiscardDataAndSignIn();
    }

    protected static void Change(string changes, string table = "account")
    {
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = $"UPDATE {table} SET state = json_set(state, {changes}), mark = ''";
        command.ExecuteNonQuery();
    }

    /// <summary>The stored account.</summary>
    internal static Account ReadAccount() => Change(_ => { });

    /// <summary>The player's letters, oldest first.</summary>
    internal static List<MessageData> ReadMail() => StoredEntries.ReadLetters(Accounts, "ada");

    internal static void ChangeMail(Action<List<MessageData>> change) =>
        StoredEntries.ChangeLetters(Accounts, "ada", change);

    internal static Account Change(Action<Account> change) => Change("ada", change);

    internal static Account Change(string nickname, Action<Account> change)
    {
        using var store = new AccountStore(Accounts);
        return store.RunTransaction(() =>
        {
            var account = store.ByNickname(nickname)!;
            change(account);
            return account;
        });
    }

    /// <summary>Leaves the result of a battle until the view is open from which the battle was started.</summary>
    protected void LeaveBattleTo(View view)
    {
        // Popups with advice or found items come first.
        for (int steps = 0; steps < 9 && GameMaster.Instance.LoadedScene != GameMaster.SceneType.UIFLOW; steps++)
        {
            Seconds(1.5f);
            Ui.Press(Key.Back);
            Seconds(0.2f);
        }
        Until(() =>
            UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && UIViewManager.Instance.NowView() == view,
            $"{view}", step: 0.1f);
    }

    /// <summary>
    /// Does part of the exercise of a lesson while no lesson text is open. Returns false when no exercise is waiting.
    /// </summary>
    protected bool DoExercise()
    {
        if (!TutorialManager.Instance.LetsTry || TutorialManager.Instance.isPlayTutorial()) return false;
        if (!IgnoreClicks.isOn && !UIViewManager.Instance.IsChangingView())
        {
            if (PopupReward.IsOn())
            {
                if (new[] { "Again/Ok", "More/Leave" }.FirstOrDefault(Ui.Reaches) is { } leave) Ui.Click(leave);
                SecondsOnline(2); // The lesson continues when the player has seen his reward.
            }
            else if (Loop.Scenes.Get<FormationPanel>() is { Destroyed: false })
            {
                int[] cells = LineupManager.Instance.GetFormation(LineupManager.KIND.WORLD);
                DragHero(cells[0], Enumerable.Range(0, cells.Length + 1).First(cell => !cells.Contains(cell)));
            }
            else if (Loop.Scenes.Get<HeroSprayPanel>() is { Destroyed: false } sprays)
                Touch(sprays.Viewport.Object.Part("Content").Children[2]);
            else if (Loop.Scenes.Get<ToChipManager>() is { Destroyed: false, Object.ActiveInScene: true } toChip)
            {
                var holdButton = toChip.ExcuteManager.Object.Part("Hold").Get<Rect>()!.ScreenBox().Center;
                Ui.Pointer.Down(holdButton);
                SecondsOnline(2.1f);
                Ui.Pointer.Up(holdButton);
            }
            else if (Loop.Scenes.Get<ChainAttackController>() is { Destroyed: false } chains)
            {
                var sets = new List<ChainAttackSet>();
                chains.Object.CollectBelow(sets);
                Touch(sets.First(static set => set.Other.Active).Object);
            }
            else if (Loop.Scenes.Get<WorldExplorationInfo>() is { Destroyed: false } rambles)
                Touch(
                    new[] { "DownPanels/1/Yes", "DownPanels/0/Short" }.Where(Ui.Reaches).Select(Loop.Scenes.Find)
                        .FirstOrDefault(rambles.Content.Object.Children[0])!);
            else if (Loop.Scenes.Get<ResearchPanel>() is { Destroyed: false } research)
                Touch(research.EquipButton.Active ? research.EquipButton : research.ResearchButton);
            else if (Loop.Scenes.Get<RelayStationView>() is { Destroyed: false }) Ui.Click("OpenButton");
            else if (Loop.Scenes.Get<ItemView>() is { Destroyed: false } items)
            {
                var cells = new List<OwnedCell>();
                items.Shown.View.Object.CollectBelow(cells);
                Touch(cells[0].Object); // The best item comes first.
            }
            else if (Loop.Scenes.Get<ModView>() is { Destroyed: false } mods)
            {
                // The list is empty after the player has given away his only mod.
                if (mods.Shown.View.Object.GetBelow<OwnedCell>() is { } mod) Touch(mod.Object);
            }
        }
        SecondsOnline(0.5f);
        return true;

        void Touch(SceneObject thing)
        {
            var at = thing.Get<Rect>()!.ScreenBox().Center;
            Ui.Pointer.Down(at);
            Ui.Pointer.Up(at);
        }
    }
}
