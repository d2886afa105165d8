namespace Fablemarch.Tools;

/// <summary>Zooms the camera with the mouse wheel.</summary>
public sealed class ZoomWheel : Widget, IWheel
{
    const float DegreesPerNotch = 2, SmallestAngle = 8, Widest = 80; // Degrees: change for each step of the wheel, and limits of the field of view.

    void IWheel.OnWheel(float notches)
    {
        var camera = Loop.View.Main!;
        camera.FieldOfView = Math.Clamp(camera.FieldOfView - notches * DegreesPerNotch, SmallestAngle, Widest);
    }
}
