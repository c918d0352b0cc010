using System.Diagnostics;
using System.Reflection;
using System.Text;

namespace Engine.Application;

/// <summary>Formats stack traces as the crash reports expect them: "Game.Player.Move (System.Int32 x) (at src/Player.cs:42)".</summary>
internal static class StackTraces
{
    public static string Of(Exception e) => Write(new StackTrace(e, fNeedFileInfo: true));

    public static string Here() => Write(new StackTrace(1, fNeedFileInfo: true));

    private static string Write(StackTrace trace)
    {
        var text = new StringBuilder();
        bool inside = false;
        foreach (StackFrame frame in trace.GetFrames())
        {
            if (frame.GetMethod() is not { } method)
                continue;
            // Skip the logger's own frames at the top of the stack.
            if (!inside && method.DeclaringType is { } type && (type == typeof(Log) || type == typeof(LeveledLog) || type == typeof(StackTraces)))
                continue;
            inside = true;
            if (text.Length > 0)
                text.Append(Environment.NewLine);
            if (method.DeclaringType != null)
                text.Append(method.DeclaringType.FullName ?? method.DeclaringType.Name).Append('.');
            text.Append(method.Name).Append(" (");
            WriteParameters(text, method);
            text.Append(')');
            if (frame.GetFileName() is { } file)
                text.Append(" (at ").Append(file).Append(':').Append(frame.GetFileLineNumber()).Append(')');
        }

        return text.ToString();
    }

    private static void WriteParameters(StringBuilder text, MethodBase method)
    {
        ParameterInfo[] parameters = method.GetParameters();
        for (int i = 0; i < parameters.Length; i++)
        {
            if (i > 0)
                text.Append(", ");
            text.Append(parameters[i].ParameterType).Append(' ').Append(parameters[i].Name);
        }
    }
}
