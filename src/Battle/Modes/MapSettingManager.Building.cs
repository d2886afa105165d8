/*
 * Turns the loaded map data into objects on the battlefield, in coroutines that spread the work
 * over frames and advance the loading gauge. coSetMap drives them: the blue lineup is set first,
 * then the red one if it exists, and only then do monsters and interaction objects start, side by
 * side. Whatever depends on the battle mode, such as positions and generated waves, comes from
 * settingManager. nextWave tells which section is placed next, and coSetPlace hides the loading
 * panel as its last step.
 */
namespace Fablemarch.Battle;

// Places heroes, monsters and interaction objects before the battle begins.
public sealed partial class MapSettingManager
{
    /// <summary>Unit ID of the interaction object, which heroes destroy to get a buff for their team.</summary>
    public const int InteractionObjectId = 9370;

    const int PreloadedBubbles = 3; // Number of speech bubbles that are created in advance.

    static readonly IReadOnlyList<string> interfaceTemplates =
    [
        "skill_msg", "rangeCanvas", "HPGauge", "change", "FanRange", "talk_02", "death_mob", "death_boss",
        "oakTong_ef00_00",
        "item_coin", "item_soulstone", "item_chips_R", "item_chips_B", "item_sword", "item_shield", "item_heal",
    ];

    /// <summary>Units to be placed by the map, one list for each section.</summary>
    List<List<PlacementUnitData>> placeList = [];

    /// <summary>
    /// Stores nothing itself. getHeroLoadingAmount reads the value back to find out whether one
    /// lineup is already placed.
    /// </summary>
    static float LoadingGauge
    {
        get => GameMaster.Instance.LoadingGauge;
        set => GameMaster.Instance.LoadingGauge = value;
    }

    /// <summary>
    /// Number of the first wave whose monsters are placed. 1 except in a defence, which can continue on a new
    /// battlefield.
    /// </summary>
    static int StartWave => BattleMode.Current.IsDefence ? DefenceManager.Instance.wave : 1;

    static IEnumerator<Wait> coPreloadUI()
    {
        foreach (string name in interfaceTemplates) ObjectPool.Instance.Pool(Resources.Load<SceneObject>(name));
        ObjectPool.Instance.Preload(Resources.Load<SceneObject>("talk_02"), PreloadedBubbles);
        yield return Wait.Frame;
    }

    /// <summary>
    /// Needs save to be set. The lineups must run one after the other, because the gauge of the
    /// second continues from the first. The last two coroutines aren't waited for, so the end of
    /// this one doesn't mean that the map is complete.
    /// </summary>
    IEnumerator<Wait> coSetMap()
    {
        var map = save!;
        yield return Wait.For(Watched(coSetHeros(isBlue: true, map.BFPX, map.BFPZ)));
        if (redInfos != null) yield return Wait.For(Watched(coSetHeros(isBlue: false, map.RFPX, map.RFPZ)));
        StartWatched(coSetPlace(map.P));
        Start(coSetInteraction(map.IL));
    }

    IEnumerator<Wait> coSetHeros(bool isBlue, float originX, float originZ)
    {
        var lineup = (isBlue ? blueInfos : redInfos)!;
        var rotation = settingManager.GetHeroRotation();
        // Half a turn makes the red side face the blue one: the 90 degrees of a league battle
        // become 270.
        if (!isBlue) rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI) * rotation;
        int[] formation = isBlue ? BattleContext.Display!.GetFormation() : LineupManager.Instance.enemy_formation;
        float share = redInfos != null ? 0.15f : 0.3f;
        for (int i = 0; i < formation.Length; i++)
        {
            HeroData? hero = null;
            // Positions beyond the end of the lineup stay null and are still passed to
            // InitHeroObject. Blue heroes are looked up by ID alone, red ones are built from the
            // whole entry.
            if (i < lineup.Count) hero = isBlue ? HeroData.GET(lineup[i].id) : new HeroData(lineup[i], isOwn: false);
            var place = new Vector3(originX + Shift, 0, originZ)
                + settingManager.GetHeroPosition(formation[i], isBlue, isCorrection: false);
            BattleContext.Field.placementmanager.InitHeroObject(hero, isBlue, i, place, rotation);
            LoadingGauge = getHeroLoadingAmount((float)i / formation.Length, share);
            yield return Wait.Frame;
        }
        PreloadSounds();
        LoadingGauge = getHeroLoadingAmount(1, share);
    }

    IEnumerator<Wait> coSetPlace(List<PlacementUnitData>? placements)
    {
        SetCameraData(stage!.CT);
        if (placements != null) yield return Wait.For(Watched(SpawnSections(placements)));
        if (BattleContext.Field.worldStageDirectionManager is { Destroyed: false } scenery)
            yield return Wait.For(scenery.SetWorldSectionDirection());
        Loop.View.IsPrewarming = Loop.View.HasWindow;
        yield return Wait.Frame;
        // Has to follow SpawnSections, because it receives the units placed so far.
        if (Loop.View.HasWindow) BattlePreloader.Preload(BattleContext.Field, BattleContext.Units.Placed);
        settingManager.AddPlayController(Object);
        GameMaster.Instance.hideLoadingPanel();
    }

    IEnumerator<Wait> SpawnSections(List<PlacementUnitData> placements)
    {
        // Sections count from 1 in the data, but from 0 in placeList. With WC = 3, there are four
        // lists, and units whose S is outside 1 to 4 are left out.
        placeList = [.. Enumerable.Range(1, stage!.WC + 1)
            .Select(section => placements.FindAll(placed => placed.S == section))];
        int sections = getCreateCount();
        int startWave = StartWave;
        for (int created = 0; nextWave < placeList.Count; created++)
        {
            int section = nextWave;
            bool isAuthored = placeList[section].Count > 0;
            // A section without units of its own gets them by wave number: with startWave 5, index
            // 2 asks for wave 7.
            var units = isAuthored
                ? placeList[section]
                : settingManager.GetDoDataList(placeList[section], startWave + section);
            for (int k = 0; k < units.Count; k++)
            {
                yield return Wait.For(
                    settingManager.LoadingActor(units[k], isAuthored ? section : startWave + section));
                LoadingGauge = getLoadingAmount(created, sections, (float)k / units.Count);
            }
            // Checked after placing, so the closing section is still filled. nextWave then stays
            // at that section.
            if (settingManager.IsSetPlaceEnd(startWave + section)) yield break;
            nextWave = section + 1;
            LoadingGauge = getLoadingAmount(created, sections, 1);
        }
    }

    IEnumerator<Wait> coSetInteraction(List<MapJsonManager.InteractionSpotLocationData>? spots)
    {
        // Without spots, no interaction manager is set up here.
        if (spots is not { Count: > 0 }) yield break;
        BattleContext.Field.SetInteractionManager();
        foreach (var spot in spots)
            yield return Wait.For(
                settingManager.LoadingInteraction(new() { ID = spot.ID, PX = spot.PX + Shift, PZ = spot.PZ },
                    InteractionObjectId, 1));
        BattleContext.Field.interactionManager!.SetInteracionEffect();
    }

    /// <summary>
    /// Number of sections whose units are placed before the battle. Used for the progress of the loading screen.
    /// </summary>
    int getCreateCount()
    {
        int startWave = StartWave, last = nextWave;
        while (last < placeList.Count && !settingManager.IsSetPlaceEnd(last + startWave)) last++;
        // Includes the section at which IsSetPlaceEnd becomes true: from nextWave 0 and startWave
        // 1, an end at wave 3 gives 3. The result is at least 1, so it can serve as a divisor.
        return last - nextWave + 1;
    }

    /// <summary>
    /// Lineups fill the gauge from 0.4 to 0.7. With two of them, ratio is 0.15: blue ends at 0.55,
    /// which raises the base for red from 0.4 to 0.55.
    /// </summary>
    static float getHeroLoadingAmount(float amount, float ratio) =>
        MathF.Min(1, amount * ratio + (LoadingGauge >= ratio + 0.4f ? ratio + 0.4f : 0.4f));

    static float getLoadingAmount(int count, int countMax, float amount)
    {
        float placed = (float)count / countMax * 0.3f;
        return MathF.Min(1, 0.7f + placed + placed * amount);
    }
}
