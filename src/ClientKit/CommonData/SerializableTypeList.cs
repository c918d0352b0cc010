namespace Plugins.OrvkUtilSDK;

public class SerializableTypeList;
