namespace QUON.Update;

/// <summary>Names the tags whose bundles an update may leave out.</summary>
public interface IFilterTagsManager
{
    string[] GetFilterTags();
}
