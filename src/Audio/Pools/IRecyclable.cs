namespace Tovin.Extension;

public interface IRecyclable<T>
{
    void Recycle();
}
