namespace Fablemarch.Lobby;

/// <summary>A page of the loading screen before a battle. Each kind of battle has its own.</summary>
public abstract class BattleLoadingPage : Component
{
    public abstract void Show(BattlePreview coming);

    /// <summary>Shows one hero in each child of a row, and hides the remaining children.</summary>
    protected static void ShowFaces(SceneObject row, IReadOnlyList<string> heroes, Action<SceneObject, string> show)
    {
        for (int i = 0; i < row.Children.Count; i++)
        {
            row.Children[i].Active = i < heroes.Count;
            if (i < heroes.Count) show(row.Children[i], heroes[i]);
        }
    }

    /// <summary>
    /// Shows the heroes of the player's lineup for a battle mode in the last children of <c>party</c>. Each hero plays
    /// the given animation clip.
    /// </summary>
    protected static void ShowLineup(SceneObject party, GameMaster.SceneType mode, string clip)
    {
        if (LineupManager.Instance.GetLineup(BattleMode.Get(mode).Lineup, completed: false) is not { } lineup) return;
        for (int i = 0; i < lineup.Length; i++)
        {
            var place = party.Children[party.Children.Count - lineup.Length + i];
            HeroFigureSetup.Show(place, lineup[i]);
            place.Get<AmbientAnimation>()!.Clip = clip;
            // The figures that the template contains are modelled twice as large as heroes.
            place.Transform.LocalScale *= 2;
        }
    }

    protected static void ShowWeather(Image sign, StageDataScript.ENV weather)
    {
        sign.Object.Active = weather > 0;
        if (weather > 0) sign.Sprite = Resources.Load<Sprite>($"stage/stage_env_{(int)weather}");
    }

    /// <summary>Returns the icon of a battle mode, which is the same on all screens of the game.</summary>
    protected static Sprite? SignOf(GameMaster.SceneType mode) => Resources.Load<Sprite>("mission/place_" + mode switch
    {
        GameMaster.SceneType.LEAGUE or GameMaster.SceneType.FRIENDLY => 1,
        GameMaster.SceneType.WARISLAND_SUMMON or GameMaster.SceneType.WARISLAND_DEFENCE
            or GameMaster.SceneType.CONQUEST => 2,
        GameMaster.SceneType.TOMBSTONE => 3,
        _ => 0,
    });
}
