using Engine.Hosting;
using Engine.Input;
using Engine.Tests.Ui;
using Engine.Text;
using Engine.Ui;

namespace Engine.Tests.Text;

/// <summary>Random mixtures of scripts, emojis, markup, control characters and invalid UTF-16.</summary>
public sealed class RandomTextTests
{
    private static readonly string[] pieces =
    [
        "a", "b ", "fi", "中", "…", "“", "”", "(", ")", "5", "1,2", "א", "ב", "ע ", "ع", "لا", "١", "ก็", "e\u0301", "\u0301", "👩", "\u200D", "👧", "🏽", "🇩", "🇪", "❤",
        "\uFE0F", "\uFE0E", "\u20E3", "\n", "\r", "\r\n", "\t", "\0", "\u200F", "\u200B", "\u202E", "\u202B", "\u202C", "\u2067", "\u2069", "\u2028", "\u2029", "\uD83D", "\uDE00",
        "<b>", "</b>", "<i>", "<size=30>", "</size>", "<color=red>", "</color>", "<quad size=10 width=2 height=1 />", "<",
    ];

    [Fact]
    public void The_characters_of_a_line_lie_side_by_side_and_a_click_never_splits_one()
    {
        using var host = new HeadlessHost();
        var generator = new TextGenerator();
        foreach (int seed in Seeds.Many(300))
        {
            var random = new Random(seed);
            string text = string.Concat(random.GetItems(pieces, random.Next(40)));
            var settings = new TextSettings
            {
                Font = random.Next(3) == 0 ? TestFonts.Load(TestFonts.Bitmap) : null!,
                Size = random.Next(1, 40),
                Anchor = (TextAnchor)random.Next(9),
                Vertical = TextOverflow.Overflow,
                Horizontal = (TextOverflow)random.Next(2),
                Markup = random.Next(2) == 0,
            };
            generator.Generate(text, settings, new(random.Next(300), 100));
            Assert.Equal(text.Length, generator.Characters.Count);
            Assert.All(generator.Vertices, vertex => Assert.True(float.IsFinite(vertex.Position.X + vertex.Position.Y)));
            foreach (var line in generator.Characters.Where(place => place.Width > 0).GroupBy(place => place.Line))
            {
                CharacterPlace[] seen = [.. line.OrderBy(place => place.Cursor.X)];
                for (int i = 1; i < seen.Length; i++)
                    Assert.True(MathF.Abs(seen[i - 1].Cursor.X + seen[i - 1].Width - seen[i].Cursor.X) < 0.01f, $"seed {seed}: a gap or an overlap in \"{text}\"");
            }

            int caret = CaretGraphic.IndexAt(generator, text, new(random.Next(-150, 150), random.Next(-100, 100)));
            Assert.True(caret == CaretMovement.Within(text, caret), $"seed {seed}: caret {caret} splits a character of \"{text}\"");
        }

        Assert.Empty(host.Entries);
    }

    [Fact]
    public void A_text_field_keeps_its_caret_between_characters()
    {
        Key[] keys = [Key.LeftArrow, Key.RightArrow, Key.UpArrow, Key.DownArrow, Key.Home, Key.End, Key.Backspace, Key.Delete, Key.X, Key.V];
        Key[][] held = [[], [], [Key.LeftShift], [Key.LeftCtrl], [Key.LeftCtrl, Key.LeftShift]];
        foreach (int seed in Seeds.Many(20))
        {
            var random = new Random(seed);
            using var ui = new UiScene();
            var field = ui.Add<TextField>(0, 0, random.Next(20, 300), random.Next(20, 100));
            field.TextLabel = ui.Add<Label>(0, 0, random.Next(20, 300), random.Next(20, 100), field);
            field.Multiline = random.Next(2) == 0;
            ui.Click(field);
            for (int step = 0; step < 60; step++)
            {
                if (random.Next(2) == 0)
                    ui.Host.Type(string.Concat(random.GetItems(pieces, random.Next(1, 6))));
                else if (random.Next(5) == 0)
                    ui.Click(field, new(random.Next(-50, 50), random.Next(-20, 20)));
                ui.Strike(keys[random.Next(keys.Length)], held[random.Next(held.Length)]);
                var (start, end) = field.Selection;
                Assert.True(start == CaretMovement.Within(field.Text, start) && end == CaretMovement.Within(field.Text, end),
                    $"seed {seed}, step {step}: {start} to {end} splits a character of \"{field.Text}\"");
            }

            Assert.Empty(ui.Host.Entries);
        }
    }
}
