using System.Collections;
using Engine.Particles;

namespace GAS.Runtime;

/// <summary>Destroys its object when the particles are gone, the time is over, or the object is switched off.</summary>
public class CueFXAutoDestroy : StageBehaviour
{
    /// <summary>In seconds; 0 waits for the particles alone.</summary>
    public float destroyTime;

    private ParticleEmitter? particles;
    private Routine? watch;
    private float durationTime;

    protected override void OnStarted()
    {
        particles = SceneObject.Get<ParticleEmitter>();
        RestartRoutine(ref watch, Watch());
    }

    protected override void OnDisabled()
    {
        StopRoutine(watch);
        Destroy(SceneObject);
    }

    private IEnumerator Watch()
    {
        while (particles != null && particles.IsLiving())
        {
            if (destroyTime > 0)
            {
                durationTime += Time.Delta;
                if (durationTime > destroyTime)
                    break;
            }

            yield return null;
        }

        Destroy(SceneObject);
    }
}
