using Engine.Scene;

namespace QUON.NewPool;

/// <summary>A pool of clones of a template, identified by their transforms.</summary>
public class TemplatePool : CopyPool<Transform>
{
    public Transform? template;

    public override SceneObject? templateGO
    {
        get
        {
            if (templateObject == null && template != null)
                templateObject = template.SceneObject;
            return templateObject;
        }
    }

    public override void nameInstance(Transform instance) => instance.Name = WithoutCloneSuffix(instance.Name) + Number(totalCount + 1);

    protected override Transform Instantiate(object?[]? args)
    {
        Transform copy = EngineObject.Clone(templateGO!, Root).Transform;
        ItemSetArg(copy, args);
        return copy;
    }

    protected override void ItemSetArg(Transform instance, object?[]? args)
    {
        if (args is { Length: > 0 })
            base.ItemSetArg(instance, args);
    }
}
