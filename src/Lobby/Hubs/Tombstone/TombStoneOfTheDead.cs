using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.Net.Http.TombstoneUserList;

namespace Fablemarch.Lobby;

/// <summary>
/// The tombstones (players: Quiet Stones): fights against earlier lineups of other players. Shows up to five
/// tombstones, and the heroes of the selected one in front of it.
/// </summary>
public sealed class TombStoneOfTheDead : Screen
{
    /// <summary>
    /// Horizontal position of the first tombstone (FirstStone), and the distance between two of them (StoneDistance).
    /// </summary>
    const float FirstStone = -4.15f, StoneDistance = 1.8f;

    /// <summary>Distance of each tombstone into the depth of the scene. They stand in a slight curve.</summary>
    static readonly IReadOnlyList<float> depths = [5.6f, 5.9f, 6.05f, 5.9f, 5.6f];

    int selectedGrade, selectedLevel;
    bool isAsking;
    TombstoneUser[] tombstones = [];
    TombstoneUser? selectedUser;

    public required SceneObject Chosen { get; set; }
    public required SceneObject UserDatas { get; set; }
    public required Label NoUser { get; set; }
    public required Label Grade { get; set; }
    public required Label SelectedLevelText { get; set; }
    public required Label ChallengeCountText { get; set; }
    public required SceneObject ChargeTryCountButton { get; set; }
    public required SceneObject SuperUPButton { get; set; }
    public required SceneObject SuperUPEffect { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }
    public required TombstoneLineupPanel LineupPanel { get; set; }

    static string LevelName(int level) => Lang.MSG($"TOMBSTONE_OF_THE_DEAD_GRADE_{level}");

    public void OnClickGradeUpButton() => Ask(selectedGrade + 1, selectedLevel);

    public void OnClickGradeDownButton() => Ask(selectedGrade - 1, selectedLevel);

    public void OnClickLevelLeftButton() => Ask(selectedGrade, selectedLevel - 1);

    public void OnClickLevelRightButton() => Ask(selectedGrade, selectedLevel + 1);

    /// <summary>Offers to buy one more try at the tombstones for today.</summary>
    public void OnClickContentPlayCharge() => WarIslandShop.AskForTry(WarIslandShop.Tombstone, WhileAlive(ShowGoods));

    /// <summary>Offers to buy a higher chance of super mods at the tombstones for today.</summary>
    public void OnClickContentDiceUP() => WarIslandShop.AskForLuck(WarIslandShop.Tombstone, WhileAlive(ShowGoods));

    protected override void OnCreate()
    {
        HeroLineupController.ShowsEnemies = false;
        for (int i = 0; i < UserDatas.Children.Count; i++)
        {
            int index = i;
            UserDatas.Children[i].Get<Toggle>()!.Changed = isOn =>
            {
                if (isOn && !isAsking) Choose(tombstones.ElementAtOrDefault(index));
            };
        }
    }

    protected override void OnShow()
    {
        GameMaster.Instance.IsTombstone = true;
        HeroLineupController.SetData(LineupManager.KIND.WORLD);
        isAsking = false;
        Show([]);
        NoUser.Object.Active = false;
        Ask(SettingManager.Instance.GetTombstoneGrade(), SettingManager.Instance.GetTombstoneLevel());
    }

    /// <summary>
    /// Selects difficulty and level, and asks the server for tombstones. Until they are shown, no battle can be
    /// started.
    /// </summary>
    void Ask(int grade, int level)
    {
        if (grade is < STAGE_LEVEL_MIN or > STAGE_LEVEL_MAX || level is < LEVEL_MIN or > LEVEL_MAX) return;
        (selectedGrade, selectedLevel) = (grade, level);
        ShowChoice();
        HeroLineupController.SetStartButtonEnabled(false);
        if (!isAsking) Load(grade, level);
    }

    /// <summary>
    /// Loads the tombstones. If the player has selected others before the reply comes, loads those next.
    /// </summary>
    void Load(int grade, int level)
    {
        isAsking = true;
        TombstoneUserList.Request(grade, level, WhileAlive((TombstoneUserList reply) =>
        {
            isAsking = false;
            if (!Running) return;
            if ((grade, level) != (selectedGrade, selectedLevel))
            {
                Load(selectedGrade, selectedLevel);
                return;
            }
            if (!reply.IsSucceed())
            {
                ReturnToShown();
                return;
            }
            SettingManager.Instance.SetTombstone(grade, level);
            Show(reply.list);
        }));
    }

    /// <summary>Selects the difficulty and level of the tombstones that are still shown.</summary>
    void ReturnToShown()
    {
        selectedGrade = SettingManager.Instance.GetTombstoneGrade();
        selectedLevel = SettingManager.Instance.GetTombstoneLevel();
        ShowChoice();
        Choose(selectedUser);
    }

    /// <summary>
    /// Shows the selected difficulty and level. The difficulty is red if the player hasn't unlocked it.
    /// </summary>
    void ShowChoice()
    {
        bool isOpen = selectedGrade == 0 || UserData.Instance.IsCompleteChallengeLevel(selectedGrade);
        Grade.Text = $"{Digits.Text(100 + selectedGrade)}{Lang.PERCENT}";
        Grade.Color = Interface.Palette[isOpen ? "amberL" : "redL"];
        SelectedLevelText.Text = LevelName(selectedLevel);
    }

    void Show(TombstoneUser[] found)
    {
        tombstones = found;
        NoUser.Object.Active = found.Length == 0;
        NoUser.Text = Lang.Format("TOMBSTONE_OF_THE_DEAD_ERROR_2", LevelName(selectedLevel));
        for (int i = 0; i < UserDatas.Children.Count; i++)
        {
            var row = UserDatas.Children[i];
            row.Active = i < found.Length;
            if (!row.Active) continue;
            var heroes = found[i].hero_info;
            row.Part<Label>("Nickname").ShowVerbatim(found[i].nickname);
            row.Part<Label>("ClanName").ShowVerbatim(found[i].clan_name);
            row.Part<Label>("Rank").Show(heroes.Sum(hero => hero.r) / LineupManager.MEMBEM_MAX);
            row.Part<Label>("Tech").Show(heroes.Sum(hero => hero.t) / LineupManager.MEMBEM_MAX);
        }
        if (found.Length > 0) UserDatas.Children[0].Get<Toggle>()!.On = true;
        Choose(found.FirstOrDefault());
    }

    void Choose(TombstoneUser? tombstone)
    {
        selectedUser = tombstone;
        int place = Array.IndexOf(tombstones, tombstone);
        Chosen.Active = place >= 0;
        if (tombstone == null) LineupManager.Instance.ClearTombstoneEnemy();
        else
        {
            Chosen.Transform.LocalPosition = new(FirstStone + StoneDistance * place, 0, depths[place]);
            LineupManager.Instance.SetTombstoneEnemyLineup(tombstone.nickname, tombstone.hero_info,
                UIDefine.CONVERT_STRING_TO_INT_ARR(tombstone.formation), tombstone.chain_attack, tombstone.stage_id,
                selectedGrade, selectedLevel);
        }
        HeroLineupController.SetButtonEnabledForWorld(tombstone != null);
        HeroLineupController.SetTombstoneEnemys(tombstone?.hero_info);
        LineupPanel.Show(tombstone);
        ShowGoods();
    }

    void ShowGoods()
    {
        bool isLucky = WarIslandShop.IsLucky(WarIslandShop.Tombstone);
        bool hasSuper =
            selectedUser?.hero_info.SelectMany(static hero => (int[])[hero.m0, hero.m1, hero.m2, hero.m3, hero.m4])
            .Any(static id => ModScript.GET(id)?.Rank == UIDefine.RANK.SUPER) == true;
        ChallengeCountText.Text = WarIslandShop.TriesText(WarIslandShop.Tombstone);
        ChargeTryCountButton.Active =
            WarIslandShop.BoughtTries(WarIslandShop.Tombstone) < ContentPlayCharge.MAX_CHARGE_COUNT;
        (SuperUPButton.Active, SuperUPEffect.Active) = (isLucky || selectedGrade > 0 && hasSuper, isLucky);
    }
}
