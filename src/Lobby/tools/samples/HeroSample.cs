/*
 * Fills the hero's screen with one hero and invented figures. OnCreate builds a HeroData from
 * Hero, Rank and Tech and writes abilities, skills, lists, advice and records a single time, so a
 * later change to those three does not show. OnFrame keeps the spray on the figure. Write and Deal
 * look below Pages and pass over a path that is not there, so a screen may carry only some of the
 * pages.
 */
using System.Globalization;
using System.Text;

namespace Fablemarch.Lobby;

/// <summary>Fills the pages of the hero's screen with one hero of the tables, to look at them.</summary>
public sealed class HeroSample : Component
{
    const string Pages = "Right/HeroInfoPanels/";

    public int Hero { get; set; } = 2;

    public int Rank { get; set; } = 38;

    public int Tech { get; set; } = 27;

    /// <summary>Values that are only planned are green.</summary>
    public bool Planned { get; set; }

    /// <summary>The spray that he tries on; 0 for none.</summary>
    public int Dye { get; set; }

    protected override void OnFrame()
    {
        // The figure is looked up anew on each frame, so the color also reaches a model that
        // appears later. A Dye other than 0 must have a script, for its color is read without a
        // check.
        if (Dye == 0) return;
        var figure = Object.Get<Portrait>("HeroViewer/HeroPlace")?.Model;
        if (figure != null) figure.Material = figure.Material with { Dye = SprayScript.GET(Dye)!.NewColor };
    }

    protected override void OnCreate()
    {
        var hero = new HeroData(Hero, Rank, Tech);
        Write("MainPanel/Ability/AbilityTitles", StageUnitScript.GET_BASIC_ABILITY_TITLES());
        // The first three values grow evenly with the rank, the last two are fixed. Rank 38 gives
        // 11400, 228 (from 227.84) and 105; About quotes the first two of these as plain text.
        string values = string.Create(CultureInfo.InvariantCulture, $"{3800 + 200 * Rank}\n{88 + 3.68 * Rank:0}\n{48 + 1.5 * Rank:0}\n38\n26");
        Write("MainPanel/Ability/AbilityValues", Planned ? $"<color=#00ff00ff>{values}</color>" : values);

        // The order decides the container. Index 3, the second additional skill, is dealt as
        // locked in both places and also fills the slate further down.
        HeroSkill[] skills = [hero.GetPassiveSkill(), hero.GetFixedSkill(), hero.GetAdditionalSkill1(), hero.GetAdditionalSkill2()];
        for (int i = 0; i < skills.Length; i++)
        {
            Deal($"MainPanel/Skills/SkillContainer{i}/Card", skills[i], i == 3);
            Deal($"SkillPanel/Buttons/{i}/Card", skills[i], i == 3);
            Write($"MainPanel/Skills/SkillContainer{i}/Name", skills[i].GetSkillNameWithBattlePoint(0));
        }
        Object.Get<Layout>("HeroList/HeroFaceView/Content")?.Show([.. StageUnitScript.GET_LIST().Where(unit => unit.id < 100)], (cell, unit) => cell.Get<HeroFace>()!.SetData(unit.race, unit.template));
        // The null in front gives the list a first cell for no spray at all, which ShowDye has to
        // allow for.
        Object.Get<Layout>("SprayPanel/SprayView/Viewport/Content")?.Show([null, .. SprayScript.GET_LIST()], ShowDye);
        Object.Get<Label>("UpgradePanel/OverclockUI/AutoRankOverclockPanel/Label")?.Text = $"+3 {Lang.MSG("AUTO")}";
        Advise();
        Write("SkillPanel/Slate/SkillName", skills[3].GetSkillNameWithBattlePoint(0));
        Write("SkillPanel/Slate/SkillDesc", "-" + skills[3].GetSkillDesc(Rank));
        // The records are invented. They are set before GetRecordText is called, so that its text
        // can show them.
        hero.SetWorldFromServer(1_240, 1_102);
        hero.SetWorldRankFromServer(6);
        hero.SetLeagueFromServer(318, 190);
        hero.SetLeagueRankFromServer(11);
        hero.SetDefenceFromServer(144, 121);
        hero.SetDefenceRankFromServer(3);
        hero.SetSummonFromServer(160, 88);
        hero.SetSummonRankFromServer(9);
        Write("ContentsPanel/Slate/ContentsDesc", hero.GetRecordText());
        Write("AbilityPanel/Slate/View/Content/AbilityDesc", About(hero));
    }

    void ShowDye(SceneObject cell, SprayScript? dye)
    {
        var panel = cell.Get<SprayPanel>()!;
        panel.SetData(dye, hidePanel: false);
        // The count is made from the id: 7 shows x3, while 8 shows x0 and is turned gray by the
        // next line. The cell without a spray gets no count.
        cell.Get<Label>("Count")!.Text = dye == null ? "" : $"x{dye.ID % 4}";
        if (dye is { ID: > 0 } && dye.ID % 4 == 0) panel.SetGrayscale(true);
        if (panel.ID == Dye) panel.Selected();
    }

    void Advise()
    {
        const string Rows = "Advice/ComparePanel/CompareGroup/";
        // Each entry names a row and the ids of two mods, the present one and the better one. Line
        // breaks in their texts become commas, and an id without a script leaves its label empty.
        foreach (var (row, now, better) in (ReadOnlySpan<(string, int, int)>)[("A", 43, 43), ("B", 2, 3), ("C", 12, 101), ("D", 0, 42)])
        {
            Object.Get<Label>($"{Rows}{row}/Now/NowModDesc")?.Text = ModScript.GET(now)?.GetBuffStrings().Replace("\n", Lang.GET_COMMA_WITH_SPACE()) ?? "";
            Object.Get<Label>($"{Rows}{row}/Better/RecommendModDesc")?.Text = ModScript.GET(better)?.GetBuffStrings().Replace("\n", Lang.GET_COMMA_WITH_SPACE()) ?? "";
        }
    }

    string About(HeroData hero)
    {
        var text = new StringBuilder();
        text.AppendLine(Lang.MSG("HERO_TRAIT")).AppendLine($"-{Lang.MSG("KNOCK_BACK")} <color=#6CCBBFFF>{Lang.MSG("RESISTANCE")}</color>").AppendLine($"-{Lang.FILLED("FOCUS_UNIT", Lang.MSG("unit_name_9420"))}").AppendLine();
        text.AppendLine($"{hero.Item?.GetNameWithColor()} ({Lang.MSG("ITEM_DIVISION_9")})").AppendLine($"-{Lang.MSG("Hp")}(11,400) +163").AppendLine($"-{Lang.MSG("Attack")}(228) +16").AppendLine($"-{Lang.MSG("CriticalRate")} 2.40%").AppendLine();
        text.AppendLine(Lang.MSG("DESC_CHAIN_ATTACK")).AppendLine("-" + hero.GetChainSkill().GetSkillDesc(Rank)).AppendLine();
        // This 3 is the number of mods in the list below, so the two change together.
        text.Append(Lang.FILLED("MOD_NOTICE_COUNT", 3));
        // A mod can bring several lines. Dashes at the start of a line are trimmed before one is
        // added, so each line has just one, whether or not the text came with its own.
        foreach (int mod in (ReadOnlySpan<int>)[2, 12, 43])
            foreach (string line in ModScript.GET(mod)?.GetBuffStrings().Split('\n') ?? []) text.Append($"\n-{line.TrimStart('-')}");
        return text.ToString();
    }

    void Deal(string path, HeroSkill skill, bool locked)
    {
        var card = Object.Get<SkillPanel>(Pages + path);
        if (card == null) return;
        card.SetData(skill, false);
        // Disabling comes after SetData, so it applies to a card that already holds its skill.
        if (locked) card.SetDisable();
    }

    void Write(string path, string text)
    {
        var label = Object.Get<Label>(Pages + path);
        // The tuple assigns from left to right, so the key is cleared before the text is set.
        if (label != null) (label.Key, label.Text) = ("", text);
    }
}
