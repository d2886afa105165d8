namespace Fablemarch.Lobby;

/// <summary>Fills the screens round a march: the map of tales, the camp, the porch, what they give and say.</summary>
public sealed class MarchSample : Component
{
    static string[] Five => ["hare", "verdandi", "quixote", "joan", "siegfried"];

    /// <summary>The stage whose page is open.</summary>
    public int Tale { get; set; } = 4;

    protected override void OnFirstFrame()
    {
        if (Object.Find("HeroLineupController") is { } start) March(start, Tale);
        if (Object.Find("WorldStageInfo") is { } page) Tell(page, StageDataScript.GET(Tale)!);
        if (Object.Find("Left/LineupPanel") is { } members) Camp(Object, members);
        if (Object.Find("Left/FormationPanel") is { } board) Board(board);
        if (Object.Find("ActiveParent") is { } tags) Porch(Object, tags);
        Object.Get<DropItemPopupManager>("DropItemPopup")?.SetWorldDropPopup(StageDataScript.GET(Tale)!);
        if (Object.Find("WorldMissionInfo/Box/Letter") is { } letter) Ask(letter);
        if (Object.Find("WorldChallengeInfo") is { } night) TellAgain(night);
        if (Object.Find("ResultUIRewardDetail/EquipPanel") is { } gift) Give(gift);
    }

    static void March(SceneObject start, int tale)
    {
        int boss = StageDataScript.GET(tale)!.BossName;
        Faces(start.Find("EnemyLineupButton/Faces")!, [.. new[] { boss, boss + 1, boss - 1, boss - 2, boss - 3 }.Select(id => StageUnitScript.GET(id)!.template)]);
    }

    static void Camp(SceneObject screen, SceneObject members)
    {
        string[] five = Five;
        HeroData[] all = [.. StageUnitScript.GET_LIST().Where(unit => unit.id < 100).Select((unit, i) => new HeroData(unit.id, 40 - i, 34 - i)).OrderBy(hero => Array.IndexOf(five, hero.UNIT_SCRIPT.template) is var place and >= 0 ? -place : 9)];
        members.Get<Layout>("Infos")!.Show(all[..5], (row, hero) => row.Get<HeroPRT>()!.SetData(hero, withFace: true, isRest: false));
        members.Get<HeroPRT>("Infos/HeroPRT")!.Selected();
        members.Get<Label>("PowerText")!.Text = "82,310";
        screen.Get<Label>("Left/HeroViewer/HeroDescLeft/Label")!.Text = $"{all[0].GetName()}  {all[0].Rank}·{all[0].Tech}";
        screen.Get<Layout>("Right/HeroList/HeroFaceView/Content")!.Show(all, (cell, hero) => cell.Get<HeroFace>()!.SetData(hero));
        screen.Get<HeroFace>("Right/HeroList/HeroFaceView/Content/HeroFace")!.Selected();
    }

    static void Board(SceneObject board)
    {
        int[] cells = [23, 13, 26, 6, 15];
        board.Get<Layout>("GridPanel")!.Show(Enumerable.Range(0, 35).ToArray(), (cell, number) =>
        {
            int place = Array.IndexOf(cells, number);
            if (place < 0) return;
            cell.Find("Back")!.Active = false;
            cell.Find(place == 4 ? "HeroBorderImage" : "SelectBack")!.Active = true;
            cell.Find("HeroFaceImage")!.Active = true;
            cell.Get<Portrait>("HeroFaceImage")!.Figure = Five[place];
        });
        for (int i = 0; i < 3; i++) board.Get<Portrait>($"Foes/{i}")!.Figure = ((string[])["crackedgeneral", "clayprivate", "claydrummer"])[i];
    }

    static void Porch(SceneObject screen, SceneObject tags)
    {
        HeroData[] all = [.. StageUnitScript.GET_LIST().Where(unit => unit.id < 100 && unit.race == Unit.RACE.HISTORY).Select((unit, i) => new HeroData(unit.id, 48 - i, 40 - i))];
        for (int i = 0; i < 3; i++)
        {
            var tag = tags.Find($"{i}")!;
            tag.Get<Portrait>("Window/View/HeroImage")!.Figure = all[i + 1].UNIT_SCRIPT.template;
            tag.Get<Label>("Name/HeroName")!.Text = all[i + 1].GetName();
            tag.Get<Label>("DownPanels/2/TimeText")!.Text = Lang.FILLED("HERO_WORK_EXPLORATION_NOTICE", "05:12:40");
        }
        screen.Get<Label>("TopBar/Title")!.Text = $"{Lang.MSG("HISTORY")} {Lang.MSG("EXPLORATION")}";
        screen.Get<Layout>("Right/HeroListForExploration/HeroFaceView/Content")!.Show(all, (cell, hero) => cell.Get<HeroFace>()!.SetData(hero));
    }

    static void Ask(SceneObject letter)
    {
        letter.Get<Label>("MissionTitle")!.Text = $"{Lang.MSG("world_mission_desc_6")} ({UIColor.SetColorHtml(UIColor.Color.GREEN, "60")}/60)";
        letter.Get<Label>("Rewards/RewardGold")!.Text = "50,000";
        letter.Get<Label>("Rewards/RewardChip")!.Text = "500";
        letter.Get<Label>("Rewards/Level/ChallengeLevel")!.Text = "102%";
        letter.Get<Label>("Rewards/Level/AddReward")!.Text = Lang.FILLED("MAGNIFICATION", 5);
    }

    static void TellAgain(SceneObject night)
    {
        void Say(string place, string text) => night.Get<Label>(place)!.Text = text;
        Say("Ribbon/TitleText", Lang.FILLED("CHALLENGE_LEVEL_TITLE", "104%"));
        Say("Left/MissionRewardText", Lang.FILLED("WEEKLY_MISSION_REWARD", Lang.FILLED("WEEKLY_MISSION_REWARD_BONUS", 15), "150,000", "1,500"));
        Say("Left/ChallengeCountText", Lang.FILLED("BATTLE_TRY_COUNT_BONUS", 4, 9));
        Say("Right/NextGradeText", Lang.FILLED("NEXT_CHALLENGE_LEVEL", 105, 6));
        Say("Right/RemainClearTitle", Lang.MSG("REMAIN_FIRST_CLEAR_REWARD"));
        Say("Right/RemainClearRewardText", "x 20");
        Say("Shelf/Now/CurrentChallengeText", Lang.FILLED("CURRENT_CHALLENGE_LEVEL", 104));
        night.Get<Layout>("Shelf/scroll/Content")!.Show([.. StageDataScript.GET_LIST()], (card, tale) =>
        {
            var boss = StageUnitScript.GET(tale.BossName)!;
            card.Get<Portrait>("BossImage")!.Figure = boss.template;
            card.Get<Image>("LineBack")!.Color = Interface.Of(Loop.Current).Palette[boss.race.Name().ToLowerInvariant()].Fade(0.313f);
            card.Get<Label>("ClearText")!.Text = Lang.FILLED("CHALLENGE_CLEAR", tale.Name);
            card.Get<Label>("RewardCountText")!.Text = "x 4";
            card.Find("Done")!.Active = card.Get<Image>("RewardImage")!.Grey = tale.ID < 4;
        });
    }

    static void Give(SceneObject panel)
    {
        var item = ItemScript.GET(2013)!;
        panel.Get<Image>("EquipIconPanel/EquipDetailIcon")!.Sprite = item.GetImage();
        panel.Get<Label>("EquipIconPanel/EquipDetailIconText")!.Text = item.GetNameWithColor();
        panel.Get<Label>("EquipIconPanel/EquipDetailDesc")!.Text = item.GetAbilityText(separation: false);
        panel.Get<Layout>("EquipHeroSelectButtons")!.Show(Five[1..], (cell, hero) =>
        {
            cell.Get<Portrait>("Face")!.Figure = hero;
            cell.Get<Label>("NameBack/Name")!.Text = StageUnitScript.GET(hero)!.name;
        });
    }

    static void Faces(SceneObject row, string[] faces)
    {
        for (int i = 0; i < faces.Length; i++)
        {
            var cell = row.Find($"{i}")!;
            cell.Get<Image>()!.Sprite = Resources.Load<Sprite>($"cell/portrait_{(int)StageUnitScript.GET(faces[i])!.race}");
            cell.Get<Portrait>("Picture")!.Figure = faces[i];
        }
    }

    static void Tell(SceneObject page, StageDataScript tale)
    {
        string[] tellers = ["호박전", "Teodora", "Quill & Co.", "ミオ", "Barnaby", "猫又", "Rosalía", "小灯笼"];
        page.Get<Layout>("Ranking/List/Content")!.Show(tellers, (row, teller) =>
        {
            int place = Array.IndexOf(tellers, teller) + 1;
            row.Get<Label>("Rank")!.Text = Lang.FILLED("LEAGUE_RANK", place);
            row.Get<Label>("Nickname")!.Text = teller;
            row.Get<Label>("Point")!.Text = Lang.FILLED("BATTLE_RESULT_POINT", $"{96 - place * 7}K");
        });
        var info = page.Find("Info")!;
        void Say(string place, string text) => info.Get<Label>(place)!.Text = text;
        var boss = StageUnitScript.GET(tale.BossName)!;
        string Head(string key) => UIColor.SetColorHtml(UIColor.Color.YELLOW, Lang.MSG(key));
        info.Get<Portrait>("BossImage")!.Figure = boss.template;
        info.Get<Image>("Window/Place")!.Sprite = Resources.Load<Sprite>($"tale/tale_{tale.ID}");
        info.Get<Image>("Window/RaceBorder")!.Color = Interface.Of(Loop.Current).Palette[boss.race.Name().ToLowerInvariant()].Fade(0.313f);
        Say("Name/Title", $"<color=#FF0000FF>[102%] </color><color=#E29D3BFF>{tale.Name}</color>");
        Say("Words/DazoHint", $"{Head("DAZO_HINT")}\n{tale.Tip}");
        Say("Words/BossInfo", $"{Head("BOSS")} : {boss.name}\n{tale.BossDesc}");
        Say("Strength/Status", "20~50");
        Say("Friend/RecommendHero", StageUnitScript.GET(tale.Hero)!.name);
        Say("EnvPanel/EnvDesc", $"{Lang.MSG($"ENVIRONMENT{(int)tale.Env}_DESC")} <color=redD>-8%</color>");
        info.Get<Image>("EnvPanel/EnvIcon")!.Sprite = tale.GetEnvImage();
        Say("FirstClearPanel/FirstClearReward", "x2");
    }
}
