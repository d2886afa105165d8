/*
 * Compares names and numbers of server enums with the game's as texts like "Name 3". A member that
 * is missing or numbered differently in the game fails; additional ones in the game do not.
 */
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The server numbers what it needs as the game does.</summary>
public sealed class SharedListTests
{
    [TestCase(typeof(RewardSource.Place), typeof(RecordManager.Place))]
    [TestCase(typeof(Server.BattleLog.Stat), typeof(StageUnitStatus.STAT))]
    public void Each_member_is_the_games(Type server, Type game)
    {
        Assert.That(All(server).Except(All(game)), Is.Empty);

        static IEnumerable<string> All(Type list) => Enum.GetNames(list).Select(name => $"{name} {Enum.Format(list, Enum.Parse(list, name), "D")}");
    }
}
