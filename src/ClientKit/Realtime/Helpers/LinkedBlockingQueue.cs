namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A queue without limit, for any number of threads.</summary>
public class LinkedBlockingQueue<T> : Plugins.OrvkUtilSDK.LinkedBlockingQueue<T>;
