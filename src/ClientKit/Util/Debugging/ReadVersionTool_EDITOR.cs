/*
 * Declares an empty class with no members of its own.
 */
namespace Plugins.ORVKDebugSDK;

public class ReadVersionTool_EDITOR;
