using System.Globalization;
using System.Runtime.InteropServices;
using CustomRichText;
using Engine.Application;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

/// <summary>Adds letter spacing to the label on the same object. Put it before a <see cref="TextGradientMultiply"/>, which splits the letters.</summary>
public sealed class TextSpacing : StageBehaviour, IMeshEffect
{
    private const int Corners = 4;

    // How far each character moves, in multiples of the spacing.
    private static readonly List<float> steps = [];

    public float Spacing;

    public enum HorizontalAligmentType
    {
        Left = 0,
        Center = 1,
        Right = 2,
    }

    public void AdjustMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        if (Spacing == 0 || buffer.Count == 0)
            return;
        if (SceneObject.Get<Label>() is not { } label)
        {
            Log.Error("Missing Text component", this);
            return;
        }

        string text = label is RichText rich ? rich.Output() : label.Text;
        TextGenerator layout = label.Generator;
        steps.Clear();
        while (steps.Count < layout.Characters.Count)
            AddLine(layout, text, (HorizontalAligmentType)((int)label.Anchor % 3));

        int quad = 0;
        for (int i = 0; i < text.Length; i++)
        {
            if (!layout.IsMarkup(i))
                Move(buffer, quad++, i);
        }

        foreach (int character in layout.FurtherGlyphs)
            Move(buffer, quad++, character);
    }

    protected override void OnEnabled() => SceneObject.Get<UiGraphic>()?.MarkVerticesDirty();

    protected override void OnDisabled() => SceneObject.Get<UiGraphic>()?.MarkVerticesDirty();

    /// <summary>Adds the steps of the next line, chosen so that it keeps its alignment.</summary>
    private static void AddLine(TextGenerator layout, string text, HorizontalAligmentType alignment)
    {
        int start = steps.Count, line = layout.Characters[start].Line, count = 0, last = 0;
        bool isJoined = false;
        while (steps.Count < layout.Characters.Count && layout.Characters[steps.Count] is var character && character.Line == line)
        {
            int i = steps.Count;
            // Combining marks and the further parts of an emoji or a syllable move with their character.
            CollectionsMarshal.SetCount(steps, i + StringInfo.GetNextTextElementLength(text.AsSpan(i)));
            CollectionsMarshal.AsSpan(steps)[i..].Fill(count);
            isJoined |= character.IsRightToLeft;
            if (character.Width == 0 || layout.IsMarkup(i))
                continue;
            // Spaces at the end of a line hang out of it.
            last = text[i] == ' ' ? last : count;
            count++;
        }

        // Arabic letters are joined, so they can't be spaced.
        foreach (ref float step in CollectionsMarshal.AsSpan(steps)[start..])
            step = isJoined ? 0 : step - last * (int)alignment * 0.5f;
    }

    private void Move(VertexBuffer buffer, int quad, int character)
    {
        for (int i = quad * Corners; character < steps.Count && i < (quad + 1) * Corners && i < buffer.Count; i++)
        {
            UiVertex corner = buffer[i];
            corner.Position.X += Spacing * steps[character];
            buffer[i] = corner;
        }
    }
}
