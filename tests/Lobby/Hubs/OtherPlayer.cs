using System.Reflection;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Another player with a game of his own. Both games run in this process and take turns: each frame of one is followed
/// by a frame of the other, which gets its own values of all static fields.
/// </summary>
sealed class OtherPlayer : ConquestBed
{
    static readonly FieldInfo[] fields =
    [
        .. StaticFields.All.Where(field => !field.IsInitOnly),
        typeof(Loop).GetField("current", BindingFlags.Static | BindingFlags.NonPublic)!,
    ];

    /// <summary>Values of the fields in the game that doesn't run now.</summary>
    readonly object?[] values = Array.ConvertAll(fields, field => field.GetValue(null));

    readonly Action frameOfTest, moveServerClock;

    /// <param name="server">Address of the server.</param>
    /// <param name="frameOfTest">Runs one frame of the test's own game.</param>
    /// <param name="moveServerClock">See <see cref="OnlineBed.MoveServerClock"/>.</param>
    public OtherPlayer(Uri server, string nickname, Action frameOfTest, Action moveServerClock)
    {
        (this.frameOfTest, this.moveServerClock) = (frameOfTest, moveServerClock);
        var now = Loop.Current.Clock.Utc;
        Do(() =>
        {
            Start();
            Loop.Clock.Utc = now;
            Line = new ConnectionProxy(server);
            SignIn(() => new GuestLoginHandler().register(nickname));
        });
    }

    public ConnectionProxy Line { get; private set; } = null!;

    protected override bool IsLineGood => false; // Only the test can see what the server has handled.

    /// <summary>Does something in this player's game.</summary>
    public void Do(Action act)
    {
        Switch();
        try
        {
            act();
        }
        finally
        {
            Switch();
        }
    }

    /// <summary>Reads something in this player's game.</summary>
    public T Read<T>(Func<T> read)
    {
        T value = default!;
        Do(() => value = read());
        return value;
    }

    /// <summary>Runs one frame of this player's game.</summary>
    public void Advance() => Do(base.Frame);

    public void EnterConquests() => Do(EnterAgain);

    public void FoundSecretParty() => Do(() =>
    {
        Tap("View/Create");
        Tap("Box/Secret");
        Tap("Answers/Yes");
        AwaitRoom();
    });

    public void InviteToParty(string nickname) => Do(() => Invite(nickname));

    public void AcceptInvitation() => Do(() =>
    {
        OpenInvitation();
        Tap("Answers/Yes");
        AwaitRoom();
    });

    public void Continue() => Do(PlayOn);

    public async Task End()
    {
        Do(Nets.ForgetAll);
        await Line.DisposeAsync();
        NoFaults();
    }

    protected override void MoveServerClock() => moveServerClock();

    protected override void Frame()
    {
        base.Frame();
        Switch();
        frameOfTest();
        Switch();
    }

    /// <summary>Exchanges the static fields of both games.</summary>
    void Switch()
    {
        for (int i = 0; i < fields.Length; i++)
        {
            object? other = values[i];
            values[i] = fields[i].GetValue(null);
            if (!Equals(other, values[i])) fields[i].SetValue(null, other);
        }
    }
}
