namespace Services;

/// <summary>One server among those of the program.</summary>
public interface IService
{
    void Map(IEndpointRouteBuilder routes);
}
