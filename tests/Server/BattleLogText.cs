using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Writes battle logs.</summary>
static class BattleLogText
{
    /// <param name="beaten">Number of dead opponents.</param>
    /// <param name="happens">Further log entries.</param>
    public static string WriteVictory(IEnumerable<HeroInfo> own, JsonNode others, int beaten = 5, string happens = "")
    {
        HeroInfo[] foes = [.. others.AsArray().Select(node => JsonSerializer.Deserialize<HeroInfo>(node)!)];
        string falls = string.Concat(
            foes.Take(beaten).Select((hero, i) => $"0,{i},foe{i},39&{hero.id},0,0,1:0,{100 * i},foe{i},11:"));
        return $"-2,0,Manager,25&{Of(own)}:-2,0,Manager,26&{Of(foes)}:{falls}{happens}0,900,run,13&1:";
    }

    /// <param name="foes">Ids of the enemy units. Their numbers in the log begin with 5.</param>
    /// <param name="happens">All further log entries, including the end of the battle.</param>
    public static string WriteBattle(IEnumerable<HeroInfo> own, IEnumerable<int> foes, string happens) =>
        $"-2,0,Manager,25&{Of(own)}:-2,0,Manager,26:"
        + string.Concat(foes.Select((id, i) => $"0,0,{i + 5},39&{id},1,0,1:")) + happens;

    static string Of(IEnumerable<HeroInfo> heroes) => string.Join(',',
        heroes.Select(hero =>
            $"{hero.id},{hero.skin},{hero.spray},{hero.r},{hero.t},{hero.s},{hero.i},{hero.m0},{hero.m1},{hero.m2},{hero.m3},{hero.m4}"));
}
