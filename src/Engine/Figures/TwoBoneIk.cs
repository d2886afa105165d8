namespace Fablemarch.Engine;

/// <summary>
/// A limb of two segments that bends to reach a target: a leg on the ground, or the second hand on a shaft. Upper, Lower and End are indices of
/// bones; Bend says by its sign to which side the middle joint goes.
/// </summary>
sealed record TwoBoneIk(int Upper, int Lower, int End, float Bend)
{
    public bool Moves(int bone) => bone == Upper || bone == Lower || bone == End;
}
