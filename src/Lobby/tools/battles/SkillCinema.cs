namespace Fablemarch.Lobby;

/// <summary>Beside a battle: keeps how its camera stands now in a preset, or puts it where a preset says.</summary>
public sealed class SkillCinema : Screen
{
    public int fileNo { get; set; } = 1;

    public required DialPanel Preset { get; set; }

    static Camera Camera => Battle.Camera.getMainCamera()!;

    /// <summary>The camera of a tale has come a long way with the heroes; presets are written for the first section.</summary>
    static Vector3 Way => Battle.Camera.Transform.Position;

    public void SaveCameraFile() => CameraPresets.Change(Workshop.Of(Loop), fileNo, Battle.Builder.stage!.CT, preset =>
    {
        (CameraPose.Of(Camera) with { Position = Camera.Transform.Position - Way }).Write(preset);
        preset.DefaultCameraFOV = Camera.FieldOfView;
    });

    public void LoadCameraFile()
    {
        if (CameraPresets.Read(Workshop.Of(Loop), fileNo) is not { DefaultCameraFOV: > 0 } preset) return;
        Battle.Camera.cameraNotUpdate = true; // Else it would go on with the fight.
        (CameraPose.Of(preset, Way.X) with { View = preset.DefaultCameraFOV }).Apply(Camera);
    }

    protected override void OnFirstFrame() => Preset.Show([new("MAKING_PRESET", () => fileNo, chosen => fileNo = (int)chosen) { To = 99 }]);
}
