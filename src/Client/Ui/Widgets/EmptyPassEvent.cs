using Engine.Scene;
using Engine.Ui;

/// <summary>Passes a click on to what lies under its object.</summary>
public class EmptyPassEvent : StageBehaviour, IPointerClick
{
    /// <summary>Whether only the topmost of them gets it.</summary>
    public bool m_passOne = true;

    // Who already had the click that is being passed on. Two objects of this kind would pass it to each other without end.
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
