/*
 * Builds the log of a won battle as text: both lineups first, then the fallen foes, then the
 * closing entry.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The logs of battles between two lineups.</summary>
static class BattleText
{
    /// <param name="beaten">How many of the others have fallen.</param>
    public static string Won(IEnumerable<HeroInfo> own, JsonNode others, int beaten = 5)
    {
        HeroInfo[] foes = [.. others.AsArray().Select(one => JsonSerializer.Deserialize<HeroInfo>(one)!)];
        // Foe 2 gives one entry with its hero id and another with 100 * 2 = 200. Take stops at the
        // end of a shorter lineup.
        string falls = string.Concat(foes.Take(beaten).Select((hero, i) => $"0,{i},foe{i},39&{hero.id},0,0,1:0,{100 * i},foe{i},11:"));
        return $"-2,0,Manager,25&{Of(own)}:-2,0,Manager,26&{Of(foes)}:{falls}0,900,run,13&1:";
    }

    static string Of(IEnumerable<HeroInfo> heroes) => string.Join(',', heroes.Select(hero => $"{hero.id},{hero.skin},{hero.spray},{hero.r},{hero.t},{hero.s},{hero.i},{hero.m0},{hero.m1},{hero.m2},{hero.m3},{hero.m4}"));
}
