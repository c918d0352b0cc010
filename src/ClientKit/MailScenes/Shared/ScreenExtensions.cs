using Engine.Application;
using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>Helpers shared by the mail test screens.</summary>
internal static class ScreenExtensions
{
    /// <summary>The usable mails of a reply, whose list may be missing or hold entries without an id.</summary>
    public static IEnumerable<ORVKMailData> Present(this IEnumerable<ORVKMailData>? mails) => mails?.Where(mail => mail?.mailId != null) ?? [];

    public static string ToJson(this object? value) => Json.Write(value, JsonStyle.Members);

    public static void ListenTo(this IEventHandler listener, params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            CustomEventManager.GetInstance().AddEventListener(name, listener);
    }

    /// <summary>Makes this the button's only click handler.</summary>
    public static void Bind(this Button button, Action clicked)
    {
        button.Clicked.Clear();
        button.Clicked.Add(clicked);
    }

    /// <summary>The component on the child at a path such as "appIdInfo/appIdInput", or null.</summary>
    public static T? Child<T>(this SceneObject parent, string path) where T : class => parent.Transform.Find(path)?.SceneObject.Get<T>();

    /// <summary>Looks an input up and fills it, unless it is set already.</summary>
    public static void FindInput(this SceneObject form, ref TextField? input, string path, string? text = null, string? placeholder = null)
    {
        if (input != null)
            return;
        input = form.Child<TextField>(path);
        if (input != null && text != null)
            input.Text = text;
        if (placeholder != null)
            input.SetPlaceholder(placeholder);
    }

    public static void SetPlaceholder(this TextField? input, string text)
    {
        if (input != null && input.Placeholder != null)
            input.Placeholder.Text = text;
    }

    /// <summary>The input's text; the fallback when the input is missing or empty.</summary>
    public static string TextOr(this TextField? input, string fallback) => input != null && input.Text.Length > 0 ? input.Text : fallback;

    /// <summary>The input's text split at every comma, not trimmed; no parts when the input is missing or empty.</summary>
    public static string[] Parts(this TextField? input) => input.TextOr("") is { Length: > 0 } text ? text.Split(',') : [];

    /// <summary>Puts entry <paramref name="index"/> of the pool under the parent, cloning the template when the pool is too short.</summary>
    public static SceneObject Reuse(this List<SceneObject> pool, int index, SceneObject template, SceneObject parent)
    {
        if (index >= pool.Count)
            pool.Add(EngineObject.Clone(template, parent.Transform));
        else if (pool[index].Transform.Parent != parent.Transform)
            pool[index].Transform.SetParent(parent.Transform, keepWorld: false);
        return pool[index];
    }

    /// <summary>Hides a recycled item that has a parent.</summary>
    public static void HideItem(this Component item)
    {
        if (item.Transform.Parent != null)
            item.SceneObject.Active = false;
    }
}
