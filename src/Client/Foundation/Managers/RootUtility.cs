using Engine.Application;
using Engine.Scene;

/// <summary>The two objects that outlive the scenes: one holds the managers, the other what lies in the pools.</summary>
internal static class RootUtility
{
    private static Transform? s_PoolRootTran;
    private static Transform? m_ManagerRootTran;

    static RootUtility() => App.Ended += static () => s_PoolRootTran = m_ManagerRootTran = null;

    public static Transform managerRoot => Root(ref m_ManagerRootTran, "ManagerRoot");

    public static Transform poolRootTran => Root(ref s_PoolRootTran, "Pool_Root");

    private static Transform Root(ref Transform? root, string name)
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
