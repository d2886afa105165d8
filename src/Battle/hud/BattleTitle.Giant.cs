namespace Fablemarch.Game;

// The giant monster and its parts.
public sealed partial class BattleTitle
{
    const float FadeTime = 0.5f;

    SceneObject[] parts = [];

    /// <summary>The giant monster's, where there is one.</summary>
    [NotCopied]
    public StageUnitStatus? mobStatus { get; set; }

    public Image mobImage { get; set; } = null!;
    public Label mobHP { get; set; } = null!;

    /// <summary>Holds "Parts0", the pattern of all part gauges.</summary>
    public SceneObject SummonParts { get; set; } = null!;

    public void TurnOnMobInfo()
    {
        if (mobStatus is not { Destroyed: false } status) return;
        status.UpdateCurrentHPEvent += () =>
        {
            status.UpdateUIHPColor(mobImage);
            mobHP.Show(GameMaster.Instance.GetSummonHPRate(status.GetCurrentHP(), status.GetBaseHP()), "0'%'");
        };
        mobImage.Sprite = HeroFace.GET_FACE_SPRITE(status.getUnit().template);
        mobImage.Grey = false;
        mobImage.Object.Active = mobHP.Object.Active = true;
        Start(FadeIn());

        IEnumerator<Wait> FadeIn()
        {
            for (float t = 0; t < 1; t += Clock.Delta / FadeTime)
            {
                mobImage.SetAlpha(t);
                yield return Wait.Frame;
            }
            mobImage.SetAlpha(1);
        }
    }

    public void InitSummonParts(int count)
    {
        parts = new SceneObject[count];
        parts[0] = SummonParts.Find("Parts0")!;
        for (int i = 1; i < count; i++)
        {
            parts[i] = parts[0].Copy(SummonParts);
            (parts[i].Name, parts[i].Active) = ($"Parts{i}", false);
        }
        SummonParts.Active = true;
    }

    public void SetSummonPart(int index, string sprite, StageUnitStatus status)
    {
        var image = parts[index].Get<Image>()!;
        image.Sprite = Resources.Load<Sprite>(sprite);
        status.UpdateCurrentHPEvent += () => status.UpdateUIHPColor(image);
        parts[index].Active = true;
    }
}
