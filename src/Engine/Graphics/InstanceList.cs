using System.Buffers;

namespace Engine.Graphics;

/// <summary>A list of instance matrices on the GPU. Mirrored ones have a buffer of their own, because all instances of a draw call share one winding order.</summary>
internal sealed class InstanceList(GlDevice device) : IDisposable
{
    public InstanceBuffer Plain { get; } = new(device);
    public InstanceBuffer Mirrored { get; } = new(device);

    /// <summary>The version of the uploaded matrices; null before the first upload.</summary>
    public int? Version { get; private set; }

    /// <summary>True while a draw call of this frame still needs the buffers' content.</summary>
    public bool IsQueued { get; set; }

    /// <summary>The time of the last frame that drew the list.</summary>
    public double DrawnAt { get; set; }

    public void Write(ReadOnlySpan<Matrix4> matrices, int version)
    {
        Version = version;
        int plainCount = 0;
        foreach (ref readonly Matrix4 matrix in matrices)
            plainCount += DrawContext.IsMirrored(matrix) ? 0 : 1;
        if (plainCount == matrices.Length || plainCount == 0)
        {
            Plain.Write(matrices[..plainCount]);
            Mirrored.Write(matrices[plainCount..]);
            return;
        }

        Matrix4[] sorted = ArrayPool<Matrix4>.Shared.Rent(matrices.Length);
        int plain = 0, mirrored = plainCount;
        foreach (ref readonly Matrix4 matrix in matrices)
            sorted[DrawContext.IsMirrored(matrix) ? mirrored++ : plain++] = matrix;
        Plain.Write(sorted.AsSpan(0, plain));
        Mirrored.Write(sorted.AsSpan(plain, mirrored - plain));
        ArrayPool<Matrix4>.Shared.Return(sorted);
    }

    public void Dispose()
    {
        Plain.Dispose();
        Mirrored.Dispose();
    }
}
