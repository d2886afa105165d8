using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Panel of the adviser Dazo (players: Rubadub) on the hero screen. He first has three missions that explain mods (hero
/// equipment), and later recommends mods for each hero.
/// </summary>
public sealed class DaZoMissionPanel : Screen
{
    readonly List<SceneObject> cells = [];
    HeroData? heroData;

    public enum MissionState { MissionNormal = 0, MissionRare = 1, MissionLegendary = 2, DazoRecommend = 3 }

    public required SceneObject MissionButton { get; set; }
    public required SceneObject RecommendModButton { get; set; }
    public required SceneObject MissionMark { get; set; }

    /// <summary>Panel with Dazo's current mission, or with the mods that he recommends.</summary>
    public required SceneObject MissionPanel { get; set; }
    public required Label MissionDesc { get; set; }
    public required Button CompelteButton { get; set; }
    public required SceneObject HeroSlotsPanel { get; set; }

    public MissionState State =>
        (MissionState)Math.Clamp(UserRecord.Instance.DazoMissionRewardId, 0, (int)MissionState.DazoRecommend);

    /// <summary>Returns the reward of a mission. The server pays the same.</summary>
    static (int Gold, int Chip) PayOf(MissionState state) =>
        state switch
        {
            MissionState.MissionNormal => (500, 5),
            MissionState.MissionRare => (10_000, 10),
            _ => (15_000, 15),
        };

    /// <summary>
    /// Recommended mods for the hero, one for each slot. If he can wear only one super mod, a copy of the third mod
    /// replaces the second one. Mods that the player has replace those of the table that aren't worth more.
    /// </summary>
    ModScript[] Set => RecommendModScript.GET(heroData?.ID ?? 0)?.mod is { } set
        ? ModAdvice.Get(heroData!)
            .Complete(
                heroData!.Tech < EquipmentRules.SecondSuperFromTech ? [set[0], set[2], set[2], set[3], set[4]] : set)
        : [];

    public bool isCompelteMission() =>
        State == MissionState.DazoRecommend || Count(State) >= PlayerLimits.HeroesForAdvisorMission;

    public void SetData(HeroData hero)
    {
        if (hero != heroData) MissionPanel.Active = false;
        heroData = hero;
        UpdateMission();
    }

    public void UpdateMission()
    {
        bool isTaught = State == MissionState.DazoRecommend;
        (MissionButton.Active, RecommendModButton.Active) = (!isTaught, isTaught);
        MissionMark.Active = !isTaught && isCompelteMission();
        if (MissionPanel.Active) Talk();
    }

    public void OnClickMission()
    {
        MissionPanel.Active = !MissionPanel.Active;
        if (MissionPanel.Active) Talk();
    }

    public void OnClickRecommendMod() => OnClickMission();

    public void OnClickReward()
    {
        var (gold, chip) = PayOf(State);
        DazoRecommendPopup.OpenReward(gold, chip);
    }

    public void OnClickEquip() => DazoRecommendPopup.SHOW_RECOMMEND(heroData!.ID);

    protected override void OnCreate()
    {
        for (int i = 0; i < HeroData.MOD_MAX; i++)
        {
            int place = i;
            cells.Add(HeroSlotsPanel.Part($"Mods/{i}"));
            cells[i].Get<Button>()!.Tapped += () => Explain(Set[place]);
        }
    }

    protected override void OnHide() => MissionPanel.Active = false;

    /// <summary>
    /// Returns how many of the player's heroes wear a mod of the rank that the mission asks for, or of a higher one.
    /// </summary>
    static int Count(MissionState mission)
    {
        return HeroData.HEROES_LIST.Count(hero => hero.IsOwn && hero.ModID.Any(IsRareEnough));

        bool IsRareEnough(int mod) => (int?)ModScript.GET(mod)?.Rank >= (int)mission;
    }

    void Talk()
    {
        var state = State;
        bool isTaught = state == MissionState.DazoRecommend;
        CompelteButton.Object.Active = !isTaught;
        HeroSlotsPanel.Active = isTaught && Set.Length > 0;
        if (!isTaught)
        {
            int count = Count(state);
            string rank = Lang.MSG(
                state switch
                {
                    MissionState.MissionNormal => "Normal",
                    MissionState.MissionRare => "RARE",
                    _ => "LEGENDARY",
                });
            string counted =
                $"<color={(count < PlayerLimits.HeroesForAdvisorMission ? "redD" : "greenD")}>{count.ToString(Lang.Notation)}</color>";
            MissionDesc.Text = Lang.Format("DAZO_MISSION_DESC", rank, counted);
            CompelteButton.Usable = count >= PlayerLimits.HeroesForAdvisorMission;
            return;
        }
        var set = Set;
        MissionDesc.Text = RecommendModScript.GET(heroData?.ID ?? 0)?.desc ?? "";
        for (int i = 0; i < set.Length; i++) cells[i].Part<Image>("Mod").Sprite = set[i].GetImage();
    }

    void Explain(ModScript mod) =>
        MissionDesc.Text =
            $"{mod.name}\n{Lang.JoinLines(mod.GetBuffStrings())}\n{UIColor.OnPaper(mod.Drop?.GetObtainPath(horizontal: true) ?? "")}";
}
