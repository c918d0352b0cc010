using System.Collections;
using Engine.Audio;
using Engine.Particles;
using Engine.Rendering;

namespace GAS.Runtime;

/// <summary>Destroys its object when particles and sound have ended, <see cref="destroyTime"/> has elapsed, or the object is disabled.</summary>
public class CueFXAutoDestroy : StageBehaviour
{
    /// <summary>Maximum lifetime in seconds; 0 means no limit.</summary>
    public float destroyTime;

    private readonly List<ParticleEmitter> emitters = [];
    private Routine? watch;
    private float durationTime;

    protected override void OnStarted() => RestartRoutine(ref watch, Watch());

    protected override void OnDisabled()
    {
        StopRoutine(watch);
        Destroy(SceneObject);
    }

    private IEnumerator Watch()
    {
        while (IsLiving())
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

    private bool IsLiving()
    {
        // An effect of several emitters often has none on its root.
        SceneObject.GetAllBelow(emitters);
        if (emitters.Exists(static emitter => emitter.IsLiving(below: false)))
            return true;
        // Lights and meshes go out with the particles; only the sound goes on.
        if (emitters.Count > 0)
        {
            foreach (Component part in SceneObject.GetAllBelow<Component>())
            {
                if (part is Light or Renderer)
                    part.Enabled = false;
            }
        }

        return Array.Exists(SceneObject.GetAllBelow<AudioEmitter>(), static emitter => emitter.IsPlaying && !emitter.Loop);
    }
}
