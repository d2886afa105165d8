namespace Fablemarch.Lobby.Tests;

// Answers get lost on their way to him: he goes on as the game offers.
public abstract partial class MonthBed
{
    LossyRoad? road;

    /// <summary>Since he looked last, something got lost that he may have asked for.</summary>
    protected bool HasLost { get; set; }

    bool IsAtGate => Loop.Scenes.Current.Name == "StartFlow" && Loop.Scenes.Get<PopupMessage>() == null;

    /// <param name="each">From now on one of so many answers does not arrive.</param>
    protected void Lose(int each) => road = new(Server.Address, each);

    [TearDown]
    public async Task LeaveRoad()
    {
        if (road != null) await road.DisposeAsync();
        road = null;
    }

    void HearOfRoad()
    {
        while (road?.Lost.TryDequeue(out string? path) == true)
        {
            Step($"({path} lost)");
            HasLost = true;
        }
        while (road?.Wrong.TryDequeue(out string? fault) == true) Complain(fault);
    }

    /// <summary>The game has begun anew: he comes in again by what it offers.</summary>
    void ComeIn()
    {
        if ((Eye.Find("popupError/Sheet/Answers/Yes") ?? Eye.Find("SelectServerUI")) is not { IsUsable: true } way) return;
        Step($"{way.Object.Name}");
        Tap(way);
    }
}
