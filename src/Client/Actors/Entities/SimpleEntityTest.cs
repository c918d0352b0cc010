using Engine.Scene;

namespace QUON.Common;

/// <summary>Drives light entities from the keyboard in a test scene: A spawns two facing rows, S destroys them, D plays a skill, F runs.</summary>
public class SimpleEntityTest : StageBehaviour
{
    private const string ModelKey = "infantry_common_01";
    private const float Spacing = 1.5f;

    [NotStored]
    public List<SimpleEntity> mEntity = [];
    public Transform? startPos;
    public Transform? endPos;

    protected override void OnFrame()
    {
        if (Input.GetKeyDown(KeyCode.A) && startPos != null && endPos != null)
            SpawnRows(startPos.Position, endPos.Position);
        if (Input.GetKeyDown(KeyCode.S))
            SimpleEntity.DestroyByList(mEntity);
        if (Input.GetKeyDown(KeyCode.D))
            PlayOnAll("skill01");
        if (Input.GetKeyDown(KeyCode.F))
            PlayOnAll("run");
    }

    private void SpawnRows(Vector3 start, Vector3 end)
    {
        for (int i = -3; i <= 3; i++)
        {
            var offset = new Vector3(Spacing * i, 0, 0);
            mEntity.Add(SimpleEntity.Create(ModelKey, start + offset, angle: 180));
            mEntity.Add(SimpleEntity.Create(ModelKey, end + offset, angle: 0));
        }

        foreach (SimpleEntity entity in mEntity)
            entity.SetSafeAnimName("run");
    }

    private void PlayOnAll(string animation)
    {
        foreach (SimpleEntity entity in mEntity)
            entity.PlayAnimation(animation, speed: 1, crossFade: false, crossFadeTimeMs: 100, reStart: true);
    }
}
