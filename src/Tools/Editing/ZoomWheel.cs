namespace Fablemarch.Tools;

/// <summary>Zooms the camera with the mouse wheel.</summary>
public sealed class ZoomWheel : Widget, IWheel
{
    const float DegreesPerNotch = 2; // Change of the field of view for each step of the mouse wheel.
    const float SmallestAngle = 8; // Smallest field of view in degrees.
    const float LargestAngle = 80; // Largest field of view in degrees.

    void IWheel.OnWheel(float notches)
    {
        var camera = Loop.View.Main!;
        camera.FieldOfView = Math.Clamp(camera.FieldOfView - notches * DegreesPerNotch, SmallestAngle, LargestAngle);
    }
}
