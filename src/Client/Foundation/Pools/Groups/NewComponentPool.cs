using Engine.Scene;

namespace QUON.NewPool;

/// <summary>A pool of components of one type, each on its own scene object.</summary>
public class NewComponentPool<T> : CopyPool<T> where T : Component
{
    public override SceneObject templateGO
    {
        get
        {
            if (templateObject == null)
            {
                templateObject = new SceneObject("Component_templete_" + typeof(T).FullName) { Active = false };
                templateComp = templateObject.Add<T>();
            }

            return templateObject;
        }
    }

    /// <summary>The component that is cloned.</summary>
    public T? templateComp { get; private set; }

    public override void inspectorInstanceConstructor()
    {
        base.inspectorInstanceConstructor();
        templateGO.Transform.SetParent(parent, keepWorld: true);
    }

    public override void nameInstance(T instance) => instance.Name = WithoutCloneSuffix(instance.Name) + Number(index);

    protected override T Instantiate(object?[]? args)
    {
        T copy = EngineObject.Clone(templateGO, Root).Get<T>()!;
        ItemSetArg(copy, args);
        return copy;
    }
}
