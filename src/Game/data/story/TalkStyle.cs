namespace Fablemarch.Game;

/// <summary>Base of the talk box, which the battle project implements. The tables of this project use its enumerations.</summary>
public abstract class TalkStyle : Component
{
    public enum KIND { TUTORIAL, EVENT_SCENE, UI_MSG, SYNOPSIS }

    public enum DESCRIPTION_TYPE { NONE, GENERAL, USER, SYSTEM }
}
