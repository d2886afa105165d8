/*
 * Fills one line per match, in the order given, from the player's side: he is the attacker if a_n
 * equals his nickname, and the line then names the defender, otherwise the attacker.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The player's most recent league matches, as attacker and as defender.</summary>
public sealed class LeagueMatchHistory : Screen
{
    public required Layout Content { get; set; }
    public required SceneObject Note { get; set; }
    public required SceneObject None { get; set; }

    internal void Show(IReadOnlyList<LeagueBattleLogList.BattleRecordInfo> matches)
    {
        (Note.Active, None.Active) = (matches.Count > 0, matches.Count == 0);
        string? own = UserData.Instance.Nickname;
        Content.Show(matches, (line, match) =>
        {
            // A defence is shown as won whatever its points, an attack only if a_w is above 0.
            bool isAway = match.a_n == own, isWon = !isAway || match.a_w > 0;
            int points = isAway ? match.a_w : match.d_w;
            line.Part<Label>("Where").Text = Lang.MSG(isAway ? "LEAGUE_ATTACK" : "LEAGUE_DEFENCE");
            line.Part<Label>("Names").ShowVerbatim(isAway ? match.d_n : match.a_n);
            var result = line.Part<Label>("Result");
            result.Text = Lang.MSG(isWon ? "WIN" : "DEFEAT");
            result.Color = Interface.Palette[isWon ? "greenD" : "redD"];
            // Gains get a plus sign, so 12 reads +12, while 0 and losses go through Digits
            // unchanged.
            line.Part<Label>("Points").Text = points > 0 ? $"+{Digits.Text(points)}" : Digits.Text(points);
        });
    }
}
