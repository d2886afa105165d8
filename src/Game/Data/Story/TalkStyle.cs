namespace Fablemarch.Game;

/// <summary>
/// Base class of the dialogue box, which the battle project implements. It is declared here because tables use its
/// enumerations.
/// </summary>
public abstract class TalkStyle : Component
{
    public enum KIND { TUTORIAL, EVENT_SCENE, UI_MSG, SYNOPSIS }

    public enum DESCRIPTION_TYPE { NONE, GENERAL, USER, SYSTEM }
}
