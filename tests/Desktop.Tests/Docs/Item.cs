/*
 * Gives the documentation examples a data class to load, with fields filled from the asset.
 */
using Engine.Graphics;
using Engine.Scene;

namespace MyGame;

public sealed class Item : DataObject
{
    public int Price;
    public Sprite? Icon;
}
