/// <summary>
/// Tells opaque from transparent render queues; Opaque is the default value.
/// </summary>
public enum RenderQueueType
{
    Opaque,
    Transparent,
}
