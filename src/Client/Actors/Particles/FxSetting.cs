using Engine.Particles;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Says which parts of an effect are shown at which quality, and with how many particles.</summary>
public class FxSetting : StageBehaviour
{
    public List<FxConf> mFxConfList = [];

    /// <summary>Shows and hides the parts for a quality level.</summary>
    public void ApplyFx(int level)
    {
        foreach (FxConf part in mFxConfList)
        {
            if (part.particle == null)
                continue;
            bool isShown = part.IsPlay(level);
            part.particle.SceneObject.Active = isShown;
            if (isShown && part.GetMaxParticle(level) is > 0 and var most)
                part.particle.MaxParticles = most;
        }
    }

    /// <summary>The same, but what is hidden is gone for good.</summary>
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
        public ParticleEmitter? particle;
        /// <summary>A bit for each level at which it is shown.</summary>
        public int fxlevel;
        public bool second_level;
        /// <summary>The most particles: 8 bits for level 0, 8 for level 1, 16 for all others. 0 leaves it to the effect.</summary>
        public uint maxParticle;

        public bool IsPlay(int level) => (fxlevel & 1 << level) != 0;

        public int GetMaxParticle(int level)
        {
            var (shift, mask) = FieldOf(level);
            return (int)(maxParticle >> shift & mask);
        }

        public void SetMaxParticle(int level, int max)
        {
            var (shift, mask) = FieldOf(level);
            maxParticle = maxParticle & ~(mask << shift) | ((uint)max & mask) << shift;
        }

        private static (int Shift, uint Mask) FieldOf(int level) => level switch
        {
            0 => (0, 0xFF),
            1 => (8, 0xFF),
            _ => (16, 0xFFFF),
        };
    }
}
