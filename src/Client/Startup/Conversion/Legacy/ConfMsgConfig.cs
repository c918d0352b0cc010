namespace client_code;

/// <summary>Known to old game code by its name only.</summary>
public class ConfMsgConfig;
