using Engine.Scene;

namespace QUON.Common;

public partial class SimpleEntity
{
    private const float MinDirectionLength = 1e-5f;

    private Vector3 position;
    // Only kept up to date while there is no model.
    private Vector3 facing = Vector3.UnitZ;
    private Vector3 scale = Vector3.One;
    private bool usesLocalSpace;

    /// <summary>Whether positions and rotations are relative to the parent. Changing it applies the stored position and facing in the new space.</summary>
    public bool UseLocalCood
    {
        get => usesLocalSpace;
        set
        {
            if (value == usesLocalSpace)
                return;
            usesLocalSpace = value;
            SetPosition(position);
            SetForward(facing);
        }
    }

    private Transform? ModelTransform => model.OrNull()?.Transform;

    public void SetPosition(Vector3 pos)
    {
        if (usesLocalSpace)
            ModelTransform?.LocalPosition = pos;
        else
            ModelTransform?.Position = pos;
        position = pos;
    }

    public Vector3 GetPosition() => usesLocalSpace ? ModelTransform?.LocalPosition ?? position : GetWorldPosition();

    public Vector3 GetWorldPosition() => ModelTransform?.Position ?? position;

    public void SetForward(Vector3 forward)
    {
        Vector3 direction = forward.Length() > MinDirectionLength ? Vector3.Normalize(forward) : Vector3.Zero;
        if (model == null)
            facing = direction;
        else
            SetRotation(Rotations.Look(direction, Vector3.UnitY));
    }

    public Vector3 GetForward() => model == null ? facing : Vector3.Transform(Vector3.UnitZ, GetRotation());

    public Vector3 GetBack() => Vector3.Transform(-Vector3.UnitZ, GetRotation());

    public Quaternion GetRotation() => (usesLocalSpace ? ModelTransform?.LocalRotation : ModelTransform?.Rotation) ?? Rotations.Look(facing, Vector3.UnitY);

    /// <summary>Without a model only the facing is kept, not the roll.</summary>
    public void SetRotation(Quaternion rot)
    {
        if (ModelTransform is not { } transform)
            facing = Vector3.Transform(Vector3.UnitZ, rot);
        else if (usesLocalSpace)
            transform.LocalRotation = rot;
        else
            transform.Rotation = rot;
    }

    /// <summary>Takes Euler angles in degrees.</summary>
    public void SetRotation(Vector3 angle) => SetRotation(Rotations.FromEuler(angle));

    public void LookAt(Vector3 targetPos, bool isHorizontalDirection = true)
    {
        Vector3 direction = targetPos - GetPosition();
        if (isHorizontalDirection)
            direction.Y = 0;
        if (!MathGUtils.IsVectorEqualZero(direction))
            SetForward(direction);
    }

    public void SetScale(float s) => SetScale(new Vector3(s));

    public void SetScale(Vector3 newScale)
    {
        scale = newScale;
        ModelTransform?.LocalScale = newScale;
    }

    /// <summary>The scale last set or, unless <paramref name="real"/>, the model's current local scale.</summary>
    public Vector3 GetScale(bool real = false) => real ? scale : ModelTransform?.LocalScale ?? scale;
}
