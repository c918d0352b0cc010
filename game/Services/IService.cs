namespace Services;

/// <summary>A service that adds its HTTP routes to <see cref="LocalServices"/>.</summary>
public interface IService
{
    void Map(IEndpointRouteBuilder routes);
}
