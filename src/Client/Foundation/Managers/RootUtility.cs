using Engine.Application;
using Engine.Scene;

/// <summary>The two root objects that survive scene loads: one for the managers, one for idle pooled objects.</summary>
internal static class RootUtility
{
    private static Transform? poolRoot;
    private static Transform? managersRoot;

    static RootUtility() => App.Ended += static () => poolRoot = managersRoot = null;

    public static Transform managerRoot => Root(ref managersRoot, "ManagerRoot");

    public static Transform poolRootTran => Root(ref poolRoot, "Pool_Root");

    /// <summary>A top-level object that is kept across scenes, created when <paramref name="root"/> is null or destroyed.</summary>
    public static Transform Root(ref Transform? root, string name)
    {
        if (root == null)
        {
            var holder = new SceneObject(name);
            holder.KeepAcrossScenes();
            root = holder.Transform;
        }

        return root;
    }
}
