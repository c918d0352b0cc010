using Engine.Scene;
using Engine.Ui;

namespace Package.Runtime.MiniRunTime.DebugDemo;

/// <summary>One function button of <see cref="MiniGameUI"/>.</summary>
public sealed class FunctionBtnShowMini : StageBehaviour
{
    public Button mFuncBtn = null!;
    public Label? mBtnText;

    internal EnumFunctionType _mEfType;
    internal MiniGameUI? _miniGameUIShow;

    /// <summary>Shows the button and ties it to a function. Each call adds a click handler, so call it once.</summary>
    public void SetEfType(EnumFunctionType type, MiniGameUI? miniGameUI)
    {
        SceneObject.Active = true;
        mFuncBtn.Clicked.Add(OnClick);
        _mEfType = type;
        if (mBtnText != null && MiniGameUI.mFTToText.TryGetValue(type, out string? label))
            mBtnText.Text = label;
        _miniGameUIShow = miniGameUI;
    }

    private void OnClick()
    {
        if (_miniGameUIShow != null)
            _miniGameUIShow.OnHandleFunction(_mEfType);
    }
}
