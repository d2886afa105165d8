namespace Fablemarch.Lobby;

/// <summary>Cell of the formation board, with the hero who stands in it.</summary>
public sealed class FormationGrid : Component
{
    public enum State { Normal, Focus, Hero, HeroSelect, Unselectable }

    public required SceneObject Back { get; set; }
    public required SceneObject FocusBack { get; set; }
    public required SceneObject SelectBack { get; set; }
    public required SceneObject UnselectableBack { get; set; }
    public required SceneObject HeroBorderImage { get; set; }

    /// <summary>Contains the pictures of the hero, which can slide here from another cell.</summary>
    public required SceneObject Hero { get; set; }

    public required Image HeroRaceImage { get; set; }
    public required Portrait HeroFaceImage { get; set; }

    /// <summary>Number of the cell from 0 to 34, row by row.</summary>
    [NotCopied]
    public int Index { get; set; }

    /// <summary>Shows a cell of the formation, with the hero who stands there.</summary>
    /// <param name="isPale">Whether the hero is being dragged, or his move waits for the server.</param>
    public void SetData(State state, StageUnitScript? unit, string? figure, bool isPale)
    {
        Back.Active = state == State.Normal;
        FocusBack.Active = state == State.Focus;
        SelectBack.Active = state == State.Hero;
        HeroBorderImage.Active = state == State.HeroSelect;
        UnselectableBack.Active = state == State.Unselectable;
        HeroRaceImage.Object.Active = HeroFaceImage.Object.Active = unit != null;
        if (unit == null) return;
        HeroRaceImage.Sprite = HeroFace.GET_RACE_SPRITE(unit.race);
        HeroFaceImage.Figure = figure ?? unit.template;
        HeroFaceImage.Object.GetOrAdd<Group>().Alpha = isPale ? 0.5f : 1;
    }
}
