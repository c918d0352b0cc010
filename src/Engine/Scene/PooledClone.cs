using Engine.Application;

namespace Engine.Scene;

/// <summary>
/// Makes a clone equal its template again. It knows which part of the clone came from which part of the template, and what the clone's
/// own OnCreated and OnStarted hooks changed: they run only once in its life, so their work has to stay.
/// </summary>
internal sealed class PooledClone
{
    // Numbers for what a component has besides the members of its ClonePlan.
    private const int EnabledFlag = -1, UnstoredState = -2;

    private static readonly List<int> differences = [];

    private readonly CloneBlueprint blueprint;
    private readonly SceneObject[] objects;
    private readonly Component[] components;
    private readonly List<(int First, int Last)> ownIds = [];
    private readonly string name;
    private List<OwnValues>? own;
    private List<EngineObject>? ownRemovals;
    private List<CloneAddition>? additions;
    // Own hooks have removed or moved parts, so the blueprint's counts don't hold.
    private bool hasOtherStructure;
    private bool isInOwnHook;

    /// <summary>Call while cloning, when each part of the template still has its copy.</summary>
    public PooledClone(SceneObject template)
    {
        blueprint = CloneBlueprint.Of(template);
        objects = Array.ConvertAll(blueprint.Objects, static original => (SceneObject)original.Copy!);
        components = Array.ConvertAll(blueprint.Components, static original => (Component)original.Copy!);
        foreach (SceneObject part in objects)
            part.PooledClone = this;
        name = Root.Name;
        ownIds.Add((Root.InstanceId, EngineObject.LastId));
        // Cloning itself makes some values differ from the template's. Keep those.
        KeepOwnChanges(default);
    }

    public SceneObject Root => objects[0];

    public SceneObject Template => blueprint.Objects[0];

    /// <summary>Whether the object or component came with the clone or was added by its own hooks.</summary>
    public bool Includes(EngineObject part)
    {
        foreach (var (first, last) in ownIds)
        {
            if (part.InstanceId >= first && part.InstanceId <= last)
                return true;
        }

        return false;
    }

    /// <summary>Runs a hook that comes only once in the clone's life: what it changes, adds and removes belongs to the clone.</summary>
    public void RunOwnHook<T>(T target, Action<T> hook)
    {
        if (isInOwnHook)
        {
            hook(target);
            return;
        }

        int lastId = EngineObject.LastId;
        OthersChanges othersChanges = FindChanges();
        List<CloneAddition>? unchanged = additions?.FindAll(static addition => addition.IsUnchanged);
        isInOwnHook = true;
        try
        {
            hook(target);
        }
        finally
        {
            isInOwnHook = false;
            unchanged?.ForEach(static addition => addition.Save());
            if (EngineObject.LastId > lastId)
            {
                ownIds.Add((lastId + 1, EngineObject.LastId));
                KeepAdditions(Root, lastId);
            }

            KeepOwnChanges(othersChanges);
        }
    }

    /// <summary>Undoes what others changed. False when parts are missing or the template's parts have changed: then destroy the clone.</summary>
    /// <param name="except">A component whose values are left alone.</param>
    public bool Restore(Component? except)
    {
        if (!IsWhole() || !blueprint.IsCurrent())
            return false;
        // Put back all parts first, so that the counts show where extra ones are left.
        for (int i = 1; i < objects.Length; i++)
        {
            if (!objects[i].IsPendingDestroy)
                PutBack(i);
        }

        for (int i = 0; i < additions?.Count; i++)
            additions[i].PutBack();
        for (int i = 0; i < objects.Length; i++)
        {
            if (objects[i].IsPendingDestroy)
                continue;
            if (objects[i].Components.Count != blueprint.ComponentCounts[i] || hasOtherStructure)
                RemoveExtraComponents(objects[i]);
            if (objects[i].OwnTransform.Children.Count != blueprint.ChildCounts[i] || hasOtherStructure)
                RemoveExtraChildren(objects[i]);
        }

        // The hierarchy may be in the middle of being deactivated, so that some hooks are still to come.
        foreach (Component component in components)
            component.Sleep();
        // Those hooks may have done anything.
        if (!IsWhole() || Root.ActiveInTree)
            return false;
        RestoreValues(except);
        for (int i = 0; i < additions?.Count; i++)
            additions[i].Restore();
        foreach (SceneObject part in objects)
        {
            for (int i = 0; i < part.Components.Count; i++)
            {
                Component component = part.Components[i];
                if (component is IRecyclable recyclable && !component.IsPendingDestroy && !ReferenceEquals(component, except))
                    NotifyRecycled(component, recyclable);
            }
        }

        return true;
    }

    private static void NotifyRecycled(Component component, IRecyclable recyclable)
    {
        try
        {
            recyclable.Recycled();
        }
        catch (Exception e)
        {
            Log.Exception(e, component);
        }
    }

    private bool IsWhole()
    {
        foreach (SceneObject part in objects)
        {
            if (part.IsPendingDestroy && ownRemovals?.Contains(part) != true)
                return false;
        }

        foreach (Component component in components)
        {
            if (component.IsPendingDestroy && ownRemovals?.Contains(component) != true)
                return false;
        }

        for (int i = 0; i < additions?.Count; i++)
        {
            if (additions[i].Part.IsPendingDestroy)
                return false;
        }

        return true;
    }

    private void PutBack(int number)
    {
        Transform? part = objects[number].Transform, parent = FindOwn(~number)?.Object is { } kept ? kept.Parent : ParentOf(number);
        if (!ReferenceEquals(part.Parent, parent) && parent is null or { IsPendingDestroy: false })
            part.SetParent(parent, keepWorld: false);
    }

    /// <summary>Removes what others have added to an object that the clone's own hooks had added.</summary>
    private void RemoveExtras(SceneObject ownAddition)
    {
        RemoveExtraComponents(ownAddition);
        RemoveExtraChildren(ownAddition);
    }

    private void RemoveExtraComponents(SceneObject part)
    {
        List<Component> present = part.Components;
        for (int i = present.Count - 1; i > 0; i--)
        {
            // The destroy hooks may have removed others.
            if (i < present.Count && !Includes(present[i]))
                EngineObject.DestroyNow(present[i]);
        }
    }

    private void RemoveExtraChildren(SceneObject part)
    {
        List<Transform> children = part.OwnTransform.Children;
        for (int i = children.Count - 1; i >= 0; i--)
        {
            if (i >= children.Count)
                continue;
            SceneObject extra = children[i].Owner!;
            if (Includes(extra))
            {
                if (ReferenceEquals(extra.PooledClone, this) && Array.IndexOf(objects, extra) < 0)
                    RemoveExtras(extra);
                continue;
            }

            SpareRented(extra);
            if (!extra.IsRemoved && ReferenceEquals(extra.OwnTransform.Parent, part.OwnTransform))
                EngineObject.DestroyNow(extra);
        }
    }

    /// <summary>Moves rented objects out of a part that will be destroyed, because their renters still return them to their pools.</summary>
    private static void SpareRented(SceneObject extra)
    {
        if (extra.IsRemoved)
            return;
        if (extra.PooledClone is { } other && ReferenceEquals(other.Root, extra) && !extra.IsPendingDestroy)
        {
            extra.Transform.SetParent(extra.Tree.Strays, keepWorld: false);
            return;
        }

        List<Transform> children = extra.OwnTransform.Children;
        for (int i = children.Count - 1; i >= 0; i--)
        {
            if (i < children.Count)
                SpareRented(children[i].Owner!);
        }
    }

    private void RestoreValues(Component? except)
    {
        SetCopyLinks(true);
        try
        {
            for (int i = 0; i < objects.Length; i++)
            {
                if (!objects[i].IsPendingDestroy)
                    RestoreObject(i);
            }

            for (int i = 0; i < components.Length; i++)
            {
                if (!components[i].IsPendingDestroy && !ReferenceEquals(components[i], except))
                    RestoreComponent(i);
            }
        }
        finally
        {
            SetCopyLinks(false);
        }
    }

    private void SetCopyLinks(bool on)
    {
        for (int i = 0; i < objects.Length; i++)
        {
            SceneObject original = blueprint.Objects[i];
            original.Copy = on ? objects[i] : null;
            original.OwnTransform.Copy = on ? objects[i].OwnTransform : null;
        }

        for (int i = 0; i < components.Length; i++)
            blueprint.Components[i].Copy = on ? components[i] : null;
    }

    private void RestoreObject(int number)
    {
        SceneObject part = objects[number];
        if (FindOwn(~number) is null && IsUnchanged(part, number))
            return;
        ObjectValues wanted = WantedOf(number);
        part.Tag = wanted.Tag;
        part.Layer = wanted.Layer;
        part.IsKept = wanted.IsKept;
        Transform transform = part.OwnTransform;
        transform.SetEnabledQuietly(true);
        if (transform.OwnPose != wanted.Pose)
        {
            transform.SetLocalPoseQuietly(wanted.Pose.Position, wanted.Pose.Rotation, wanted.Pose.Scale);
            transform.MarkMoved();
        }

        if (number == 0)
        {
            part.Name = name;
            return;
        }

        part.Name = wanted.Name;
        part.SetActiveQuietly(wanted.IsActive);
        int place = blueprint.Places[number];
        Transform parent = ParentOf(number)!;
        List<Transform> siblings = parent.Children;
        if (ReferenceEquals(wanted.Parent, parent) && place < siblings.Count && !ReferenceEquals(siblings[place], transform))
            transform.ChildIndex = place;
    }

    /// <summary>The usual case, without copying any values.</summary>
    private bool IsUnchanged(SceneObject part, int number)
    {
        SceneObject original = blueprint.Objects[number];
        Transform transform = part.OwnTransform;
        if (part.Tag != original.Tag || part.Layer != original.Layer || part.IsKept || !transform.Enabled || transform.OwnPose != original.OwnTransform.OwnPose)
            return false;
        if (number == 0)
            return part.Name == name;
        int place = blueprint.Places[number];
        List<Transform> siblings = ParentOf(number)!.Children;
        return part.Name == original.Name && part.OwnActive == original.OwnActive && place < siblings.Count && ReferenceEquals(siblings[place], transform);
    }

    private void RestoreComponent(int number)
    {
        Component component = components[number], original = blueprint.Components[number];
        OwnValues? kept = FindOwn(number);
        component.SetEnabledQuietly(kept?.Enabled ?? original.Enabled);
        ClonePlan plan = ClonePlan.Of(component.GetType());
        differences.Clear();
        plan.CollectDifferences(original, component, differences);
        foreach (int member in differences)
        {
            if (kept?.Members.Contains(member) != true)
                plan.Restore(member, original, component);
        }

        for (int i = 0; i < kept?.Members.Count; i++)
        {
            if (!plan.HasSaved(kept.Members[i], kept.Saved!, component))
                plan.CopySaved(kept.Members[i], kept.Saved!, component);
        }

        component.ResetUnstored();
    }

    private ObjectValues WantedOf(int number) => FindOwn(~number)?.Object ?? ValuesOf(blueprint.Objects[number], number, ParentOf(number));

    /// <summary>
    /// The root's name and active flag aren't the template's: a clone has a name of its own, and the pool activates it. Nor does a clone
    /// survive scene loads because its template does.
    /// </summary>
    private static ObjectValues ValuesOf(SceneObject o, int number, Transform? parent) => new(
        number == 0 ? "" : o.Name, o.Tag, o.Layer, o.PooledClone is not null && o.IsKept, number == 0 || o.OwnActive, o.OwnTransform.OwnPose, parent);

    private Transform? ParentOf(int number) => number == 0 ? null : objects[blueprint.Parents[number]].OwnTransform;

    private OwnValues? FindOwn(int part)
    {
        for (int i = 0; i < own?.Count; i++)
        {
            if (own[i].Part == part)
                return own[i];
        }

        return null;
    }

    private OwnValues GetOwn(int part)
    {
        if (FindOwn(part) is { } known)
            return known;
        var made = new OwnValues(part);
        (own ??= []).Add(made);
        return made;
    }

    /// <summary>Collects what differs from <see cref="WantedOf"/> and from the components' wanted values.</summary>
    private OthersChanges FindChanges()
    {
        OthersChanges found = default;
        SetCopyLinks(true);
        try
        {
            for (int i = 0; i < objects.Length; i++)
            {
                if (objects[i].IsPendingDestroy)
                    (found.Removed ??= []).Add(objects[i]);
                else if (ValuesOf(objects[i], i, i == 0 ? null : objects[i].OwnTransform.Parent) is var now && now != WantedOf(i))
                    (found.Objects ??= []).Add((i, now));
            }

            for (int i = 0; i < components.Length; i++)
                FindChanges(i, ref found);
        }
        finally
        {
            SetCopyLinks(false);
        }

        return found;
    }

    private void FindChanges(int number, ref OthersChanges found)
    {
        Component component = components[number], original = blueprint.Components[number];
        if (component.IsPendingDestroy)
        {
            (found.Removed ??= []).Add(component);
            return;
        }

        OwnValues? kept = FindOwn(number);
        if (component.Enabled != (kept?.Enabled ?? original.Enabled))
            (found.Members ??= []).Add((number, EnabledFlag));
        if (component.HasUnstored)
            (found.Members ??= []).Add((number, UnstoredState));
        ClonePlan plan = ClonePlan.Of(component.GetType());
        differences.Clear();
        plan.CollectDifferences(original, component, differences);
        foreach (int member in differences)
        {
            if (kept?.Members.Contains(member) != true)
                (found.Members ??= []).Add((number, member));
        }

        for (int i = 0; i < kept?.Members.Count; i++)
        {
            if (!plan.HasSaved(kept.Members[i], kept.Saved!, component))
                (found.Members ??= []).Add((number, kept.Members[i]));
        }
    }

    /// <summary>Makes the components and objects that are newer than an id parts of the clone, as they are now.</summary>
    private void KeepAdditions(SceneObject part, int lastId)
    {
        foreach (Component component in part.Components)
        {
            if (component.InstanceId > lastId && component is not Transform && !component.IsPendingDestroy)
                (additions ??= []).Add(new(component));
        }

        foreach (Transform child in part.OwnTransform.Children)
        {
            SceneObject o = child.Owner!;
            bool isNew = o.InstanceId > lastId && o.PooledClone is null && !o.IsPendingDestroy;
            if (isNew)
            {
                o.PooledClone = this;
                (additions ??= []).Add(new(o));
            }

            if (ReferenceEquals(o.PooledClone, this))
                KeepAdditions(o, lastId);
        }
    }

    /// <summary>Takes over all present changes except those that others had made before the hook.</summary>
    private void KeepOwnChanges(in OthersChanges othersChanges)
    {
        OthersChanges now = FindChanges();
        foreach (EngineObject removed in now.Removed ?? [])
        {
            if (othersChanges.Removed?.Contains(removed) == true)
                continue;
            (ownRemovals ??= []).Add(removed);
            hasOtherStructure = true;
        }

        foreach (var (number, values) in now.Objects ?? [])
        {
            ObjectValues wanted = WantedOf(number), before = wanted;
            foreach (var (other, changed) in othersChanges.Objects ?? [])
                before = other == number ? changed : before;
            ObjectValues kept = wanted.With(before, values);
            GetOwn(~number).Object = kept;
            hasOtherStructure |= !ReferenceEquals(kept.Parent, ParentOf(number));
        }

        foreach (var (number, member) in now.Members ?? [])
        {
            if (othersChanges.Members?.Contains((number, member)) == true)
                continue;
            Component component = components[number];
            OwnValues kept = GetOwn(number);
            if (member == EnabledFlag)
            {
                kept.Enabled = component.Enabled;
            }
            else if (member == UnstoredState)
            {
                component.KeepUnstored();
            }
            else
            {
                kept.Saved = ClonePlan.Of(component.GetType()).Save(component, kept.Saved, member);
                if (!kept.Members.Contains(member))
                    kept.Members.Add(member);
            }
        }
    }

    /// <summary>The differences from the wanted state at one moment.</summary>
    private struct OthersChanges
    {
        public List<EngineObject>? Removed;
        public List<(int Number, ObjectValues Now)>? Objects;
        public List<(int Number, int Member)>? Members;
    }

    /// <summary>The values that the clone's own hooks gave one part, in place of the template's.</summary>
    /// <param name="part">The component's number, or the complement of the object's.</param>
    private sealed class OwnValues(int part)
    {
        public int Part => part;

        public ObjectValues? Object { get; set; }

        public bool? Enabled { get; set; }

        public List<int> Members { get; } = [];

        /// <summary>Holds the values of <see cref="Members"/>.</summary>
        public object? Saved { get; set; }
    }

    private readonly record struct ObjectValues(
        string Name, string Tag, int Layer, bool IsKept, bool IsActive, (Vector3 Position, Quaternion Rotation, Vector3 Scale) Pose, Transform? Parent)
    {
        /// <summary>Takes over those values that differ between the two others.</summary>
        public ObjectValues With(in ObjectValues before, in ObjectValues after) => new(
            before.Name == after.Name ? Name : after.Name,
            before.Tag == after.Tag ? Tag : after.Tag,
            before.Layer == after.Layer ? Layer : after.Layer,
            before.IsKept == after.IsKept ? IsKept : after.IsKept,
            before.IsActive == after.IsActive ? IsActive : after.IsActive,
            before.Pose == after.Pose ? Pose : after.Pose,
            ReferenceEquals(before.Parent, after.Parent) ? Parent : after.Parent);
    }
}
