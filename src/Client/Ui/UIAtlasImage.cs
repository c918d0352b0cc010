using Engine.Ui;

/// <summary>An image whose sprite comes from an atlas.</summary>
public class UIAtlasImage : SpriteImage
{
    public bool mIsGray;

    public bool isGray
    {
        get => mIsGray;
        set
        {
            if (mIsGray == value)
                return;
            mIsGray = value;
            if (value)
                UIShaderEffect.SetUIGray(this);
            else
                UIShaderEffect.Recovery(this);
        }
    }
}
