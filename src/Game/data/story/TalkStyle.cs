namespace Fablemarch.Game;

/// <summary>How lines are told. Tables name it, and the talk box, a floor above, is one.</summary>
public abstract class TalkStyle : Component
{
    public enum KIND { TUTORIAL, EVENT_SCENE, UI_MSG, SYNOPSIS }

    public enum DESCRIPTION_TYPE { NONE, GENERAL, USER, SYSTEM }
}
