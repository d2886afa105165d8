using System.Text;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Plays battles with story scenes in two languages. The texts take different times, but the commands of the units must
/// be equal.
/// </summary>
public sealed class BattleLanguageTests : GameBed
{
    static readonly string checksums = $",{(int)Command.Type.commandCRC}&";

    // The boss offers the first chain attack after a text.
    [TestCase("world", "stage=1-3", "rank=25", "gear=4")]
    // The first enemy who falls does so, too.
    [TestCase("league", "first=yes", "hero=10")]
    [TestCase("defence", "round=9")]
    public void Fight_is_the_same_in_each_language(string mode, params string[] options) =>
        Assert.That(Fight("ja", mode, options), Is.EqualTo(Fight("en", mode, options)));

    /// <summary>Returns the commands of a battle until its result is certain.</summary>
    string[] Fight(string language, string mode, string[] options)
    {
        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        AutoBattleExhibit battle = mode switch
        {
            "defence" => new DefenceExhibit(), "league" => new LeagueExhibit(), _ => new BattleExhibit(),
        };
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        var log = new StringBuilder();
        battle.Open(Loop, settings);
        Command.Sent += Record;
        Assert.That(battle.Run(Loop), "the battle hasn't ended");
        Command.Sent -= Record;
        return [.. $"{log}".Split(':').Where(command => !command.Contains(checksums, StringComparison.Ordinal))];

        void Record(SceneObject unit, Command.Type type, CommandParameters parameters)
        {
            if (!BattleContext.IsOver) HelperCommand.AppendLog(log, Command.KIND.GAME_PLAY, unit, type, parameters);
        }
    }
}
