namespace Fablemarch.Engine;

/// <summary>Two segments that bend to reach a target: legs stand on the ground, the second hand holds the shaft.</summary>
sealed record TwoBoneIk(int Upper, int Lower, int End, float Bend)
{
    public bool Moves(int bone) => bone == Upper || bone == Lower || bone == End;
}
