using System.Globalization;
using System.Text.RegularExpressions;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Lets all invented players fight, and writes into people.json what their rankings can't compute from their heroes:
/// the damage in their best match, and the highest round of the defence.
/// </summary>
static class Records
{
    const int Days = 10; // Days for which each player plays matches. His best one counts.
    const int Defences = 12; // Number of defences in a row.

    static readonly GameContent content = GameContent.Find();

    /// <param name="options">Each player plays once with each seed.</param>
    public static async Task Update(Options options)
    {
        string path = Path.Combine(FolderFiles.Find("content"), "world", "people.json"),
            text = await File.ReadAllTextAsync(path);
        using var free = new SemaphoreSlim(options.Jobs);
        foreach (var row in await Task.WhenAll(content.Bots.All.Select(bot => Measure(bot, options, free))))
        {
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{row.Name,-16} match {row.MatchDamage:0.0}, round {row.Round}"));
            text = Line(row.Name).Replace(text, row.Write);
        }
        await File.WriteAllTextAsync(path, text);
    }

    static async Task<Row> Measure(Bots.Bot bot, Options options, SemaphoreSlim free)
    {
        await free.WaitAsync();
        try
        {
            double damage = 0;
            var rounds = new List<int>();
            foreach (int seed in options.SeedsInOrder)
            {
                int best = await Season.FindBestMatch(bot, seed, Days);
                damage += content.BotPoints.DamageOfMatch(bot, best) / options.Seeds;
                if (bot.defence_round == 0) continue; // The player hasn't unlocked the defence.
                rounds.Add(await People.HoldBridge(bot, held: 0, Defences, seed));
            }
            // No average: nearly all players stand before the boss of a tenth round, or five rounds after one.
            return new(bot.nickname, damage, rounds.Order().ElementAtOrDefault(rounds.Count / 2));
        }
        finally
        {
            free.Release();
        }
    }

    static Regex Line(string name) =>
        new($"(?<=\"nickname\": \"{Regex.Escape(name)}\".*)\"defence_round\": \\d+, \"match_damage\": [\\d.]+");

    /// <param name="MatchDamage">See <see cref="Bots.Bot"/>.</param>
    /// <param name="Round">The highest round of the defence that was won.</param>
    sealed record Row(string Name, double MatchDamage, int Round)
    {
        public string Write(Match _) => string.Create(CultureInfo.InvariantCulture,
            $"\"defence_round\": {Round}, \"match_damage\": {MatchDamage:0.0}");
    }
}
