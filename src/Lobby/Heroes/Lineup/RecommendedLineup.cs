/*
 * Keeps the heroes of one lineup and which of them is chosen. SetData filters the ids and chooses
 * the first hero; Choose then draws the faces and the line about the chosen one. A click on a face
 * runs Choose again and then Touched, through which the owner learns that this lineup was picked.
 */
namespace Fablemarch.Lobby;

/// <summary>A recommended lineup, with the rank and tech of the heroes whom the player owns.</summary>
public sealed class RecommendedLineup : Component
{
    int selected;

    /// <summary>Called when the player touches one of the heroes.</summary>
    public Action Touched { get; set; } = static () => { };

    public required Label Title { get; set; }
    public required Layout Faces { get; set; }
    public required Label Chosen { get; set; }
    public required SceneObject None { get; set; }

    public IReadOnlyList<int> Heroes { get; private set; } = [];

    /// <summary>Whether the player owns all five heroes. Only then he can save the lineup.</summary>
    public bool IsOwned =>
        Heroes.Count == LineupManager.MEMBEM_MAX && Heroes.All(id => HeroData.GET(id) is { IsOwn: true });

    public void SetData(string title, int[] heroes)
    {
        Title.Text = title;
        // Drops ids without hero data, so Choose can rely on GET. Five ids with one unknown leave
        // four heroes, and IsOwned is then false.
        Heroes = [.. heroes.Where(id => HeroData.GET(id) != null)];
        None.Active = Heroes.Count == 0;
        Faces.Object.Active = Chosen.Object.Active = Heroes.Count > 0;
        // An empty lineup has no first hero, so Choose would fail on its index.
        if (Heroes.Count > 0) Choose(0);
    }

    public void SetFront(bool isFront) =>
        Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(isFront ? "list/row_on" : "list/row");

    void Choose(int index)
    {
        selected = index;
        // Redraws all faces, so that the one chosen before is deselected. Each face carries its
        // position, which the click passes back.
        Faces.Show(Heroes.Index().ToArray(), (cell, one) =>
        {
            var (face, hero) = (cell.Get<HeroFace>()!, HeroData.GET(one.Item)!);
            face.SetData(hero);
            face.SetGrayscale(!hero.IsOwn);
            cell.Part<Label>("Levels").Text = hero.IsOwn ? Lang.Format("HERO_RANK_NUMBER", hero.Rank) : "";
            face.SetClickAction(() =>
            {
                Choose(one.Index);
                Touched();
            });
            if (one.Index == selected) face.Selected();
            else face.Deselected();
        });
        var shown = HeroData.GET(Heroes[index])!;
        string state = shown.IsOwn
            ? $"<color=greenD>{Lang.MSG("HAVE")}</color>"
            : $"<color=redD>{Lang.MSG("NOT_HAVE")}</color>";
        Chosen.Text = $"{shown.GetName(isUnitName: true)} ({state})";
    }
}
