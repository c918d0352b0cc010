using System.Collections;

namespace Outpost;

/// <summary>A panel of which the <see cref="Outpost.Tour"/> exercises more than its first frames.</summary>
internal interface IToured
{
    /// <summary>A coroutine that operates the panel as a player would.</summary>
    IEnumerator Tour();
}
