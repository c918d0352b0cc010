namespace Engine.Scene;

/// <summary>An object or component that a pooled clone's own hooks have added to it, and how they left it.</summary>
internal sealed class CloneAddition
{
    private readonly Transform? parent;
    private int place, layer;
    private string name = "", tag = "";
    private bool isOn;
    private (Vector3 Position, Quaternion Rotation, Vector3 Scale) pose;
    private object? saved;

    public CloneAddition(EngineObject part)
    {
        Part = part;
        parent = (part as SceneObject)?.OwnTransform.Parent;
        Save();
    }

    public EngineObject Part { get; }

    public bool IsUnchanged => Part switch
    {
        { IsPendingDestroy: true } => false,
        SceneObject o => o.OwnTransform.Parent == parent && o.OwnTransform.ChildIndex == place && o.Name == name && o.Tag == tag && o.Layer == layer
            && o.OwnActive == isOn && o.OwnTransform.OwnPose == pose,
        Component component => component.Enabled == isOn && HasSavedMembers(component),
        _ => false,
    };

    public void Save()
    {
        if (Part is SceneObject o)
        {
            (place, name, tag, layer, isOn, pose) = (o.OwnTransform.ChildIndex, o.Name, o.Tag, o.Layer, o.OwnActive, o.OwnTransform.OwnPose);
            return;
        }

        var component = (Component)Part;
        isOn = component.Enabled;
        ClonePlan plan = ClonePlan.Of(component.GetType());
        for (int i = 0; i < plan.MemberCount; i++)
            saved = plan.Save(component, saved, i);
        if (component.HasUnstored)
            component.KeepUnstored();
    }

    public void PutBack()
    {
        if (Part is SceneObject o && !ReferenceEquals(o.OwnTransform.Parent, parent))
            o.OwnTransform.SetParent(parent, keepWorld: false);
    }

    public void Restore()
    {
        if (Part is SceneObject o)
        {
            (o.Name, o.Tag, o.Layer) = (name, tag, layer);
            o.SetActiveQuietly(isOn);
            Transform transform = o.OwnTransform;
            transform.SetEnabledQuietly(true);
            if (transform.OwnPose != pose)
            {
                transform.SetLocalPoseQuietly(pose.Position, pose.Rotation, pose.Scale);
                transform.MarkMoved();
            }

            if (transform.ChildIndex != place)
                transform.ChildIndex = place;
            return;
        }

        var component = (Component)Part;
        component.Sleep();
        component.SetEnabledQuietly(isOn);
        ClonePlan plan = ClonePlan.Of(component.GetType());
        for (int i = 0; i < plan.MemberCount; i++)
        {
            if (!plan.HasSaved(i, saved!, component))
                plan.CopySaved(i, saved!, component);
        }

        component.ResetUnstored();
    }

    private bool HasSavedMembers(Component component)
    {
        ClonePlan plan = ClonePlan.Of(component.GetType());
        for (int i = 0; i < plan.MemberCount; i++)
        {
            if (!plan.HasSaved(i, saved!, component))
                return false;
        }

        return true;
    }
}
