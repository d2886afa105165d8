using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Page where the player sends heroes of one race on explorations (players: rambles).</summary>
public sealed class WorldExplorationInfo : Screen
{
    /// <summary>Rank and tech that a hero needs for an exploration.</summary>
    public const int EXPLORATION_RANK_TECH = 30;

    /// <summary>Seconds until a removed panel has disappeared.</summary>
    const float RemovalSeconds = 0.25f;

    /// <summary>IDs of the heroes who have a panel, in the order of the panels.</summary>
    readonly List<int> tagged = [];

    Unit.RACE selectedRace = Unit.RACE.HISTORY;

    public required SceneObject ActiveParent { get; set; }
    public required SceneObject EmptyImgs { get; set; }
    public required Layout Content { get; set; }

    /// <summary>Panel with the heroes who can go. Hidden if there are none.</summary>
    public required SceneObject HeroListForExploration { get; set; }

    /// <summary>
    /// The guide's text that asks to choose a hero, and tells what he will bring. Only one of three texts is visible:
    /// this one, <see cref="ImpossibleHero"/> or <see cref="MaxHero"/>.
    /// </summary>
    public required SceneObject PickHero { get; set; }

    public required SceneObject ImpossibleHero { get; set; }
    public required SceneObject MaxHero { get; set; }
    public required SceneObject TresureHuntProgress { get; set; }
    public required Image Scene { get; set; }
    public required Label Title { get; set; }

    public void SetData(Unit.RACE race)
    {
        selectedRace = race;
        Scene.Sprite = Resources.Load<Sprite>($"scene/porch_{(int)race}") ?? Scene.Sprite;
        Title.Text = Lang.Format("RAMBLE_OF", Lang.MSG(race.Name()));
        tagged.Clear();
        // Heroes who have returned come first.
        var slots = Enumerable.Range(0, HeroData.EXPLORATION_MAX).OrderBy(slot =>
            HeroData.GET_EXPLORATION_REMAIN_TIME(slot) > 0);
        tagged.AddRange(slots.Select(HeroData.GET_EXPLORATION_HERO).Where(id => StageUnitScript.GET(id)?.race == race));
        Refresh();
    }

    protected override void OnCreate()
    {
        Object.GetOrAdd<UIView>().InitAction = race =>
            SetData(
                int.TryParse(race, CultureInfo.InvariantCulture, out int number) ? (Unit.RACE)number : selectedRace);
        foreach (var tag in ActiveParent.Children)
        {
            tag.Get<HeroExplorationPanel>()!.UpdateEvent = ShowHeroes;
            tag.Get<HeroExplorationPanel>()!.RemoveEvent = TakeOff;
        }
    }

    /// <summary>Race of a hero who can start an exploration now. Null if there is no such hero.</summary>
    internal static Unit.RACE? FindRace() =>
        Array.Find(HeroData.GET_HERO_DATAS(),
            static hero => IsFit(hero) && !hero.IsWork() && !IsFull(hero.UNIT_SCRIPT.race))?.UNIT_SCRIPT.race;

    /// <summary>Whether as many heroes of a race are away as the player can send.</summary>
    static bool IsFull(Unit.RACE race) =>
        HeroData.GET_EXPLORATION_COUNT_AT_RACE((int)race) >= HeroData.EXPLORATION_RACE_MAX;

    /// <summary>
    /// Whether a hero is strong enough for explorations and needed in no lineup. He may be exploring already.
    /// </summary>
    static bool IsFit(HeroData hero) => hero.IsOwn
        && Math.Min(hero.Rank, hero.Tech) >= EXPLORATION_RANK_TECH
        && !LineupManager.Instance.IsLineup(hero.ID, useSlot: false);

    void Refresh()
    {
        for (int i = 0; i < ActiveParent.Children.Count; i++)
        {
            bool isTaken = i < tagged.Count;
            ActiveParent.Children[i].Active = ActiveParent.Children[i].GetOrAdd<Group>().Touchable = isTaken;
            EmptyImgs.Children[i].GetOrAdd<Group>().Alpha = isTaken ? 0 : 1;
            if (isTaken) ActiveParent.Children[i].Get<HeroExplorationPanel>()!.SetData(HeroData.GET(tagged[i])!);
        }
        ShowHeroes();
        ShowHunt();
    }

    /// <summary>During the treasure hunt event, shows its progress, because explorations add points to it.</summary>
    void ShowHunt()
    {
        if (!EventRecord.Instance.CheckEventTime(EVENT_KIND.TRESURE_HUNT)) TresureHuntProgress.Active = false;
        else TreasureHuntMain.Request(WhileAlive((TreasureHuntMain reply) =>
        {
            TresureHuntProgress.Active = reply.IsSucceed();
            TresureHuntProgress.Part<Label>("Label").Text = Lang.Format("EVENT_TRESURE_HUNT_PROGRESS", reply.point);
        }));
    }

    void ShowHeroes()
    {
        HeroData[] free = [.. from hero in HeroData.GET_HERO_DATAS()
                              where hero.UNIT_SCRIPT.race == selectedRace && IsFit(hero)
                              orderby hero.Rank descending, hero.ID
                              select hero];
        Content.Show(free, (cell, hero) =>
        {
            var face = cell.Get<HeroFace>()!;
            face.SetData(hero);
            face.RefeshHeroData();
            face.Deselected();
            if (tagged.Contains(hero.ID)) face.Selected();
            face.SetClickAction(() => Touch(hero));
        });
        bool isFull = IsFull(selectedRace);
        MaxHero.Active = isFull;
        ImpossibleHero.Active = !isFull && free.Length == 0;
        PickHero.Active = !isFull && free.Length > 0;
        HeroListForExploration.Active = free.Length > 0;
        PickHero.Get<Label>()!.Text =
            Lang.Format("RAMBLE_PICK", HeroExplorationStart.ShortChips, HeroExplorationStart.LongChips);
        ImpossibleHero.Get<Label>()!.Text = Lang.Format("RAMBLE_EMPTY", EXPLORATION_RANK_TECH);
    }

    /// <summary>Handles a tap on a hero: adds a panel for him, or removes it if he isn't exploring.</summary>
    void Touch(HeroData hero)
    {
        if (!tagged.Contains(hero.ID))
        {
            if (tagged.Count < ActiveParent.Children.Count) tagged.Add(hero.ID);
            Refresh();
        }
        else if (!hero.IsWork()) TakeOff(hero.ID);
    }

    /// <summary>Removes a hero from the selection.</summary>
    void TakeOff(int id)
    {
        int hook = tagged.IndexOf(id);
        if (hook < 0) return;
        tagged.RemoveAt(hook);
        // While it falls, its buttons would still answer.
        ActiveParent.Children[hook].GetOrAdd<Group>().Touchable = false;
        ActiveParent.Children[hook].Get<HeroExplorationPanel>()!.Tag.Play("off");
        After(RemovalSeconds, Refresh);
    }
}
