namespace Fablemarch.Game;

public sealed partial class StageBuffHandler
{
    /// <summary>A buff that helps a few times only, and outlives its unit's death until then.</summary>
    public sealed class SpecialBuff(IBuff ibuff)
    {
        public IBuff ibuff { get; } = ibuff;
        public BuffScript script { get; } = ibuff.Script;
        public float hpRate { get; } = ibuff.Script.Value;

        /// <summary>Uses left.</summary>
        public int count { get; private set; } = Mathfx.ROUND(ibuff.Script.Value2);

        public bool IsSameSpecialBuff(IBuff.BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) =>
            ibuff.AddType == addType && ibuff.AddIndex == addIndex && ibuff.AddBuffIndex == addBuffIndex;

        /// <summary>True when that was the last use.</summary>
        public bool UseBuff() => --count <= 0;

        [Named] public float GetHPRate() => hpRate;

        /// <summary>Whether health, in percent, has just fallen to its mark.</summary>
        public bool IsCrossed(float before, float now) => before > hpRate && now <= hpRate;
    }
}
