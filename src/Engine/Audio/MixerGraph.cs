namespace Engine.Audio;

/// <summary>The audio thread's side of a mixer. Each group comes before the groups that it feeds.</summary>
internal sealed class MixerGraph(GroupNode[] groups, int parameterCount)
{
    private readonly float[] values = new float[parameterCount];

    public void SetValues(float[] newValues) => newValues.CopyTo(values, 0);

    /// <summary>Adds one block to the output; true while a filter or a tail still has sound left.</summary>
    public bool Render(Span<float> output, SoundRenderer renderer)
    {
        bool isRinging = false;
        foreach (GroupNode group in groups)
        {
            group.Render(output, values, renderer);
            isRinging |= group.IsRinging;
        }

        return isRinging;
    }
}
