namespace Fablemarch.Lobby;

/// <summary>A page of the battle's loading screen, which knows how to show what is coming.</summary>
public abstract class BattleLoadingPage : Component
{
    public abstract void Show(BattlePreview coming);

    /// <summary>Faces in their places; those left over are hidden.</summary>
    protected static void ShowFaces(SceneObject row, IReadOnlyList<string> heroes, Action<SceneObject, string> show)
    {
        for (int i = 0; i < row.Children.Count; i++)
        {
            row.Children[i].Active = i < heroes.Count;
            if (i < heroes.Count) show(row.Children[i], heroes[i]);
        }
    }

    /// <summary>The last five of the party become those whom the player has sent.</summary>
    protected static void ShowLineup(SceneObject party, GameMaster.SceneType mode, string clip)
    {
        if (LineupManager.Instance.GetLineup(BattleMode.Get(mode).Lineup, completed: false) is not { } lineup) return;
        for (int i = 0; i < lineup.Length; i++)
        {
            var place = party.Children[party.Children.Count - lineup.Length + i];
            HeroFigureSetup.Show(place, lineup[i]);
            place.Get<AmbientAnimation>()!.Clip = clip;
            place.Transform.LocalScale *= 2; // Who stands there until then is built twice as large.
        }
    }

    protected static void ShowWeather(Image sign, StageDataScript.ENV weather)
    {
        sign.Object.Active = weather > 0;
        if (weather > 0) sign.Sprite = Resources.Load<Sprite>($"stage/stage_env_{(int)weather}");
    }

    /// <summary>By what the battle is, as everywhere in the game.</summary>
    protected static Sprite? SignOf(GameMaster.SceneType mode) => Resources.Load<Sprite>("mission/place_" + mode switch
    {
        GameMaster.SceneType.LEAGUE or GameMaster.SceneType.FRIENDLY => 1,
        GameMaster.SceneType.WARISLAND_SUMMON or GameMaster.SceneType.WARISLAND_DEFENCE or GameMaster.SceneType.CONQUEST => 2,
        GameMaster.SceneType.TOMBSTONE => 3,
        _ => 0,
    });
}
