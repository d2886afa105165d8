using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>
/// Usage statistics: reports what players use and visit. No analytics service is connected, so events are only written
/// to the log.
/// </summary>
public sealed class FirebaseAnalytics : Singleton<FirebaseAnalytics>
{
    const float SecondsBetweenEvents = 1.5f; // Seconds between two events that are written to the log.

    readonly Queue<(Category Category, string Name, string Value)> EVENT_LIST = [];
    Coroutine? sending;

    public enum Category
    {
        game_world, game_league, game_summon, game_defence, game_tutorial_start, game_tutorial_complate, game_sendview,
        game_locale, game_conquest_stage,
        game_conquest_summon, game_conquest_defence
    }

    /// <summary>Whether events are reported. While this is false, they are dropped.</summary>
    public bool isInitialized { get; private set; }

    public void Initialize(bool isThere)
    {
        isInitialized = isThere;
        EVENT_LIST.Clear();
    }

    public void SendView(string scene, string screen) => SendEvent(Category.game_sendview, scene, screen);

    public void SendTutorial(bool isComplete) =>
        SendEvent(isComplete ? Category.game_tutorial_complate : Category.game_tutorial_start, "", "");

    public void SendWorldChallengePlay(int stage, int level) =>
        SendEvent(Category.game_world, "challenge_play",
            string.Create(CultureInfo.InvariantCulture, $"{stage}_C{level}"));

    /// <summary>Reports a hero in the lineup, with his equipment and skills.</summary>
    public void SendBattleEvent(Category category, HeroData hero)
    {
        string model = hero.UNIT_SCRIPT.template;
        SendEvent(category, "use_hero", model);
        SendEvent(category, "use_item", Text(hero.Item?.ID ?? 0));
        foreach (int mod in hero.ModID)
            if (mod > 0) SendEvent(category, "use_mod", Text(mod));
        foreach (int skill in (ReadOnlySpan<int>)[6, 3, hero.GetAdditionalSkillIndexWithDef()])
            SendEvent(category, "use_skill", $"{model}_{Text(skill)}");
    }

    /// <summary>
    /// Reports an event. Events are sent one after another with pauses, because the start of a battle causes many at
    /// once.
    /// </summary>
    public void SendEvent(Category category, string action, string label)
    {
        if (!isInitialized) return;
        EVENT_LIST.Enqueue((category, action, label));
        if (sending is not { Ended: false }) sending = Start(Send());
    }

    IEnumerator<Wait> Send()
    {
        while (EVENT_LIST.TryDequeue(out var next))
        {
            Loop.Log.Note($"{next.Category.Name()} {next.Name} {next.Value}".TrimEnd(), this);
            yield return Wait.Seconds(SecondsBetweenEvents);
        }
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    internal static Category CategoryOf(LineupManager.KIND kind) => kind switch
    {
        LineupManager.KIND.LEAGUE => Category.game_league,
        LineupManager.KIND.SUMMON => Category.game_summon,
        LineupManager.KIND.DEFENCE => Category.game_defence,
        LineupManager.KIND.CONQUEST => GetConquestCategory(),
        _ => Category.game_world,
    };

    static Category GetConquestCategory()
    {
        if (BattleMode.Current.IsSummon) return Category.game_conquest_summon;
        return BattleMode.Current.IsDefence ? Category.game_conquest_defence : Category.game_conquest_stage;
    }
}
