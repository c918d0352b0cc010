using System.Runtime.InteropServices;
using Engine.Particles;
using Engine.Scene;

/// <summary>Selects the emitters of an effect, and their particle limits, per quality level.</summary>
public class FxSetting : StageBehaviour
{
    public List<FxConf> mFxConfList = [];

    /// <summary>Activates the emitters of a quality level and applies their limits; deactivates the others.</summary>
    public void ApplyFx(int level)
    {
        foreach (FxConf part in mFxConfList)
        {
            if (part.particle == null)
                continue;
            bool isShown = part.IsPlay(level);
            part.particle.SceneObject.Active = isShown;
            if (isShown && part.GetMaxParticle(level) is > 0 and var limit)
                part.particle.MaxParticles = limit;
        }
    }

    /// <summary>Activates the emitters of a quality level and destroys the others.</summary>
    public void ApplyFx4Hardware(int level)
    {
        foreach (FxConf part in mFxConfList)
        {
            if (part.particle == null)
                continue;
            if (part.IsPlay(level))
            {
                part.particle.SceneObject.Active = true;
                continue;
            }

            Destroy(part.particle.SceneObject);
            part.particle = null;
        }
    }

    [Stored]
    public class FxConf
    {
        private static UUint32 mMaxValue;

        public ParticleEmitter? particle;
        /// <summary>Bit n is set when the emitter is shown at quality level n.</summary>
        public int fxlevel;
        public bool second_level;
        /// <summary>Particle limits: 8 bits for level 0, 8 for level 1, 16 for all others. 0 keeps the emitter's own limit.</summary>
        public uint maxParticle;

        public bool IsPlay(int level) => (fxlevel & 1 << level) != 0;

        public int GetMaxParticle(int level)
        {
            mMaxValue.value1 = maxParticle;
            return level switch
            {
                0 => mMaxValue.l,
                1 => mMaxValue.m,
                _ => mMaxValue.h,
            };
        }

        /// <summary>Sets the limit of one level, truncated to the width of its field.</summary>
        public void SetMaxParticle(int level, int max)
        {
            mMaxValue.value1 = maxParticle;
            if (level == 0)
                mMaxValue.l = (byte)max;
            else if (level == 1)
                mMaxValue.m = (byte)max;
            else
                mMaxValue.h = (ushort)max;
            maxParticle = mMaxValue.value1;
        }

        /// <summary>The three limits packed in <see cref="maxParticle"/>: low, medium and high quality.</summary>
        [StructLayout(LayoutKind.Explicit)]
        public struct UUint32
        {
            [FieldOffset(0)] public uint value1;
            [FieldOffset(0)] public byte l;
            [FieldOffset(1)] public byte m;
            [FieldOffset(2)] public ushort h;
        }
    }
}
