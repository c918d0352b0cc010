using System.Globalization;
using CustomRichText;
using Engine.Application;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

/// <summary>Adds letter spacing to the label on the same object.</summary>
public sealed class TextSpacing : StageBehaviour, IMeshEffect
{
    private const int Corners = 4;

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

        var alignment = (HorizontalAligmentType)((int)label.Anchor % 3);
        string text = label is RichText rich ? rich.Output() : label.Text;
        // The quads of further glyphs follow those of all characters.
        int further = 0;
        for (int i = 0; i < text.Length; i++)
            further += label.Generator.IsMarkup(i) ? 0 : 1;
        for (int start = 0, first = 0, end; start <= text.Length; start = end + 1)
        {
            end = text.IndexOf('\n', start) is >= 0 and var feed ? feed : text.Length;
            int quads = 0, count = 0, next = start;
            bool isJoined = false;
            for (int i = start; i < end; i++)
            {
                quads += label.Generator.IsMarkup(i) ? 0 : 1;
                count += StartsCharacter(label, text, i, ref next) ? 1 : 0;
                isJoined |= i < label.Generator.Characters.Count && label.Generator.Characters[i].IsRightToLeft;
            }

            // Arabic letters are joined, so they can't be spaced.
            if (!isJoined)
                Space(buffer, label, text, start, end, first, further, alignment, count);
            // The line feed has a quad too.
            first += quads + 1;
        }
    }

    /// <summary>False for markup and for what belongs to the preceding character: combining marks and the further parts of an emoji or a syllable.</summary>
    /// <param name="next">Where the next character starts; moves on with the index.</param>
    private static bool StartsCharacter(Label label, string text, int i, ref int next)
    {
        if (i < next)
            return false;
        next = i + StringInfo.GetNextTextElementLength(text.AsSpan(i));
        return !label.Generator.IsMarkup(i) && (i >= label.Generator.Characters.Count || label.Generator.Characters[i].Width > 0);
    }

    private void Space(VertexBuffer buffer, Label label, string text, int start, int end, int quad, int further, HorizontalAligmentType alignment, int count)
    {
        List<int> owners = label.Generator.FurtherGlyphs;
        int character = -1, next = start, glyph = 0;
        for (int i = start; i < end; i++)
        {
            if (StartsCharacter(label, text, i, ref next))
                character++;
            if (label.Generator.IsMarkup(i))
                continue;
            float distance = Spacing * Steps(alignment, Math.Max(character, 0), count);
            Move(buffer, quad++, distance);
            for (; glyph < owners.Count && owners[glyph] <= i; glyph++)
            {
                if (owners[glyph] == i)
                    Move(buffer, further + glyph, distance);
            }
        }
    }

    /// <summary>A character's shift in multiples of <see cref="Spacing"/>, chosen so that the line keeps its alignment.</summary>
    private static float Steps(HorizontalAligmentType alignment, int character, int count) => alignment switch
    {
        HorizontalAligmentType.Left => character,
        HorizontalAligmentType.Right => character - count + 1,
        _ => character - count / 2 + (count % 2 == 0 ? 0.5f : 0),
    };

    private static void Move(VertexBuffer buffer, int quad, float distance)
    {
        for (int i = quad * Corners; i < (quad + 1) * Corners && i < buffer.Count; i++)
        {
            UiVertex corner = buffer[i];
            corner.Position.X += distance;
            buffer[i] = corner;
        }
    }
}
