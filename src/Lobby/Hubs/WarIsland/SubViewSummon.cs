using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen of the summon mode (players: Colossal). The player summons the super monster of the day at a rank of his
/// choice, and can then fight it.
/// </summary>
public sealed class SubViewSummon : Screen
{
    /// <summary>
    /// Seconds between the appearance of two monster parts (PartInterval), and before the first one (FirstPartDelay).
    /// </summary>
    const float PartInterval = 0.1f, FirstPartDelay = 0.25f;

    /// <summary>Names of the ranks. The first is for a monster that isn't summoned.</summary>
    public static IReadOnlyList<string> RANK_STR { get; } = ["?", "E", "D", "C", "B", "A", "S"];

    readonly List<SceneObject> parts = [];
    int selectedRank;

    public required SceneObject Eye { get; set; }
    public required StageView Ground { get; set; }
    public required SceneObject Giant { get; set; }
    public required SceneObject Dusk { get; set; }
    public required SceneObject Doze { get; set; }
    public required SceneObject RankDown { get; set; }
    public required SceneObject RankUp { get; set; }
    public required Image Rank { get; set; }
    public required SceneObject DarkImage { get; set; }
    public required SceneObject LockImage { get; set; }
    public required Label SummonText { get; set; }
    public required Label Status { get; set; }
    public required SceneObject Sleep { get; set; }
    public required Image EnvironmentImage { get; set; }
    public required Label EnvironmentDesc { get; set; }
    public required Label WeaknessDesc { get; set; }
    public required Label FellowshipSummonText { get; set; }
    public required SceneObject ContentPlayChargeButton { get; set; }
    public required SceneObject SuperUPEffect { get; set; }
    public required SceneObject Parts { get; set; }
    public required SuperMonsterPartPanel SuperMonsterPartPanel { get; set; }
    public required SceneObject Wake { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }

    static UserRecord Record => UserRecord.Instance;

    static bool IsAwake => Record.SummonRank > 0;

    bool IsLocked => selectedRank >= 2 && !Record.IsClearSummonRank(Record.SummonID, selectedRank - 1);

    public void OnClickRankDown() => Choose(selectedRank - 1);

    public void OnClickRankUp() => Choose(selectedRank + 1);

    /// <summary>Offers to buy one more try in the summon mode for today.</summary>
    public void OnClickContentPlayCharge() => WarIslandShop.AskForTry(WarIslandShop.Summon, WhileAlive(ShowTries));

    /// <summary>Offers to buy a higher chance of super mods in the summon mode for today.</summary>
    public void OnClickContentDiceUP() => WarIslandShop.AskForLuck(WarIslandShop.Summon, WhileAlive(ShowTries));

    /// <summary>
    /// Summons the monster at the selected rank. If it is summoned already, asks whether to dismiss it, which heals it
    /// completely.
    /// </summary>
    public void OnClickSummonInit()
    {
        if (IsAwake)
            PopupMessage.QUESTION(null, Lang.MSG("SUMMON_CLEAR_TITLE"), Lang.MSG("SUMMON_CLEAR_DESC1"),
                Lang.MSG("SUMMON_CLEAR_DESC2"), modal: true, () => RequestSummon(0), null);
        else if (IsLocked)
            PopupMessage.MSG(null, "",
                Lang.Format("NEED_PREV_RANK_SUMMON", RANK_STR[selectedRank - 1],
                    StageUnitScript.GET(Record.SummonID)?.name), modal: true, null);
        else RequestSummon(selectedRank);
    }

    protected override void OnShow()
    {
        HeroLineupController.SetData(LineupManager.KIND.SUMMON);
        selectedRank = 0;
        Refresh();
        // The monster is defeated. Dismiss it, so that it can be summoned again.
        if (IsAwake && Record.GetSummonCoreHP() == 0) RequestSummon(0);
    }

    void Choose(int rank)
    {
        if (rank is < 1 or > SummonRanks.HighestRank) return;
        selectedRank = rank;
        Refresh();
    }

    void RequestSummon(int rank) => SummonInit.Request(rank, WhileAlive((SummonInit _) =>
    {
        if (Running) Afterimage.FadeWorld(Loop);
        Refresh();
        if (Running) Object.Get<UIView>()!.ShowAnimation();
    }));

    void Refresh()
    {
        var superMonster = StageUnitScript.GET(Record.SummonID);
        var script = SummonScript.GET(Record.SummonID);
        if (superMonster == null || script == null) return;
        if (IsAwake) selectedRank = Record.SummonRank;
        else if (selectedRank == 0) selectedRank = SettingManager.Instance.GetInitSummonRankList(Record.SummonID);

        Ground.Stage = Loop.Assets.Load<Stage>(script.Ground);
        Giant.Get<Figure>()!.Model = Loop.Assets.Load<Model>(superMonster.template);
        var animation = Giant.Get<AmbientAnimation>()!;
        (animation.Clip, animation.From, animation.Pace, animation.Breath, animation.Grey) = IsAwake
            ? ("idle", 0, 1, 0, 0)
            : ("doze", 0, 0, 0.035f, 0.12f);
        Stand();
        animation.BeginAnew();

        Rank.Sprite = Resources.Load<Sprite>($"icons/league/league_grade_{RANK_STR[selectedRank].ToLowerInvariant()}");
        DarkImage.Active = LockImage.Active = !IsAwake && IsLocked;
        (SummonText.Text, Status.Text) = (superMonster.name, WarIslandView.StateOf(Record));
        foreach (var asleep in (ReadOnlySpan<SceneObject>)[Dusk, Doze, Wake]) asleep.Active = !IsAwake;
        RankDown.Active = !IsAwake && selectedRank > 1;
        RankUp.Active = !IsAwake && selectedRank < SummonRanks.HighestRank;
        Sleep.Active = HeroLineupController.Object.Active = IsAwake;

        EnvironmentImage.Sprite = Resources.Load<Sprite>($"icons/stage/stage_env_{(int)script.envKind}");
        EnvironmentDesc.Text = StageDataScript.DescribeWeather(script.envKind, script.envValue);
        WeaknessDesc.Text = Lang.MSG($"SUPERMONSTER_WEAKNESS_{Record.SummonID}");
        ShowTries();
        ShowParts(superMonster, script);
    }

    /// <summary>
    /// Positions the camera and the monster. Before the summon the monster fills the picture and shows the side of its
    /// face; afterwards there is room for the monster's parts.
    /// </summary>
    void Stand()
    {
        var (eye, monster) = (Eye.Transform, Giant.Transform);
        (eye.LocalPosition, eye.LocalEuler) =
            IsAwake
                ? (new Vector3(1.9f, 3.7f, -18.2f), Vector3.Zero)
                : (new Vector3(2.3f, 3.2f, -13.6f), new Vector3(1, 0, 0));
        (monster.LocalPosition, monster.LocalEuler, monster.LocalScale) = IsAwake
            ? (new Vector3(0.9f, 0, 1.2f), new Vector3(0, 190, 0), new Vector3(1.02f))
            : (new Vector3(2.8f, 0, 3.2f), new Vector3(0, 214, 0), Vector3.One);
    }

    void ShowTries()
    {
        FellowshipSummonText.Text = WarIslandShop.TriesText(WarIslandShop.Summon);
        ContentPlayChargeButton.Active =
            WarIslandShop.BoughtTries(WarIslandShop.Summon) < ContentPlayCharge.MAX_CHARGE_COUNT;
        SuperUPEffect.Active = WarIslandShop.IsLucky(WarIslandShop.Summon);
    }

    /// <summary>Shows the monster's parts. Destroyed ones are grey.</summary>
    void ShowParts(StageUnitScript superMonster, SummonScript script)
    {
        int[] left = [.. Record.SummonHP.Split(',')
            .Select(number =>
                int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int health) ? health : 0)];
        parts.Clear();
        SuperMonsterPartPanel.Object.Active = false;
        for (int i = 0; i < Parts.Children.Count; i++)
        {
            var place = Parts.Children[i];
            place.Active = false;
            if (!IsAwake || i >= script.partsInfos.Count || script.partsInfos[i].partId == 0) continue;
            bool isOff = left.ElementAtOrDefault(i + 1) < 1;
            place.Get<Rect>()!.Offset = SuperMonsterPartPositions.Of(superMonster.template, i);
            var picture = place.Part<Image>("Picture");
            picture.Sprite = Resources.Load<Sprite>($"icons/summon/p_{superMonster.template}{i + 1}");
            picture.Grey = isOff;
            place.Part("Off").Active = isOff;
            place.Part<Label>("Name/Label").Text = StageUnitScript.GET(script.partsInfos[i].partId)?.name ?? "";
            int index = i + 1;
            var button = place.GetOrAdd<Button>();
            (button.Tapped, button.Undoes) = (() => Explain(index), true);
            parts.Add(place);
        }
        if (parts.Count > 0) Start(LightUp());
    }

    /// <summary>Explains a part of the monster. A second tap closes the explanation.</summary>
    void Explain(int part)
    {
        var panel = SuperMonsterPartPanel;
        bool isNew = !panel.Object.Active || panel.PartIndex != part;
        panel.Object.Active = false;
        panel.PartIndex = part;
        panel.Object.Active = isNew;
    }

    IEnumerator<Wait> LightUp()
    {
        yield return Wait.Seconds(FirstPartDelay);
        foreach (var part in parts.ToArray())
        {
            part.Active = true;
            yield return Wait.Seconds(PartInterval);
        }
    }
}
