using Engine.Scene;
using Engine.Ui;

/// <summary>Forwards a click to the objects behind this one.</summary>
public class EmptyPassEvent : StageBehaviour, IPointerClick
{
    /// <summary>Whether only the topmost object behind this one receives the click.</summary>
    public bool m_passOne = true;

    // The objects that already received the current click; without this, two such components would forward it to each other forever.
    private static readonly List<SceneObject> served = [];
    private static int depth;

    private readonly List<SceneObject> hits = [];

    public void PointerClicked(PointerEvent e)
    {
        hits.Clear();
        if (e == null)
            return;
        depth++;
        try
        {
            served.Add(SceneObject);
            if (e.Hit != null)
                served.Add(e.Hit);
            Pointer.CastAll(e, hits);
            foreach (SceneObject hit in hits)
            {
                if (hit == null || served.Contains(hit))
                    continue;
                served.Add(hit);
                Pointer.Run<IPointerClick>(hit, e, static (handler, click) => handler.PointerClicked(click));
                if (m_passOne)
                    break;
            }
        }
        finally
        {
            if (--depth == 0)
                served.Clear();
        }
    }
}
