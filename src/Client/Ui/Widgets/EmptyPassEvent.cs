using Engine.Scene;
using Engine.Ui;

/// <summary>Forwards a click to the objects behind this one.</summary>
public class EmptyPassEvent : StageBehaviour, IPointerClick
{
    /// <summary>Whether only the topmost object behind this one receives the click.</summary>
    public bool m_passOne = true;

    private readonly List<SceneObject> hits = [];

    public void PointerClicked(PointerEvent e)
    {
        hits.Clear();
        if (e == null)
            return;
        Pointer.CastAll(e, hits);
        // Skip what is in front, or two such components would forward a click to each other forever.
        int first = Math.Max(hits.IndexOf(SceneObject), hits.IndexOf(e.Hit!)) + 1;
        for (int i = first; i < hits.Count; i++)
        {
            SceneObject hit = hits[i];
            if (hit == null)
                continue;
            // Another such component passes the click on itself.
            bool isLast = m_passOne || hit.Get<EmptyPassEvent>() != null;
            Pointer.Run<IPointerClick>(hit, e, static (handler, click) => handler.PointerClicked(click));
            if (isLast)
                break;
        }
    }
}
