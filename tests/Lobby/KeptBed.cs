using Fablemarch.Game.Net.Http;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>A guest of a server that keeps its accounts in a file, so that a test can put something into his.</summary>
public abstract class KeptBed : OnlineBed
{
    protected internal static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    protected virtual async Task Begin()
    {
        await ServeFrom(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
    }

    /// <summary>Puts something into the account, as battles and yarn do, and enters anew.</summary>
    protected void Give(string changes)
    {
        Change(changes);
        SignInAnew();
    }

    protected static void Change(string changes, string table = "account")
    {
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = $"UPDATE {table} SET state = json_set(state, {changes}), mark = ''";
        command.ExecuteNonQuery();
    }

    /// <summary>What the server knows of him.</summary>
    internal static Account Known() => Change(_ => { });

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

    /// <summary>From the result of a battle back to where he set out.</summary>
    protected void LeaveFor(View view)
    {
        for (int steps = 0; steps < 9 && GameMaster.Instance.LoadedScene != GameMaster.SceneType.UIFLOW; steps++) // Advice or finds come first.
        {
            Seconds(1.5f);
            Ui.Press(Key.Back);
            Seconds(0.2f);
        }
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && UIViewManager.Instance.NowView() == view, $"{view}", step: 0.1f);
    }

    /// <summary>Does a bit of what he is taught, while nobody speaks; false when no lesson waits for it.</summary>
    protected bool TryIt()
    {
        if (!TutorialManager.Instance.LetsTry) return false;
        if (!IgnoreClicks.isOn && !UIViewManager.Instance.IsChangingView())
        {
            if (Loop.Scenes.Get<FormationPanel>() is { Destroyed: false })
            {
                int[] cells = LineupManager.Instance.GetFormation(LineupManager.KIND.WORLD);
                Carry(cells[0], Enumerable.Range(0, cells.Length + 1).First(cell => !cells.Contains(cell)));
            }
            else if (Loop.Scenes.Get<HeroSprayPanel>() is { Destroyed: false } dyes) Touch(dyes.Viewport.Object.Part("Content").Children[2]);
            else if (Loop.Scenes.Get<ToChipManager>() is { Destroyed: false, Object.ActiveInScene: true } cloth)
            {
                Touch(cloth.SourceScroll.RowOf(0)!.Part("Add"));
                Seconds(0.2f);
                var knot = cloth.ExcuteManager.Object.Part("Hold").Get<Rect>()!.ScreenBox().Center;
                Ui.Pointer.Down(knot);
                Pass(2.1f);
                Ui.Pointer.Up(knot);
            }
            else if (Loop.Scenes.Get<ItemView>() is { Destroyed: false } arms)
            {
                var cells = new List<OwnedCell>();
                arms.Shown.View.Object.CollectBelow(cells);
                Touch(cells[0].Object); // The best lies first.
            }
            else if (Loop.Scenes.Get<ModView>() is { Destroyed: false } marks) Touch(marks.Shown.View.Object.GetBelow<OwnedCell>()!.Object);
        }
        Pass(0.5f);
        return true;

        void Touch(SceneObject thing)
        {
            var at = thing.Get<Rect>()!.ScreenBox().Center;
            Ui.Pointer.Down(at);
            Ui.Pointer.Up(at);
        }
    }

    /// <summary>As soon as nothing shields it.</summary>
    protected void Tap(string button)
    {
        Until(() => !IgnoreClicks.isOn, $"{button} can be touched", step: 0.1f);
        Ui.Click(button);
        Seconds(0.2f);
    }
}
