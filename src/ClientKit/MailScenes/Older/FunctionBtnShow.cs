using Engine.Scene;
using Engine.Ui;

namespace Package.Runtime.DebugDemo;

/// <summary>One function button of <see cref="SimpleUIShow"/>. The scene creates these.</summary>
public sealed class FunctionBtnShow : StageBehaviour
{
    public Button mFuncBtn = null!;
    public Label? mBtnText;

    internal EnumFunctionType mEFType;
    internal SimpleUIShow? mSimpleUIShow;

    /// <summary>Shows the button and ties it to a function. Each call adds a click handler, so call it once.</summary>
    public void SetEFType(EnumFunctionType type, SimpleUIShow? simpleUI)
    {
        SceneObject.Active = true;
        mFuncBtn.Clicked.Add(onFuncBtnClick);
        mEFType = type;
        if (mBtnText != null && SimpleUIShow.mFTToText.TryGetValue(type, out string? label))
            mBtnText.Text = label;
        mSimpleUIShow = simpleUI;
    }

    private void onFuncBtnClick()
    {
        if (mSimpleUIShow != null)
            mSimpleUIShow.OnHandleFunction(mEFType);
    }
}
