namespace Fablemarch.Engine;

/// <summary>
/// Two-segment limb for inverse kinematics: a leg on the ground, or the second arm at a weapon's shaft. Upper, Lower
/// and End are indices of bones. The sign of Bend says to which side the middle joint bends.
/// </summary>
sealed record TwoBoneIk(int Upper, int Lower, int End, float Bend)
{
    public bool Moves(int bone) => bone == Upper || bone == Lower || bone == End;
}
