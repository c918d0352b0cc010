namespace client_code;

/// <summary>An empty type that old game code still refers to.</summary>
public class ConfMsgConfig;
