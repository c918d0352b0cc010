namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>An unbounded, thread-safe FIFO queue.</summary>
public class LinkedBlockingQueue<T> : Plugins.OrvkUtilSDK.LinkedBlockingQueue<T>;
