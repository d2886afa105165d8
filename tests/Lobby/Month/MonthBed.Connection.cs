using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

// Requests are disturbed on their way: the player continues as the game offers.
public abstract partial class MonthBed
{
    LossyProxy? proxy;

    /// <summary>Whether a request was disturbed since this was reset.</summary>
    protected bool HasLost { get; set; }

    protected bool IsStartScreenOpen =>
        Loop.Scenes.Current.Name == "StartFlow" && Loop.Scenes.Get<PopupMessage>() == null;

    /// <summary>Whether the player waits for a late reply. Over an undisturbed line, none is late.</summary>
    bool IsReplyLate => Line != null && MessageText == null && HttpTransport.Instance.IsAwaited();

    /// <summary>Text of the open message box; null if there is none.</summary>
    protected static string? MessageText =>
        Loop.Current.Scenes.Get<PopupMessage>() is { Destroyed: false } box ? box.Desc.OrNull()?.DisplayedText : null;

    /// <param name="each">From now on, one of this many requests is disturbed.</param>
    protected void DisturbRequests(int each) => proxy = new(Server.Address, each);

    [TearDown]
    public async Task StopProxy()
    {
        if (proxy != null) await proxy.DisposeAsync();
        proxy = null;
    }

    /// <summary>
    /// Restarts the game and checks that the player still has what the screen showed before, whatever requests were
    /// disturbed.
    /// </summary>
    protected void RestartGame()
    {
        ReturnToMainView();
        string before = DescribeInventory();
        GameEnd.DestorySingletonAndGameStart(false); // The game restarts like this after the session was lost.
        Seconds(0.1f);
        WaitUntilIdle();
        ReturnToMainView();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all replies, also late ones", step: 0.2f);
        if (DescribeInventory() is var after && after != before) ReportFault($"he had {before}, and has {after}");
    }

    static string DescribeInventory()
    {
        var user = UserData.Instance;
        var heroes = HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn)
            .Select(hero => $"{hero.ID}:{hero.Rank}/{hero.Tech}/{hero.Item!.ID}/{string.Join('.', hero.ModID)}");
        var things = ((Dictionary<int, int>[])[user.GetAllMods(), user.GetAllItems(), user.GetAllSprays()]).Select(
            shelf =>
                string.Join(' ', shelf.OrderBy(thing => thing.Key).Select(thing => $"{thing.Key}x{thing.Value}")));
        return $"{user.Gold} gold, {user.Chip} buttons, {user.Ball} and {user.BallSuper} yarn, bond {user.Exp}; {string.Join(' ', heroes.Order())}; {string.Join("; ", things)}";
    }

    void ReportDisturbed()
    {
        while (proxy?.Lost.TryDequeue(out string? path) == true)
        {
            Step($"({path} disturbed)");
            HasLost = true;
        }
        while (proxy?.Wrong.TryDequeue(out string? fault) == true) ReportFault(fault);
    }

    /// <summary>After a restart, signs in again with the buttons that the game shows.</summary>
    protected void SignInAgain()
    {
        if (GameEnd.IsAsked) // The back key has asked whether to quit.
        {
            HandleInterruption();
            return;
        }
        if ((ScreenReader.Find("popupError/Sheet/Answers/Yes")
            ?? ScreenReader.Find("SelectServerUI")) is not { IsUsable: true } way)
        {
            return;
        }
        Step($"{way.Object.Name}");
        Tap(way);
    }
}
