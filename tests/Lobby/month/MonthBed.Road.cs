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

    /// <summary>The game begins anew, and he has what he saw before: whatever got lost, game and server are of one mind.</summary>
    protected void BeginAnew()
    {
        GoHome();
        string before = Belongings();
        GameEnd.DestorySingletonAndGameStart(false); // As after a lost session.
        Seconds(0.1f);
        Rest();
        GoHome();
        if (Belongings() is var after && after != before) Complain($"he had {before}, and has {after}");
    }

    static string Belongings()
    {
        var user = UserData.Instance;
        var heroes = HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn)
            .Select(hero => $"{hero.ID}:{hero.Rank}/{hero.Tech}/{hero.Item!.ID}/{string.Join('.', hero.ModID)}");
        var things = ((Dictionary<int, int>[])[user.GetAllMods(), user.GetAllItems(), user.GetAllSprays()]).Select(shelf =>
            string.Join(' ', shelf.OrderBy(thing => thing.Key).Select(thing => $"{thing.Key}x{thing.Value}")));
        return $"{user.Gold} gold, {user.Chip} buttons, {user.Ball} and {user.BallSuper} yarn, bond {user.Exp}; {string.Join(' ', heroes.Order())}; {string.Join("; ", things)}";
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
