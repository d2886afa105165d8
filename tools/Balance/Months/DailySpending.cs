using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// How a player spends a day's income: first on heroes, then on upgrades of the lineup, which open the next battles of
/// the story.
/// </summary>
sealed class DailySpending(GameContent content, PlayerHabits habits, AverageAccount account, DailyIncome income)
{
    /// <summary>Share of a day's battles in stages that can be won for the first time.</summary>
    const double NewPages = 0.6;

    /// <summary>Battles in stages after which a player also wins a new challenge.</summary>
    const int BattlesOfChallenge = 12;

    /// <summary>Ranks above the advice for the next sub-stage to which a player raises his heroes.</summary>
    const int RanksAhead = 4;

    readonly HashSet<int> researches = [];
    int openedSuperBalls;

    /// <summary>Spends what the player has.</summary>
    /// <param name="day">From 1.</param>
    /// <param name="news">Takes what is worth a visit.</param>
    public void Spend(int day, List<string> news)
    {
        UseTreasureShip();
        OpenBalls();
        Explore();
        OpenSuperBalls(day, news);
        Research(day, news);
        int pages = account.ClearedPages, challenges = account.ClearedChallenges;
        int upgrades = Advance(day, news);
        if (account.ClearedPages > pages) news.Insert(0, $"up to {NameOfPage(account.ClearedPages)}");
        if (account.ClearedChallenges > challenges)
            news.Insert(0, $"challenges +{account.ClearedChallenges - challenges}");
        if (upgrades >= LeastUpgrades) news.Add($"{upgrades} upgrades");
    }

    /// <summary>Number of upgrades in a day that players notice. Those who play little are content with less.</summary>
    int LeastUpgrades => habits.world < 15 ? 1 : 3;

    /// <summary>Returns a sub-stage as the map names it, such as "3-1".</summary>
    public static string NameOfPage(int clearedPages)
    {
        int page = Math.Max(0, clearedPages - 1);
        return $"{page / AverageAccount.PagesOfStage + 1}-{page % AverageAccount.PagesOfStage + 1}";
    }

    void UseTreasureShip()
    {
        const int Price = 100, Saved = 300, UnlockStage = 2;
        const double Gold = 3500, Chips = 37; // Average value of a prize.
        if (account.Ball <= Saved || !account.HasCleared(UnlockStage)) return;
        account.Ball -= Price;
        account.Gold += Gold;
        account.Chip += Chips;
    }

    /// <summary>Opens most balls. Some are kept for the daily mission and for the treasure ship.</summary>
    void OpenBalls()
    {
        const double Kept = 150, ShareOpened = 0.6;
        double opened = Math.Max(0, account.Ball - Kept) * ShareOpened;
        account.Ball -= opened;
        foreach (var card in content.Economy.ball.odds)
        {
            if (card.kind == "gold") account.Gold += opened * card.rate * DailyIncome.Middle(card.amount!);
            else account.Chip += opened * card.rate * ChipsOf(card);
        }
    }

    static double ChipsOf(Economy.Card card) => card.kind switch
    {
        "chip" => DailyIncome.Middle(card.amount!),
        "mod" => DailyIncome.TakenApart * ToChipYield.ChipsFor(ToChipYield.Kind.Mod, card.rank ?? 0),
        "item" => DailyIncome.TakenApart * ToChipYield.ChipsFor(ToChipYield.Kind.Item, card.rank ?? 0),
        _ => 0,
    };

    /// <summary>Sends a hero on an exploration once the lineup can do without him.</summary>
    void Explore()
    {
        const int LeastRank = 30, Price = 5000, Chips = 30;
        if (account.Ranks[0] < LeastRank || account.Techs.Min() < LeastRank) return;
        account.Gold -= Price;
        account.Chip += Chips;
    }

    /// <summary>Buys the hero of the day, and opens the other super balls.</summary>
    void OpenSuperBalls(int day, List<string> news)
    {
        const int Saved = 12, HeroesForSale = 28;
        const double Gold = 3000, Chips = 38; // Average content, besides heroes.
        int price = content.Economy.today_hero.price;
        while (account.BallSuper >= (day == 1 ? 1 : Saved))
        {
            if (day > 1 && account.HeroCount < HeroesForSale)
            {
                account.BallSuper -= price;
                AddHero("hero of the day", news);
                continue;
            }
            account.BallSuper--;
            account.Gold += Gold;
            account.Chip += Chips;
            if (openedSuperBalls++ % GuaranteedHeroDraw.DrawsForHero == 0) AddHero("hero from a super ball", news);
        }
    }

    void AddHero(string source, List<string> news)
    {
        if (account.HeroCount >= content.Heroes.Count) return;
        account.HeroCount++;
        news.Add(source);
    }

    /// <summary>
    /// Does one research that brings a hero, if enough gold and chips for upgrades are left. A player finds about one a
    /// day that he can do.
    /// </summary>
    void Research(int day, List<string> news)
    {
        const int FirstResearch = 501;
        const double GoldLeft = 2.5, ChipsLeft = 1.5; // The player researches only if he has so many times the price.
        var offered = content.Researches.Keys.Where(id => id >= FirstResearch && id <= FirstResearch + day);
        foreach (int id in offered.Order())
        {
            var research = content.Researches[id];
            if (research.Kind != ResearchKind.Hero || researches.Contains(id)) continue;
            var price = research.Price;
            if (account.Gold < price.Gold * GoldLeft || account.Chip < price.Chip * ChipsLeft) continue;
            if (!research.Requirements.AreMet(account, account)) continue;
            researches.Add(id);
            account.Gold -= research.Price.Gold;
            account.Chip -= research.Price.Chip;
            AddHero("hero by research", news);
            return;
        }
    }

    /// <summary>
    /// Upgrades the weakest heroes until gold and chips are spent, and wins each battle for which they are strong
    /// enough. Returns the number of upgrades.
    /// </summary>
    int Advance(int day, List<string> news)
    {
        int upgrades = 0, won = 0;
        while (true)
        {
            if (IsReady() && WinNext(day, won, news)) won++;
            else if (Upgrade()) upgrades++;
            else return upgrades;
        }
    }

    bool IsReady()
    {
        var (rank, tech) = GetNeeded();
        return account.Ranks.Min() >= rank && account.Techs.Min() >= tech;
    }

    /// <summary>
    /// Rank and tech with which the player tries the next battle: those advised for the one before it.
    /// </summary>
    (int Rank, int Tech) GetNeeded()
    {
        if (account.ClearedPages < AverageAccount.Pages)
        {
            var (rank, tech) = StageDataScript.GET(account.Stage + 1)!
                .AdvisedFor(account.ClearedPages % AverageAccount.PagesOfStage);
            return (Math.Max(1, rank), tech);
        }
        const int Last = UpgradeCosts.LastCertainLevel;
        if (account.ClearedChallenges >= AverageAccount.Challenges) return (Last, Last);
        var advised = StageDataScript.GET(1)!.AdvisedFor(1, account.ChallengeLevel + 1);
        return (Math.Min(Last, advised.Rank), Math.Min(Last, advised.Tech));
    }

    /// <summary>
    /// Wins the next sub-stage or challenge. Returns false if the player has no time for more of them.
    /// </summary>
    /// <param name="won">Number of new battles that were won today.</param>
    bool WinNext(int day, int won, List<string> news)
    {
        if (account.ClearedPages < AverageAccount.Pages)
        {
            if (won >= habits.world * NewPages) return false;
            account.ClearedPages++;
            if (account.ClearedPages % AverageAccount.PagesOfStage == 0) CompleteStage(day, news);
            return true;
        }
        if (account.ClearedChallenges >= AverageAccount.Challenges) return false;
        if (won >= Math.Max(1, habits.world / BattlesOfChallenge)) return false;
        WinChallenge();
        return true;
    }

    void WinChallenge()
    {
        const int LessonOfFirstLevel = 2500;
        account.BallSuper += (account.ChallengeLevel + 1) * content.Economy.world.first_clear.challenge.ball_super;
        account.ClearedChallenges++;
        if (account.ClearedChallenges % AverageAccount.StageCount == IPlayerInventory.StagesForLevel)
            account.Finish(LessonOfFirstLevel + account.ChallengeLevel, content);
    }

    void CompleteStage(int day, List<string> news)
    {
        const int LessonOfFirstStage = 2000;
        int stage = account.ClearedPages / AverageAccount.PagesOfStage;
        account.BallSuper += content.Economy.world.first_clear.last_sub_stage.ball_super;
        account.Finish(LessonOfFirstStage + stage - 1, content);
        income.AddMail(content.Events.letters.GetValueOrDefault($"tale{stage}"));
        if (day == 1) Research(day, news);
        if (content.Economy.world.event_stage.stages.Contains(stage)) OpenGuidesPresent(stage, news);
    }

    /// <summary>Takes the present of a stage's guide: one of several cards with different rewards.</summary>
    void OpenGuidesPresent(int stage, List<string> news)
    {
        const double Cards = 5;
        var presents = content.Economy.world.event_stage;
        bool hasHero = presents.heroes.Contains(stage);
        double share = (hasHero ? 2 : 3) / Cards;
        account.Gold += share * stage * DailyIncome.Middle(presents.choose.r_gold);
        account.Chip += share * stage * DailyIncome.Middle(presents.choose.r_chip);
        if (hasHero) AddHero("hero from a guide", news);
    }

    /// <summary>Raises the lowest rank or tech. Returns false if the player can't pay, or needs no more.</summary>
    bool Upgrade()
    {
        int most = UpgradeCosts.LastCertainLevel;
        if (account.ClearedPages < AverageAccount.Pages) most = Math.Min(most, GetNeeded().Rank + RanksAhead);

        int weakest = Array.IndexOf(account.Ranks, account.Ranks.Min()), rank = account.Ranks[weakest];
        double price = content.UpgradeCosts.GoldForRank(rank, rank + 1);
        if (rank < most && account.Gold > price)
        {
            account.Gold -= price;
            account.Ranks[weakest]++;
            return true;
        }
        int clumsiest = Array.IndexOf(account.Techs, account.Techs.Min()), tech = account.Techs[clumsiest];
        price = content.UpgradeCosts.ChipForTech(tech, tech + 1);
        if (tech >= most || account.Chip <= price) return false;
        account.Chip -= price;
        account.Techs[clumsiest]++;
        return true;
    }
}
